#pragma once
#include "core/AnalyticsServiceApi.h"
#include "core/time/TimingManager.h"

namespace Game {
struct AnalyticsEvent;
struct User;
}

// Helpers for analytics events that several features post.
namespace Game::AnalyticsUtils {

std::shared_ptr<User> getUser();  // the current player, or none
// Facts about the current player. Without a player they are 0, and for the league -1 and "null".
std::int64_t getPlayerVirtual(), getPlayerPremium();
int getPlayerCurrentDivision();
std::string getPlayerCurrentDivisionName();
Json::Object playersDivisions();  // the current and the highest division, each with its name, as events have them
// True if the event changes something that belongs into the player's profile.
bool shouldUpdateUserProfile(const AnalyticsEvent& analyticsEvent);

void sendAnalyticsForLoadTimes(const TimingManager::TimingResults& timingResults);
// Posts an event that counts only once on this device, whoever plays. With a limit, only for players who joined within
// that many hours. False if it was not posted.
bool sendOneTimeEventIfNecessary(const std::string& eventName, std::optional<int> hoursLimit = {});
bool isNewUserWithinFirstDuration(int hoursLimit);

// A purchase for real money goes through several parts of the game. Each part reports its step with these, and the
// event is sent at once.
void sendPurchaseFlowEvent(const std::string& stepName, const AnalyticsParameters& extra);
void sendPurchaseFlowInfo(const std::string& stepName, const std::string& message, std::optional<int> stage = {});
void sendPurchaseFlowError(const std::string& stepName, const std::string& message, std::optional<int> stage = {});
void logToServer(const std::string& stringToSend);  // writes into the player's log on the game server

void sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType);

}
