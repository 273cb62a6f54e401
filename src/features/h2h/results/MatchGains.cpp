#include "features/h2h/results/MatchGains.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/h2h/HighestTour.h"
#include "features/h2h/search/ClubPointsOfTour.h"
#include "features/h2h/service/BagInstead.h"
#include "features/matches/MatchAnalytics.h"
#include "features/social/UserInfoManager.h"
#include "models/GameDataServiceApi.h"
#include "models/UserSummary.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

using Placement = h2HRewardsDefn::PlacementType;

// What the opponent has won of the purse, with their course pin.
static int coinsOfOpponent(const H2HMatchSession& session, int share) {
    const auto* opponent = session.matchInfo->getPlayer(session.opponentUserId);
    if (!opponent || !opponent->masteryPinTier) return share;
    const int boost = getService<CourseMasteryServiceApi>().getMasteryPinVCBoost(opponent->masteryPinTier);
    return share + int((std::int64_t(share) * boost + 99) / 100);
}

MatchGains::MatchGains(const H2HMatchSession& session, const H2HMatchRewardGrant* grant) {
    if (!grant || !session.h2hConfig) return;
    const h2HRewardsDefn& reward = grant->h2HRewardsDefn;
    const auto& tour = *session.h2hConfig;
    const int purse = int(tour.getPurse(session.isFriendMatch()));
    const bool isTie = reward.placementType == Placement::TIED, hasWon = reward.placementType == Placement::WON;
    coins = coinsWithoutBag(*grant, tour);
    opponentCoins = hasWon ? 0 : coinsOfOpponent(session, isTie ? purse / 2 : purse);
    isStakeOnly = reward.guildPointEligibility == h2HRewardsDefn::GuildPointEligibility::EVENT_INELIGIBLE;
    if (isStakeOnly || (session.isFriendMatch() && !session.matchInfo->allowTrophiesInFriendMatches)) return;
    auto changeOf = [&](const std::string& userId, int possible) {
        const auto* player = session.matchInfo->getPlayer(userId);
        const int before = player ? player->getTrophiesForTour(tour.tour) : 0;
        return std::clamp(before + possible, 0, std::max(tour.maxTrophies, before)) - before;
    };
    const int lost = session.matchInfo->zeroTrophiesToLose ? 0 : tour.trophiesLost;
    trophies = changeOf(session.localUserId, reward.possibleTrophiesEarned);
    opponentTrophies = changeOf(session.opponentUserId, isTie ? 0 : hasWon ? -lost : tour.trophiesEarned);
}

// --- for clubs

// Nobody earns points by giving up.
static int earnedByOpponent(const H2HMatchSession& session, const ClubPointsOfTour& worth) {
    const bool hasWon = session.winningUserId() == session.opponentUserId;
    if (!worth || (!hasWon && session.forfeitUserId() == session.opponentUserId)) return 0;
    const bool isTied = session.isInTieBreaker() || session.didMatchEndInTie();
    const int points = isTied ? (hasWon ? worth->tieWin : worth->tieLoss) : hasWon ? worth->win : worth->loss;
    const auto* opponent = session.matchInfo->getPlayer(session.opponentUserId);
    if (!opponent || !opponent->masteryPinTier) return points;
    const int boost = getService<CourseMasteryServiceApi>().getMasteryPinGuildPointsBoost(opponent->masteryPinTier);
    return int(std::ceil((float(boost) / 100 + 1) * float(points)));
}

Promise<int> opponentsClubPoints(const H2HMatchSession& session) {
    const auto* opponent = session.matchInfo->getPlayer(session.opponentUserId);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!session.h2hConfig || session.isFriendMatch() || session.isOpponentABot || !opponent || !gameData)
        return Promise<int>::resolved(0);
    const int tour = session.h2hConfig->tour;
    const int highestTour = highestTourPlayed(*gameData, opponent->totalMaxTrophies, opponent->trophies);
    const auto match = std::make_shared<const H2HMatchSession>(session);
    return UserInfoManager::instance()
        ->getSocialUserInfoData(session.opponentUserId)
        .then(detached([tour, highestTour](const SocialUserInfo& info) {
            return info.guildId.empty() ? Promise<ClubPointsOfTour>::resolved(std::nullopt)
                                        : clubPointsOfTour(tour, highestTour);
        }))
        .then(detached([match](const ClubPointsOfTour& worth) { return earnedByOpponent(*match, worth); }));
}

// --- for analytics

static double distanceOf(const H2HMatchSession& session, const std::string& userId) {
    const auto hole = session.log.lastHoleCompleteEvent();
    if (!hole) return -1;
    const auto entry = std::ranges::find(hole->results, userId, &MatchHoleLeaderboardEntry::userId);
    return entry == hole->results.end() ? -1 : double(entry->distanceToOuterLip().value_or(-1));
}

static const char* resultOf(const h2HRewardsDefn* reward) {
    if (!reward) return "null";
    switch (reward->placementType) {
        case Placement::WON: return "won";
        case Placement::LOST: return "lost";
        case Placement::TIED: return "tied";
    }
    return "unknown";
}

void tellMatchResult(const H2HMatchSession& session, const h2HRewardsDefn* reward, const MatchGains& gains) {
    const auto& settings = *GolfGameSettings::instance();
    Json::Object told{{"BOT_OPPONENT", session.isOpponentABot},
                      {"MODE", "h2h"},
                      {"PLAYER_RESULT", resultOf(reward)},
                      {"LOCAL_DISTANCE_TO_HOLE", distanceOf(session, session.localUserId)},
                      {"OPPONENT_DISTANCE_TO_HOLE", distanceOf(session, session.opponentUserId)},
                      {"FRIEND", session.isFriendMatch()},
                      {"COURSE", settings.currentCourseAssetName},
                      {"HOLE", settings.currentHoleNumber},
                      {"TEE", settings.startingTee},
                      {"PIN", settings.startingPin},
                      {"PAR", settings.currentHolePar},
                      {"OPPONENT_FORFEIT", session.forfeitUserId() == session.opponentUserId},
                      {"EVENT_NAME", session.h2hConfig ? "match.tour." + std::to_string(session.h2hConfig->tour)
                                                       : std::string("Unknown")}};
    const auto complete = session.log.last<StrokePlayMatchCompleteEvent>();
    const bool isTieBreaker = !complete || session.isInTieBreaker();
    if (complete) {
        told["TROPHY_FLOW"] = gains.trophies;
        told["COIN_FLOW"] = gains.coins < gains.opponentCoins ? gains.coins - gains.opponentCoins : gains.coins;
    }
    if (!isTieBreaker) {
        auto strokesOf = [&](const std::string& userId) {
            const auto entry = std::ranges::find(complete->results, userId, &MatchLeaderboardEntry::userId);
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

void tellAwardedBag(const H2HMatchSession& session, BagType type) {
    std::string name(enumText(type));
    name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    AnalyticsUtils::post("award-bag", {{"SOURCE", session.isInTutorial ? "ftue" : "h2h"}, {"TYPE", name}});
}

}
