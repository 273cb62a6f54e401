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
Json::Object playersDivisions();  // the present one and the highest, each with its name, as events tell them
// Whether it has changed what is worth knowing of a player.
bool shouldUpdateUserProfile(const AnalyticsEvent& analyticsEvent);

void sendAnalyticsForLoadTimes(const TimingManager::TimingResults& timingResults);
// An event that counts once on this device, whoever plays; with a limit only for who has joined within so many hours.
// False when it was not told.
bool sendOneTimeEventIfNecessary(const std::string& eventName, std::optional<int> hoursLimit = {});
bool isNewUserWithinFirstDuration(int hoursLimit);

// Buying something for real money goes through many hands; each tells its step, which leaves at once.
void sendPurchaseFlowEvent(const std::string& stepName, const AnalyticsParameters& extra);
void sendPurchaseFlowInfo(const std::string& stepName, const std::string& message, std::optional<int> stage = {});
void sendPurchaseFlowError(const std::string& stepName, const std::string& message, std::optional<int> stage = {});
void logToServer(const std::string& stringToSend);  // the player's log on the game server

void sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType);

}
