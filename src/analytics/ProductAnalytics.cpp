#include "analytics/ProductAnalytics.h"

#include "core/text/Guid.h"
#include "core/time/TimeUtil.h"

namespace Game {

void ProductAnalytics::tell(const char* what, const std::string& name, Json value) {
    outbox.add(Json::object({{"what", what},
                             {"id", id},
                             {"time", toSeconds(TimeUtil::now().time_since_epoch())},
                             {"name", name},
                             {"value", std::move(value)}}));
}

void ProductAnalytics::reset() { id = newGuid(); }

void ProductAnalytics::identify(const std::string& userId) {
    if (id == userId) return;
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
