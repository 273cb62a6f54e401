#include "features/leaderboards/LeaderboardMatchEndProcessor.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/progression/GolfFTUEManager.h"
#include "models/User.h"

namespace Game {

namespace {

// One result on its way through the windows.
struct Result {
    LeaderboardTrackingInfo added;
    LayerType layer{};
    std::string userId;
    LeagueUserData::Entry league;
};
using ResultPointer = std::shared_ptr<const Result>;

Promise<> nothingToShow() { return Promise<>::resolved(); }

// A window that fails counts as one that has closed.
Promise<> whateverHappens(const Promise<>& windows) {
    return windows.catchError([](const Failure& failure) { CrashManager::logNonFatalHandledException(failure); });
}

Promise<> showFriends(const ResultPointer& result, const std::vector<LeaderboardEntry>& entries) {
    const auto now = std::ranges::find(entries, result->userId, &LeaderboardEntry::userId);
    if (now == entries.end()) return nothingToShow();
    const auto& added = result->added;
    const int before = getService<LeaderboardServiceApi>().calculatePreviousFriendsIndex(
        entries, result->userId, added.trophies, added.wins, added.losses);
    if (before == int(now - entries.begin())) return nothingToShow();
    return openAwaited(BlueprintPaths::FriendsModal, result->layer, FriendsModalLoadData{{}, before, entries});
}

void tellChange(const Result& result, const LeagueLeaderboard& table, int before, int now) {
    const LeagueLeaderboardEntry& own = table.entries[std::size_t(now) - 1];
    AnalyticsUtils::post("update-league-rank", {{"PLAYER_DIVISION", result.league.divisionId},
                                                {"RANK_INCREASED", now < before},
                                                {"RANK_PREVIOUS", before},
                                                {"RANK_CURRENT", now},
                                                {"GAMES_PLAYED", own.gamesPlayed},
                                                {"EARNED_VC", own.coins}});
}

Promise<> showLeague(const ResultPointer& result, const LeagueLeaderboard& table) {
    if (!GolfFTUEManager::knowsAll()) return nothingToShow();
    const int before = getService<LeagueServiceApi>().calculatePreviousRank(table, result->userId, result->added.coins,
                                                                            result->added.numGames);
    const int now = *table.indexOf(result->userId) + 1;
    if (before == now) return nothingToShow();
    tellChange(*result, table, before, now);
    return openAwaited(BlueprintPaths::StandingsModal, result->layer,
                       StandingsModalLoadData{{}, result->league, before, table});
}

}

Promise<> LeaderboardMatchEndProcessor::processEndMatchResults(const LeaderboardTrackingInfo& added,
                                                               FriendsRanking friends, LayerType layer) {
    const auto user = getService<UserServiceApi>().getUser();
    if (!user || !user->leagueUserData || !user->leagueUserData->currentLeague || added.coins == 0)
        return nothingToShow();
    const auto result =
        std::make_shared<const Result>(Result{added, layer, user->id, *user->leagueUserData->currentLeague});
    return whateverHappens(getService<LeagueServiceApi>()
                               .getLeagueLeaderboard(result->league.leagueId)
                               .then(detached([result, friends](const LeagueLeaderboard& table) {
                                   Promise<> shown = nothingToShow();
                                   if (friends == FriendsRanking::Shown)
                                       shown = whateverHappens(
                                           getService<LeaderboardServiceApi>().getFriendsLeaderboardEntries().then(
                                               detached([result](const std::vector<LeaderboardEntry>& entries) {
                                                   return showFriends(result, entries);
                                               })));
                                   return shown.then(detached([result, table] { return showLeague(result, table); }));
                               })));
}

}
