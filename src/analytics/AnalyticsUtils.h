#pragma once
#include "core/AnalyticsServiceApi.h"
#include "core/time/TimingManager.h"

// What several features tell in the same way.
namespace Game::AnalyticsUtils {

void sendAnalyticsForLoadTimes(const TimingManager::TimingResults& timingResults);
// An event that counts once on this device, whoever plays. False when it was told before.
bool sendOneTimeEventIfNecessary(const std::string& eventName);
void sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType);

}
