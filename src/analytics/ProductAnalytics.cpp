/*
 * Gives each record the id of the current person and passes it to the outbox, which saves and
 * sends it. `reset` and `identify` change that id, so the order of calls decides to whom a record
 * belongs.
 */
#include "analytics/ProductAnalytics.h"

#include "analytics/Collector.h"
#include "core/text/Guid.h"
#include "engine/world/World.h"

namespace Game {

ProductAnalytics::ProductAnalytics() : outbox("product", World::current().part<CollectorKeys>().product) {}

void ProductAnalytics::tell(const char* what, const std::string& name, Json value) {
    outbox.tell(what, id, name, std::move(value));
}

void ProductAnalytics::reset() { id = newGuid(); }

void ProductAnalytics::identify(const std::string& userId) {
    if (id == userId) return;
    // Goes out under the old id and names the new one, so it has to come before the change.
    if (!id.empty()) tell("identify", userId, nullptr);
    id = userId;
}

void ProductAnalytics::track(const std::string& eventName, const Json::Object& properties) {
    tell("track", eventName, properties);
}
void ProductAnalytics::set(const std::string& property, Json value) { tell("set", property, std::move(value)); }
void ProductAnalytics::setOnce(const std::string& property, Json value) { tell("once", property, std::move(value)); }
void ProductAnalytics::increment(const std::string& property, double by) { tell("add", property, by); }
void ProductAnalytics::trackCharge(double amount) { tell("charge", "", amount); }

}
