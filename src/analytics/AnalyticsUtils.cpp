#include "analytics/AnalyticsUtils.h"

#include "engine/files/Preferences.h"

namespace Game::AnalyticsUtils {

void sendAnalyticsForLoadTimes(const TimingManager::TimingResults& timingResults) {
    if (timingResults.results.empty()) return;
    Json::Object event{{"DEVICE", timingResults.device},
                       {"TOTAL_LOAD_TIME", std::to_string(timingResults.results.back().miliseconds)}};
    for (auto& each : timingResults.results) event["STEP_" + each.what] = each.split;
    post("load-times", event);
}

bool sendOneTimeEventIfNecessary(const std::string& eventName) {
    auto& preferences = World::current().part<Preferences>();
    if (preferences.has(eventName)) return false;
    post(eventName);
    preferences.set(eventName, "Sent");
    preferences.save();
    return true;
}

void sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType) {
    post("view-store-item", {{"ITEM_NAME", itemName}, {"ITEM_TYPE", itemType}});
    sendOneTimeEventIfNecessary("view-store-item-1");
}

}
