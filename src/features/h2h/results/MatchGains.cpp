/*
 * Works out what a finished match has brought both players, claims the reward, and reports and
 * sounds the result. claimGains listens for the grant that belongs to the match, builds the gains
 * from it, then gathers three separate counts of club points before it resolves. A time limit runs
 * beside this and settles the same promise, so the caller gets an answer even when no grant comes.
 * The results are shared between the callbacks through one MatchGains object, which is copied out
 * at the end.
 */
#include "features/h2h/results/MatchGains.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "engine/tween/Tween.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/h2h/MatchStart.h"
#include "features/h2h/TourRules.h"
#include "features/matches/MatchAnalytics.h"
#include "features/social/UserInfoManager.h"
#include "features/store/RewardServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/UserSummary.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

using Placement = h2HRewardsDefn::PlacementType;

// It moves no trophies and earns no points for clubs.
static bool countsForStakeOnly(const h2HRewardsDefn& reward) {
    return reward.guildPointEligibility == h2HRewardsDefn::GuildPointEligibility::EVENT_INELIGIBLE;
}

// A match whose reward is unknown isn't counted, and neither is a tie.
bool MatchGains::isCounted() const {
    return reward && reward->placementType != Placement::TIED && !countsForStakeOnly(*reward);
}

// What the opponent has won of the purse, with their course pin.
static int coinsOfOpponent(const H2HMatchSession& session, int share) {
    const auto* opponent = session.matchInfo->getPlayer(session.opponentUserId);
    if (!opponent || !opponent->masteryPinTier) return share;
    const int boost = getService<CourseMasteryServiceApi>().getMasteryPinVCBoost(opponent->masteryPinTier);
    // The boost is a percentage and its part is rounded up: a share of 333 with a boost of 10
    // gives 33.3, so 34 more and 367 in all.
    return share + int(std::ceil(double(share) * boost / 100));
}

// The definition is copied, so the gains stay valid after the grant is gone. Without a tour only
// the reward is set and the numbers stay 0.
MatchGains::MatchGains(const H2HMatchSession& session, const H2HMatchRewardGrant& grant)
    : reward(std::make_shared<h2HRewardsDefn>(grant.h2HRewardsDefn)) {
    if (!session.h2hConfig) return;
    const auto& tour = *session.h2hConfig;
    const int purse = int(tour.getPurse(session.isFriendMatch()));
    const bool isTie = reward->placementType == Placement::TIED, hasWon = reward->placementType == Placement::WON;
    coins = coinsWithoutBag(grant, tour);
    // From a purse of 1000 the opponent gets nothing if the player has won, 500 after a tie and
    // 1000 after a victory of their own, before the pin's boost.
    opponentCoins = hasWon ? 0 : coinsOfOpponent(session, isTie ? purse / 2 : purse);
    // The coins are set by now. Leaving here keeps the trophies of both players at 0.
    if (countsForStakeOnly(*reward) || (session.isFriendMatch() && !session.matchInfo->allowTrophiesInFriendMatches))
        return;
    auto changeOf = [&](const std::string& userId, int possible) {
        const auto* player = session.matchInfo->getPlayer(userId);
        const int before = player ? player->getTrophiesForTour(tour.tour) : 0;
        // Gives the change that really fits, not the possible one. With a maximum of 100, 95
        // trophies and 10 possible give 5, while 3 trophies and a loss of 8 give -3. Someone
        // already at 120 keeps them, since the upper bound is never below what they had.
        return std::clamp(before + possible, 0, std::max(tour.maxTrophies, before)) - before;
    };
    const int lost = session.matchInfo->zeroTrophiesToLose ? 0 : tour.trophiesLost;
    trophies = changeOf(session.localUserId, reward->possibleTrophiesEarned);
    // In the example of 95 trophies, 5 is less than 10 and this is true. A loss can't set it,
    // because clamping at 0 only makes the change greater than the possible one.
    hasFilledTour = trophies < reward->possibleTrophiesEarned;
    opponentTrophies = changeOf(session.opponentUserId, isTie ? 0 : hasWon ? -lost : tour.trophiesEarned);
}

// --- for clubs

// Nobody earns points by giving up.
static int earnedByOpponent(const H2HMatchSession& session, const ClubPointsOfTour& worth) {
    const bool hasWon = session.winningUserId() == session.opponentUserId;
    // No worth means no club or no known points. An opponent who gave up but is still named as
    // winner goes on to be paid.
    if (!worth || (!hasWon && session.forfeitUserId() == session.opponentUserId)) return 0;
    const bool isTied = session.isInTieBreaker() || session.didMatchEndInTie();
    int points = hasWon ? worth->win : worth->loss;
    // A match decided in a tiebreaker has its own pair of values. If it ended without a winner,
    // hasWon is false and tieLoss applies.
    if (isTied) points = hasWon ? worth->tieWin : worth->tieLoss;
    const auto* opponent = session.matchInfo->getPlayer(session.opponentUserId);
    if (!opponent || !opponent->masteryPinTier) return points;
    const int boost = getService<CourseMasteryServiceApi>().getMasteryPinGuildPointsBoost(opponent->masteryPinTier);
    // The total is rounded up here, not the added part: 10 points with a boost of 25 make 12.5, so
    // 13.
    return int(std::ceil((float(boost) / 100 + 1) * float(points)));
}

// What the match has brought the opponent's club: 0 for an opponent who has no club, or has come too far beyond this
// tour, and for a computer golfer, who does not earn by matches.
static Promise<int> opponentsClubPoints(const H2HMatchSession& session, const h2HRewardsDefn& reward) {
    const auto* opponent = session.matchInfo->getPlayer(session.opponentUserId);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Each of these cases resolves with 0 at once, before the opponent's profile is requested.
    if (!session.h2hConfig || session.isFriendMatch() || session.isOpponentABot || !opponent || !gameData ||
        countsForStakeOnly(reward))
        return Promise<int>::resolved(0);
    const int tour = session.h2hConfig->tour;
    const int highestTour = highestTourPlayed(*gameData, opponent->totalMaxTrophies, opponent->trophies);
    // The last step runs after this function has returned, so it holds a copy of the session
    // instead of the reference.
    const auto match = std::make_shared<const H2HMatchSession>(session);
    return UserInfoManager::instance()
        ->getSocialUserInfoData(session.opponentUserId)
        .then(detached([tour, highestTour](const SocialUserInfo& info) {
            // The empty worth ends as 0 points in earnedByOpponent.
            return info.guildId.empty() ? Promise<ClubPointsOfTour>::resolved(std::nullopt)
                                        : clubPointsOfTour(tour, highestTour);
        }))
        .then(detached([match](const ClubPointsOfTour& worth) { return earnedByOpponent(*match, worth); }));
}

// --- claimed

// Separate notices tell what prop pins have paid. Resolves with their points for the club.
static Promise<int> tellOfPropPins(const H2HMatchSession& session) {
    const auto hole = session.log.lastHoleCompleteEvent();
    // Without a completed hole there is no index to ask about, so no request is made.
    if (!hole) return Promise<int>::resolved(0);
    auto& pins = getService<PinServiceApi>();
    return pins.getPropPinResults(session.matchInfo->id, hole->holeIndex, 0)
        .then(detached([&pins](const std::vector<PropPinResult>& results) {
            if (!results.empty()) pins.showPropConclusion(results);
            return PinServiceApi::getValueBoostedByProps(results, 0, RewardBoost::RewardTypes::GuildPoints);
        }));
}

static Promise<int> claimReward(const H2HMatchRewardGrant& grant) {  // resolves with the points for the club
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants({grant.grantId}, GrantReason::h2hMatch)
        .then([](const std::vector<ClaimedRewardGrant>& claimed) {
            // One grant is claimed, and the last entry of the answer is read. An empty answer
            // counts as 0 points.
            return claimed.empty() ? 0 : int(claimed.back().rewardedItem.clubSeasonPoints);
        });
}

// Skips grants of other kinds and of other matches. The pointer leads into the given list, so it
// must be used while that lives; null means that the reward hasn't come yet.
static const H2HMatchRewardGrant* grantOf(const H2HMatchSession& session,
                                          const std::vector<std::shared_ptr<RewardGrant>>& grants) {
    for (auto& each : grants)
        if (const auto* grant = dynamic_cast<const H2HMatchRewardGrant*>(each.get());
            grant && grant->h2HRewardsDefn.matchId == session.matchInfo->id)
            return grant;
    return nullptr;
}

Promise<MatchGains> claimGains(Object* owner, const H2HMatchSessionPointer& match) {
    const bool hasGivenUp = match->forfeitUserId() == match->localUserId;  // and wants to go on
    // Someone who has given up waits 1 second at most, all others 5.
    const Seconds patience{hasGivenUp ? 1 : 5};
    const auto gains = std::make_shared<MatchGains>();
    const Promise<> known("what a match has brought");
    // Turns a failed request into 0 points, so that one failure doesn't cost the results of the
    // other two.
    const auto orNone = [](const Promise<int>& points) { return points.catchError([](const Failure&) { return 0; }); };
    hear<GlobalRewardsToClaimUpdatedEvent>(owner, [=](const GlobalRewardsToClaimUpdatedEvent& event) {
        const auto* grant = grantOf(*match, event.rewardsToClaim);
        // The event can come more than once. Only the first fitting grant is claimed, as
        // gains->reward is set right below, and none is claimed once the time is up.
        if (!grant || gains->reward || !known.isPending()) return;
        *gains = MatchGains(*match, *grant);
        allOf<int>({orNone(claimReward(*grant)), orNone(tellOfPropPins(*match)),
                    orNone(opponentsClubPoints(*match, *gains->reward))})
            .then(owner, [=](const std::vector<int>& points) {
                // The indexes follow the order of the requests above: the claim, the prop pins,
                // the opponent's club. Change both together.
                gains->clubPoints = points[0], gains->clubPointsOfPropPins = points[1];
                gains->opponentClubPoints = points[2];
                // What shows bags and pins hears of them only after the answer, but in the same frame.
                callLater(owner, Seconds(0), [known] { known.resolveIfPending(); }).onRealTime();
            });
    });
    // Starts at once, not with the grant. If the grant comes after 4.5 seconds and the club points
    // need another second, the caller gets the coins and trophies with club points of 0.
    callLater(owner, patience, [known] { known.resolveIfPending(); }).onRealTime();
    // Copies the gains at the moment of resolving, so points that arrive later don't change what
    // the caller holds.
    return known.then(owner, [gains] { return *gains; });
}

// Gives -1 when no hole is complete, the player has no entry, or the entry holds no distance.
static double distanceOf(const H2HMatchSession& session, const std::string& userId) {
    const auto hole = session.log.lastHoleCompleteEvent();
    if (!hole) return -1;
    const auto entry = std::ranges::find(hole->results, userId, &MatchHoleLeaderboardEntry::userId);
    return entry == hole->results.end() ? -1 : double(entry->distanceToOuterLip().value_or(-1));
}

static const char* resultOf(const h2HRewardsDefn* reward) {
    if (!reward) return "null";
    return entryFor(reward->placementType, {"won", "lost", "tied"});
}

void tellMatchResult(const H2HMatchSession& session, const MatchGains& gains) {
    Json::Object told = MatchAnalytics::joined(
        MatchAnalytics::hole(), {{"BOT_OPPONENT", session.isOpponentABot},
                                 {"MODE", "h2h"},
                                 {"PLAYER_RESULT", resultOf(gains.reward.get())},
                                 {"LOCAL_DISTANCE_TO_HOLE", distanceOf(session, session.localUserId)},
                                 {"OPPONENT_DISTANCE_TO_HOLE", distanceOf(session, session.opponentUserId)},
                                 {"FRIEND", session.isFriendMatch()},
                                 {"OPPONENT_FORFEIT", session.forfeitUserId() == session.opponentUserId},
                                 {"EVENT_NAME", session.eventName()}});
    const auto complete = session.log.last<StrokePlayMatchCompleteEvent>();
    // A match without a completion event is reported under the tiebreaker names too. So wherever
    // this is false, complete is not null and may be read below.
    const bool isTieBreaker = !complete || session.isInTieBreaker();
    if (complete) {
        told["TROPHY_FLOW"] = gains.trophies;
        // Whoever got less than the opponent is shown the difference: 0 against 1000 gives -1000.
        // Otherwise it is the player's own coins, so 1000 against 0 gives 1000 and an even tie of
        // 500 gives 500.
        told["COIN_FLOW"] = gains.coins < gains.opponentCoins ? gains.coins - gains.opponentCoins : gains.coins;
    }
    if (!isTieBreaker) {
        auto strokesOf = [&](const std::string& userId) {
            const auto entry = std::ranges::find(complete->results, userId, &MatchLeaderboardEntry::userId);
            // No entry gives -1, which can't be mistaken for a real count of strokes.
            return entry == complete->results.end() ? -1 : entry->score;
        };
        told["PLAYER_STROKES"] = strokesOf(session.localUserId);
        told["OPPONENT_STROKES"] = strokesOf(session.opponentUserId);
    }
    told[isTieBreaker ? "TIEBREAKER_DURATION" : "REGULATION_DURATION"] =
        MatchAnalytics::durationOf(session, isTieBreaker ? 1 : 0);
    MatchAnalytics::postWithDivision(isTieBreaker ? "tiebreaker-results" : "regulation-results", told,
                                     session.isOpponentABot ? "" : session.opponentUserId);
}

void playResult(engine::Object* screen, h2HRewardsDefn::PlacementType result) {
    using enum SoundClipTypes;
    using Result = h2HRewardsDefn::PlacementType;
    constexpr Seconds suspense{0.6};
    const bool hasWon = result == Result::WON, isTie = result == Result::TIED;
    GameSoundManager::play(isTie ? PG_TieTransition : hasWon ? PG_WinTransition : PG_LoseTransition);
    // The callback belongs to the screen and holds two copied flags, so it needs nothing else from
    // this call. A tie adds the crowd to its own sound.
    callLater(screen, suspense, [hasWon, isTie] {
        GameSoundManager::play(isTie ? PG_Tie : hasWon ? PG_Winner : PG_Loser);
        if (isTie) GameSoundManager::play(GP_CrowdPositiveLow);
    }).onRealTime();
}

}
