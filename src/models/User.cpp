/*
 * Computes totals and answers yes-or-no questions over the player's document, and pairs the
 * members of its records with the keys used in the data. The describe functions do the pairing,
 * and makeMissingRecords depends on it: it walks the described fields of User to create absent
 * records, so a pointer left out of the description is not created either. Changing a key's text
 * changes the data format, while renaming a member does not.
 */
#include "models/User.h"

#include "engine/describe/Fields.h"
#include "models/FeatureRecords.h"

namespace Game {

// The pointer to member picks the counter, so the four public totals share this loop. With two
// tours of 30 and 45 trophies, sum(&TourEntry::trophies) gives 75; with no entries it gives 0.
int H2HUserData::sum(int TourEntry::*member) const {
    int total = 0;
    for (auto& [tour, entry] : entries) total += entry.*member;
    return total;
}

// Looking up a tour without an entry changes the record, though the new zeros leave the totals as
// they were. TourEntry{tour} fills by position, so tour has to stay the first member.
TourEntry& H2HUserData::getTourEntry(int tour) { return entries.insert(tour, TourEntry{tour}); }

bool Store::eligibleForContextualOffer(const std::string& storeItemId) const {
    // The pointer is null when there is no offer under this id, which counts as not eligible.
    // READY and WAITING_FOR_RESET are refused too; the offer's times are not consulted.
    auto* offer = offers.get(storeItemId);
    return offer && offer->isActive();
}

bool User::hasPermission(UserPermission permission) const {
    // A set holding only SUPERUSER passes for NFL_ENABLED as well; an empty set grants nothing.
    return permissions.contains(UserPermission::SUPERUSER) || permissions.contains(permission);
}

// Existing records are kept, so the call can be repeated. Pointers inside a container, such as the
// values of messagingUserStates, are not visited.
void User::makeMissingRecords() {
    for (const Field& field : static_cast<const RecordType&>(typeOf<User>()).get().fields) {
        // This test must precede the cast below: static_cast checks nothing at run time, so
        // treating a string field as a PointerType would be undefined behaviour.
        if (field.type().kind != Type::Kind::Pointer) continue;
        const auto& record = static_cast<const PointerType&>(field.type());
        if (!record.get(field.in(this))) record.make(field.in(this));
    }
}

void GlobalSettings::describe(Fields<GlobalSettings>& f) {
    using S = GlobalSettings;
    // toggleGameplayUI and toggleExitUI are not listed, so these test switches stay out of the
    // described data.
    f("tutorialStepData", &S::tutorialStepData), f("dontShowRateUs", &S::dontShowRateUs),
        f("rateUsCooldown", &S::rateUsCooldown), f("isReturningUser", &S::isReturningUser),
        f("alertsSeen", &S::alertsSeen), f("achievementItemNotifsSeen", &S::achievementItemNotifsSeen),
        f("notificationsDisabled", &S::notificationsDisabled),
        f("sequenceNumberOfLastLuckyShotMOTDShown", &S::sequenceNumberOfLastLuckyShotMOTDShown),
        f("hasViewedBallCollection", &S::hasViewedBallCollection), f("hasViewedCrestalCup", &S::hasViewedCrestalCup),
        f("hasViewedCourseMastery", &S::hasViewedCourseMastery), f("hasViewedPinBag", &S::hasViewedPinBag),
        f("hasViewedClubBag", &S::hasViewedClubBag), f("hasViewedCountryClubs", &S::hasViewedCountryClubs),
        f("hasViewedReplays", &S::hasViewedReplays), f("hasViewedUserProfile", &S::hasViewedUserProfile),
        f("showShotArcs", &S::showShotArcs), f("showOnlineStatus", &S::showOnlineStatus),
        f("showFriendsPushNotifications", &S::showFriendsPushNotifications),
        f("showFriendsOnlinePushNotifications", &S::showFriendsOnlinePushNotifications),
        f("showFriendsOnlineInGameNotifications", &S::showFriendsOnlineInGameNotifications),
        f("scorecardParRelative", &S::scorecardParRelative), f("seenFriends", &S::seenFriends),
        f("unseenReplays", &S::unseenReplays);
    f("unseenVIPChallenges", &S::seenVIPChallenges);  // the server's name means the opposite
    f("hiddenTournamentIds", &S::hiddenTournamentIds),
        f("lastUserTimedGoalChallengeId", &S::lastUserTimedGoalChallengeId),
        f("lastUserTimedGoalEntryIndex", &S::lastUserTimedGoalEntryIndex),
        f("listOfCollectedGoals", &S::listOfCollectedGoals),
        f("previousPrioritizedSpecialOfferId", &S::previousPrioritizedSpecialOfferId),
        f("specialOfferPriorityResetCooldown", &S::specialOfferPriorityResetCooldown),
        f("lastSeenActiveMissionIds", &S::lastSeenActiveMissionIds),
        f("allowGuildInvitations", &S::allowGuildInvitations),
        f("lastSeenClubSeasonState", &S::lastSeenClubSeasonState), f("lastSeenClubId", &S::lastSeenClubId),
        f("removePinsAfterHole", &S::removePinsAfterHole), f("useMasteryPinsPreference", &S::useMasteryPinsPreference);
}

void TourEntry::describe(Fields<TourEntry>& f) {
    using T = TourEntry;
    f("tour", &T::tour), f("trophies", &T::trophies), f("maxTrophies", &T::maxTrophies), f("wins", &T::wins),
        f("losses", &T::losses);
}
void ActiveMatchData::describe(Fields<ActiveMatchData>& f) {
    using A = ActiveMatchData;
    f("matchConfigId", &A::matchConfigId), f("matchToken", &A::matchToken), f("escrow", &A::escrow),
        f("consumedBallId", &A::consumedBallId), f("consumedPinIds", &A::consumedPinIds);
}

void GuildUserData::PendingInvitation::describe(Fields<PendingInvitation>& f) {
    // The describe here hides the one in PendingMembership, so guildId, expiresAt and sendTime
    // come in only through this call.
    f.inherit<PendingMembership>();
    f("invitingUserId", &PendingInvitation::invitingUserId),
        f("invitingUserRole", &PendingInvitation::invitingUserRole);
}
void GuildUserData::SeasonRecord::describe(Fields<SeasonRecord>& f) {
    using S = SeasonRecord;
    f("id", &S::id), f("stagesProcessedThrough", &S::stagesProcessedThrough), f("titles", &S::titles),
        f("completedSeasonWithGuild", &S::completedSeasonWithGuild), f("seasonDivision", &S::seasonDivision),
        f("playoffsDivision", &S::playoffsDivision), f("rank", &S::rank);
}
void GuildUserData::describe(Fields<GuildUserData>& f) {
    using G = GuildUserData;
    f("activeGuild", &G::activeGuild), f("invitations", &G::invitations), f("messages", &G::messages),
        f("applications", &G::applications), f("dismissedMessages", &G::dismissedMessages),
        f("guildRecords", &G::guildRecords);
}

void OfferState::describe(Fields<OfferState>& f) {
    using O = OfferState;
    f("eligibilityState", &O::eligibilityState), f("timeBecameEligible", &O::timeBecameEligible),
        f("storeStartTime", &O::storeStartTime), f("timeBought", &O::timeBought),
        f("durationInStore", &O::durationInStore);
}
void Store::describe(Fields<Store>& f) {
    // The key totalChargebacksInUSD and its member differ in spelling; only this pairing links
    // them.
    f("offers", &Store::offers), f("totalSpentInUSD", &Store::totalSpentInUSD),
        f("totalRefundedInUSD", &Store::totalRefundedInUSD), f("totalChargebacksInUSD", &Store::totalCharegebacksInUSD),
        f("totalChargebackReversalsInUSD", &Store::totalChargebackReversalsInUSD),
        f("itemsPurchased", &Store::itemsPurchased), f("dailyClubsPurchased", &Store::dailyClubsPurchased),
        f("timedStoreItems", &Store::timedStoreItems);
}
void TargetedAdsConsentState::describe(Fields<TargetedAdsConsentState>& f) {
    using C = TargetedAdsConsentState;
    f("allow", &C::allow), f("requiresCCPAPolicy", &C::requiresCCPAPolicy),
        f("requiresGDPRPolicy", &C::requiresGDPRPolicy), f("requiresGDPRModal", &C::requiresGDPRModal);
}

void User::describe(Fields<User>& f) {
    // isNewUser and forcingFtueMatchId have no key here, so they are not part of the described
    // document. experimentUserData goes by the shorter key experiment.
    f("id", &User::id), f("debugSettings", &User::debugSettings), f("username", &User::username),
        f("profilePicURL", &User::profilePicURL), f("dateJoined", &User::dateJoined),
        f("lastLoggedIn", &User::lastLoggedIn), f("suspendedDT", &User::suspendedDT),
        f("activeSessionId", &User::activeSessionId), f("ftueStages", &User::ftueStages),
        f("clientSettings", &User::clientSettings), f("permissions", &User::permissions),
        f("messagingUserStates", &User::messagingUserStates), f("promoCodes", &User::promoCodes),
        f("rewards", &User::rewards), f("numberOfPinsEarned", &User::numberOfPinsEarned),
        f("inventory", &User::inventory), f("friendChallenge", &User::friendChallenge),
        f("experiment", &User::experimentUserData), f("bannerAdsDisabled", &User::bannerAdsDisabled);
    // Adds the records that eachRecord lists, which also puts them within reach of
    // makeMissingRecords. The lambda is generic because the records differ in type; its third
    // parameter is optional and ignored.
    eachRecord([&f](std::string_view name, auto record, std::string_view = {}) { f(name, record); });
}

}
