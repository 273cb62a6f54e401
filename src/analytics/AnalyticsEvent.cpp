/*
 * Builds analytics events and fills in the facts about the player that go with them. A new event
 * holds just the parameters its creator passed in; updateUserInfo adds the rest later, when the
 * event or profile is about to go out. Both steps write through addIfMissing, so the first value
 * for a key wins and the order of calls decides which source counts. Some facts come from services
 * that may be absent, and their keys are then left out.
 */
#include "analytics/AnalyticsEvent.h"

#include "account/FacebookServiceApi.h"
#include "analytics/AnalyticsConstants.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/device/Device.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/social/FriendServiceApi.h"
#include "models/PlayerFacts.h"
#include "models/UserSummary.h"

namespace Game {

namespace {

namespace Known = AnalyticsConstants::UserValue;
namespace Told = AnalyticsConstants::Parameter;

// Gives a player without a guild a readable value instead of an empty text. The user must have
// guildUserData.
std::string clubOf(const User& user) {
    const std::string& club = user.guildUserData->activeGuild;
    return club.empty() ? "NOT SET" : club;
}

// Adds nothing at all while the inventory is absent or not yet valid, so that half-loaded gear is
// not reported.
void addGear(AnalyticsEvent& event, const User& user) {
    const auto* inventory = serviceIfAny<InventoryServiceApi>();
    if (!inventory || !inventory->isValid()) return;
    if (const auto ball = inventory->getSelectedBall(user)) {
        // A ball without a config is still reported, as "unknown" with its quantity. A club
        // without one below gets no name, but keeps its level and shards.
        event.addIfMissing(Known::BALL_NAME, ball->config ? ball->config->getName() : "unknown");
        event.addIfMissing(Known::BALL_COUNT, ball->quantity);
    }
    for (auto& [type, name] : {std::pair(ClubType::Driver, Known::DRIVER),
                               {ClubType::Wood, Known::WOOD},
                               {ClubType::LongIron, Known::LONG_IRON},
                               {ClubType::ShortIron, Known::SHORT_IRON},
                               {ClubType::RoughIron, Known::ROUGH_IRON},
                               {ClubType::Wedge, Known::WEDGE},
                               {ClubType::SandWedge, Known::SAND_WEDGE}}) {
        const auto club = inventory->getSelectedClub(user, type);
        if (!club) continue;
        // Each club type gives up to three parameters, whose keys are this name plus a suffix.
        const std::string key = name;
        if (club->config) event.addIfMissing(key + "_NAME", club->config->getName());
        event.addIfMissing(key + "_LEVEL", club->level);
        event.addIfMissing(key + "_SHARDS", club->upgradePoints);
    }
}

}

// The time is taken here and not when the event is sent, so an event that waits in a provider's
// queue keeps the moment it happened. The caller's parameters go in first and therefore win over
// whatever is added later.
AnalyticsEvent::AnalyticsEvent(Player user, std::string eventName, const AnalyticsParameters& additionalParameters)
    : eventName(std::move(eventName)), user(std::move(user)), eventTime(TimeUtil::now()) {
    addIfMissing(additionalParameters);
}

// All purchases share one event name. The amount is held in its own field and is not put among the
// parameters.
SpendAnalyticsEvent::SpendAnalyticsEvent(Player user, float spendValue, const AnalyticsParameters& parameters)
    : AnalyticsEvent(std::move(user), "SpendEvent", parameters), spendValue(spendValue) {}

AdAnalyticsEvent::AdAnalyticsEvent(Player user, std::string eventName, double amount, std::string currency)
    : AnalyticsEvent(std::move(user), std::move(eventName)), amount(amount), currency(std::move(currency)) {}

UserUpdateEvent::UserUpdateEvent(Player user) : AnalyticsEvent(std::move(user), "UserUpdate") {}

// A null is dropped rather than stored, so the key stays free for a later source. If TROPHIES is
// already 12, adding 15 changes nothing.
void AnalyticsEvent::addIfMissing(const std::string& key, const AnalyticsValue& value) {
    if (!value.isNull() && !parameters.contains(key)) parameters[key] = value;
}

void AnalyticsEvent::addIfMissing(const AnalyticsParameters& addThis) {
    for (auto& [key, value] : addThis) addIfMissing(key, value);
}

void AnalyticsEvent::updateUserInfo() { addUser(Told::SESSION_ID); }

// The key for the session is chosen by the caller: an ordinary event reports the session it
// belongs to, while a profile stores the same id as the last session. Without a player nothing is
// added, not even the device.
void AnalyticsEvent::addUser(const char* sessionKey) {
    if (!user) return;
    const Device& device = Device::current();
    const std::string session = user->activeSessionId.empty() ? "none" : user->activeSessionId;
    addIfMissing(Told::UID, user->id);
    addIfMissing(Told::PLATFORM, "android");
    addIfMissing(Told::PLAYER_NAME, user->username);
    addIfMissing(Told::PLAYER_DEVICE_NAME, device.model());
    addIfMissing(Told::PLAYER_DEVICE_MODEL, device.model());
    addIfMissing(Told::PLAYER_DEVICE_TYPE, device.operatingSystem());
    addIfMissing(sessionKey, session);
    if (user->dateJoined) addIfMissing(Told::DATE_JOINED, TimeUtil::instantToSimpleISO8601Format(*user->dateJoined));
    addIfMissing(Told::WALLET_PC, user->globalProgress->premium);
    addIfMissing(Told::WALLET_VC, user->globalProgress->virtualCoins);
    // The key is left out unless the player is logged in to Facebook; "unknown" means logged in,
    // but with an empty id.
    if (auto* network = serviceIfAny<FacebookServiceApi>(); network && network->isLoggedIn())
        if (const auto known = network->getLoggedInUser())
            addIfMissing(Known::FACEBOOK_NAME, known->userId.empty() ? "unknown" : known->userId);
    if (const auto* friends = serviceIfAny<FriendServiceApi>())
        addIfMissing(Known::FRIEND_COUNT, friends->getFriendUserIds().size());
    addIfMissing(Known::GUILD_ID, clubOf(*user));
}

// Replaces the base version instead of extending it, because the session id has to go under
// another key. Calling the base as well would add both keys.
void UserUpdateEvent::updateUserInfo() {
    if (!user) return;
    addUser(Known::LAST_SESSION_ID);
    const PlayerFigures figures = figuresOf(*user);
    if (figures.battles) {
        addIfMissing(Known::TOTAL_BATTLES_ENTERED, figures.battles->entered);
        addIfMissing(Known::TOTAL_BATTLES_COMPLETE, figures.battles->complete);
    }
    const H2HUserData& matches = *user->h2hUserData;
    addIfMissing(Known::TOTAL_H2H_WINS, matches.getTotalWins());
    addIfMissing(Known::TOTAL_H2H_LOSSES, matches.getTotalLosses());
    // Has no effect if updateUserSummaryInfo has already run, since the summary writes the same
    // key.
    addIfMissing(Known::TOTAL_TROPHIES, matches.getTotalTrophies());
    try {
        if (const auto* tours = serviceIfAny<H2HServiceApi>())
            addIfMissing(Known::MAX_TOUR_UNLOCKED, tours->getHighestTourUnlocked(*user));
    } catch (...) {  // the other facts are still added
        reportFailure(Failure::current());
    }
    // Without a current division the highest one is left out too, so the two keys appear together
    // or not at all.
    if (const auto division = divisionIdOf(user->leagueUserData)) {
        addIfMissing(Known::DIVISION_CURRENT, *division);
        addIfMissing(Known::DIVISION_MAX, user->leagueUserData->maxDivisionIdReached);
    }
    if (const auto& friends = figures.challenges) {
        // With 4 wins and 3 losses this is 7.
        addIfMissing(Known::H2H_CHALLENGE_ENTERED, friends->wins + friends->losses);  // ties are left out
        addIfMissing(Known::H2H_CHALLENGE_WINS, friends->wins);
        addIfMissing(Known::H2H_CHALLENGE_LOSSES, friends->losses);
    }
    if (figures.friendCode) addIfMissing(Known::FRIEND_CODE, *figures.friendCode);
    // The same value that addUser has just stored under GUILD_ID; a profile carries it under both
    // keys.
    addIfMissing(Known::CURRENT_GUILD_ID, clubOf(*user));
    addIfMissing(Told::LANGUAGE_SELECTED, World::current().part<Translation>().language);
    addGear(*this, *user);
}

// Call this before updateUserInfo if the summary's trophies are to count: both write
// TOTAL_TROPHIES, and the first one stays.
void UserUpdateEvent::updateUserSummaryInfo(const UserSummary& userSummary) {
    addIfMissing(Known::TOTAL_BATTLES_WON, userSummary.battleWins);
    addIfMissing(Known::TOTAL_BATTLES_STAGE_3, userSummary.battleFinalRoundsReached);
    addIfMissing(Known::TOTAL_TROPHIES, userSummary.totalTrophies());
    addIfMissing(Known::HOLES_IN_ONE, userSummary.holesInOne);
}

std::string AnalyticsEvent::getSimpleString() const {
    return eventName + " @ " + TimeUtil::instantToSimpleISO8601Format(eventTime) + " --> " + parameterText(parameters);
}

// Without parameters the text is empty, and getSimpleString then ends with its arrow.
std::string parameterText(const AnalyticsParameters& parameters) {
    std::string text;
    for (auto& [key, value] : parameters) text += "[" + key + "=" + value.asText() + "]";
    return text;
}

}
