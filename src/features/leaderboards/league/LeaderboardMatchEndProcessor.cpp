#include "features/leaderboards/LeaderboardMatchEndProcessor.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/league/FriendStandings.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/progression/GolfFTUEManager.h"
#include "models/User.h"

namespace Game {

namespace {

Promise<> nothingToShow() { return Promise<>::resolved(); }

// Empty once the player has gone on. Then no window opens over what they do now.
Ref<Object> presentPlace() { return UIManager::placeOfPlayer(); }

// A window that fails counts as one that has closed.
Promise<> whateverHappens(const Promise<>& windows) { return windows.catchError(reportFailure); }

Promise<> showFriends(const LeaderboardTrackingInfo& added, LayerType layer, const std::string& id) {
    const auto show = [=, place = presentPlace()](const std::vector<LeaderboardEntry>& entries) {
        const auto now = std::ranges::find(entries, id, &LeaderboardEntry::userId);
        if (!place || now == entries.end()) return nothingToShow();
        const int before = getService<LeaderboardServiceApi>().calculatePreviousFriendsIndex(
            entries, id, added.trophies, added.wins, added.losses);
        if (before == int(now - entries.begin())) return nothingToShow();
        return openAwaited(friendsModal.on(layer), {{}, before, entries});
    };
    return getService<LeaderboardServiceApi>().getFriendsLeaderboardEntries().then(detached(show));
}

void tellChange(const LeagueClimb& climb) {
    const LeagueLeaderboardEntry& own = climb.table.entries[std::size_t(climb.now) - 1];
    AnalyticsUtils::post("update-league-rank", {{"PLAYER_DIVISION", climb.league.divisionId},
                                                {"RANK_INCREASED", climb.now < climb.before},
                                                {"RANK_PREVIOUS", climb.before},
                                                {"RANK_CURRENT", climb.now},
                                                {"GAMES_PLAYED", own.gamesPlayed},
                                                {"EARNED_VC", own.coins}});
}

}

Promise<std::optional<LeagueClimb>> LeaderboardMatchEndProcessor::climbInLeague(const LeaderboardTrackingInfo& added) {
    using Climb = std::optional<LeagueClimb>;
    const User& user = player();
    if (!user.leagueUserData->currentLeague || added.coins == 0 || !GolfFTUEManager::knowsAll())
        return Promise<Climb>::resolved(Climb());
    const Promise<Climb> found("how the league has changed");
    getService<LeagueServiceApi>()
        .getLeagueLeaderboard(user.leagueUserData->currentLeague->leagueId)
        .then(detached([found, added, id = user.id,
                        league = *user.leagueUserData->currentLeague](const LeagueLeaderboard& table) {
            LeagueClimb climb{.league = league, .table = table};
            climb.before = getService<LeagueServiceApi>().calculatePreviousRank(table, id, added.coins, added.numGames);
            climb.now = *table.indexOf(id) + 1;
            if (climb.before == climb.now) return found.resolve(Climb());
            tellChange(climb);
            found.resolve(climb);
        }))
        .catchError(detached([found](const Failure& failure) {
            reportFailure(failure);
            found.resolve(Climb());
        }));
    return found;
}

Promise<> LeaderboardMatchEndProcessor::processEndMatchResults(const LeaderboardTrackingInfo& added,
                                                               FriendsRanking friends, LayerType layer) {
    const User& user = player();
    if (!user.leagueUserData->currentLeague || added.coins == 0) return nothingToShow();
    const Promise<> shown =
        friends == FriendsRanking::LeftOut ? nothingToShow() : whateverHappens(showFriends(added, layer, user.id));
    return whateverHappens(shown.then(detached([added, layer] {
        return climbInLeague(added).then(
            detached([layer, place = presentPlace()](const std::optional<LeagueClimb>& climb) {
                if (!place || !climb) return nothingToShow();
                return openAwaited(standingsModal.on(layer), {{}, climb->league, climb->before, climb->table});
            }));
    })));
}

}
