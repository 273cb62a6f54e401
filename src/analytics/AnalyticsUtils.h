#pragma once
#include "core/AnalyticsServiceApi.h"
#include "core/time/TimingManager.h"

namespace Game {
struct AnalyticsEvent;
struct User;
}

// What several features tell in the same way.
namespace Game::AnalyticsUtils {

std::shared_ptr<User> getUser();  // the present player, or none
// His; without any 0, and for a league -1 and "null".
std::int64_t getPlayerVirtual(), getPlayerPremium();
int getPlayerCurrentDivision();
std::string getPlayerCurrentDivisionName();
// Whether it has changed what is worth knowing of a player.
bool shouldUpdateUserProfile(const AnalyticsEvent& analyticsEvent);

void sendAnalyticsForLoadTimes(const TimingManager::TimingResults& timingResults);
// An event that counts once on this device, whoever plays. False when it was told before.
bool sendOneTimeEventIfNecessary(const std::string& eventName);
void sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType);

}
