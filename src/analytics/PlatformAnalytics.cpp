/*
 * Turns properties and events into records under the current user id and hands them to the outbox;
 * while collection is off, as it is at first, they are dropped, not saved for later.
 */
#include "analytics/PlatformAnalytics.h"

#include "analytics/Collector.h"
#include "engine/world/World.h"

namespace Game {

PlatformAnalytics::PlatformAnalytics() : outbox("platform", World::current().part<CollectorKeys>().storeId) {}

void PlatformAnalytics::setUserProperty(const std::string& name, const std::string& value) {
    if (isEnabled) outbox.tell("set", userId, name, value);
}
void PlatformAnalytics::logEvent(const std::string& name, Json::Object parameters) {
    if (isEnabled) outbox.tell("track", userId, name, std::move(parameters));
}

}
