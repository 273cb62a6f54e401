/*
 * Helpers that read the current player for analytics and post the events that several features
 * share. The getters cope with a missing player by returning a fixed value instead of failing. The
 * purchase-flow functions all end in sendPurchaseFlowEvent, which builds the event and gives it to
 * the analytics service. One-time events are remembered in the device's preferences.
 */
#include "analytics/AnalyticsUtils.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsConstants.h"
#include "analytics/AnalyticsEvent.h"
#include "analytics/CollectorCommands.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "debug/DebugServiceApi.h"
#include "engine/files/Preferences.h"
#include "features/leaderboards/LeagueUserData.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game::AnalyticsUtils {

// Null before sign-in, and also when the user service is gone. AnalyticsProvider takes the change
// from a player to null as the end of the game.
std::shared_ptr<User> getUser() {
    const auto* users = serviceIfAny<UserServiceApi>();
    return users ? users->getUser() : nullptr;
}

// 0 can mean an empty wallet or no player.
std::int64_t getPlayerVirtual() {
    const auto user = getUser();
    return user ? user->globalProgress->virtualCoins : 0;
}
std::int64_t getPlayerPremium() {
    const auto user = getUser();
    return user ? user->globalProgress->premium : 0;
}

// -1 stands both for no player and for a player without a division.
int getPlayerCurrentDivision() {
    const auto user = getUser();
    return user ? divisionIdOf(user->leagueUserData).value_or(-1) : -1;
}
static std::string divisionName(int id) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (gameData)
        for (auto& division : gameData->leagueDivisions)
            if (division.id == id) return division.getDivisionName();
    // The text "null", not an empty value, so the parameter is still sent. It covers missing game
    // data as well as an id that is not in the list, such as the -1 from above.
    return "null";
}
std::string getPlayerCurrentDivisionName() { return divisionName(getPlayerCurrentDivision()); }

Json::Object playersDivisions() {
    const auto user = getUser();
    const int highest = user ? user->leagueUserData->maxDivisionIdReached : -1;
    return {{"PLAYER_DIVISION", getPlayerCurrentDivision()},
            {"PLAYER_DIVISION_NAME", getPlayerCurrentDivisionName()},
            {"PLAYER_MAXDIVISION", highest},
            {"PLAYER_MAXDIVISION_NAME", divisionName(highest)}};
}

// Complements the fixed list in AnalyticsService with events that matter only for certain
// parameters: a tutorial step counts when it is the last one, a tournament event when a score was
// posted.
bool shouldUpdateUserProfile(const AnalyticsEvent& analyticsEvent) {
    using namespace AnalyticsConstants;
    // A missing parameter compares as unequal, so it gives false.
    auto says = [&](const char* key, const char* text) { return analyticsEvent.getValue<std::string>(key) == text; };
    const std::string& name = analyticsEvent.eventName;
    if (name == Event::FTUE_STEP_COMPLETE) return says(Parameter::WHAT, "tutorialComplete");
    if (name == Event::TOURNAMENT) return says(Parameter::CONTEXT, Value::TOURNAMENT_SCORE_POSTED);
    return name == Event::LANGUAGE_SELECT || name == Event::UPGRADE_CLUB;
}

void sendAnalyticsForLoadTimes(const TimingManager::TimingResults& timingResults) {
    if (timingResults.results.empty()) return;
    AnalyticsParameters event{{"DEVICE", timingResults.device},
                              {"TOTAL_LOAD_TIME", std::to_string(timingResults.results.back().miliseconds)}};
    // A step called "boot" becomes STEP_boot. If two steps share a name, the later one replaces
    // the earlier.
    for (auto& each : timingResults.results) event["STEP_" + each.what] = each.split;
    post("load-times", event);
    getService<ConnectionServiceApi>().runCommand<ClientTimingInfoCommand>({timingResults}).ifPossible();
}

// The limit is inclusive: with 24 hours, a player who joined exactly 24 hours ago still counts.
// Without a join date the answer is false.
bool isNewUserWithinFirstDuration(int hoursLimit) {
    const auto user = getUser();
    return user && user->dateJoined && TimeUtil::now() - *user->dateJoined <= std::chrono::hours(hoursLimit);
}

// True means that the event was posted by this very call. Without a limit the player's age is not
// checked.
bool sendOneTimeEventIfNecessary(const std::string& eventName, std::optional<int> hoursLimit) {
    if (hoursLimit && !isNewUserWithinFirstDuration(*hoursLimit)) return false;
    auto& preferences = World::current().part<Preferences>();
    if (preferences.has(eventName)) return false;
    post(eventName);
    // The check above looks only at whether the key exists, so the text does not matter. The key
    // is the event's name; renaming an event makes it go out once more.
    preferences.set(eventName, "Sent");
    preferences.save();
    return true;
}

void sendPurchaseFlowEvent(const std::string& stepName, const AnalyticsParameters& extra) {
    auto* analytics = getAnalyticsService();
    if (!analytics) return;
    auto event = std::make_shared<GeneralAnalyticsEvent>(getUser(), AnalyticsConstants::Event::PURCHASE_FLOW);
    // Added before the extras, so a STEP among them cannot replace the name of this step.
    event->addIfMissing(AnalyticsConstants::Parameter::STEP, stepName);
    event->addIfMissing(extra);
    analytics->postAnalyticsEvent(event);
    analytics->flush();
}

static void sendPurchaseFlow(const char* type, const std::string& stepName, const std::string& message,
                             std::optional<int> stage) {
    AnalyticsParameters extra{{"TYPE", type}, {"WHAT", message}};
    // Tests whether a stage was given and not its value, so stage 0 is reported too.
    if (stage) extra["STAGE_NUMBER"] = *stage;
    sendPurchaseFlowEvent(stepName, extra);
}
void sendPurchaseFlowInfo(const std::string& stepName, const std::string& message, std::optional<int> stage) {
    sendPurchaseFlow(AnalyticsConstants::Value::INFO, stepName, message, stage);
}
void sendPurchaseFlowError(const std::string& stepName, const std::string& message, std::optional<int> stage) {
    sendPurchaseFlow(AnalyticsConstants::Value::ERROR, stepName, message, stage);
}

void logToServer(const std::string& stringToSend) { DebugServiceApi::logInfo(stringToSend); }

// Each view is posted, and the first one on this device also as an event of its own, whatever the
// item.
void sendAnalyticsViewStoreItem(const std::string& itemName, const std::string& itemType) {
    post("view-store-item", {{"ITEM_NAME", itemName}, {"ITEM_TYPE", itemType}});
    sendOneTimeEventIfNecessary("view-store-item-1");
}

}
