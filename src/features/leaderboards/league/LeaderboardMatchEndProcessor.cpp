/*
 * Works out after a match whether the player has changed places, and shows it in up to two
 * windows, first among friends, then in the league. Both questions go out together, and an answer
 * that takes longer than two seconds counts as no change. The league's answer waits in a promise
 * until the friends' window has closed or failed. Failures on the way are reported and then
 * treated as nothing to show, so they do not hold up what follows the match.
 */
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/league/FriendStandings.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/progression/GolfFTUEManager.h"
#include "models/User.h"
#include "ui/views/InputLockManager.h"

namespace Game {

namespace {

constexpr Seconds patience = 2s;  // the player is on the way elsewhere, which needs none of this

Promise<> nothingToShow() { return Promise<>::resolved(); }

// The first promise to settle wins. The timer resolves a promise of its own, so the real answer
// can still arrive later and run its other handlers.
template <class T>
Promise<T> untilTooLate(const Promise<T>& answer, const T& otherwise) {
    const Promise<T> late("the end of the player's patience");
    callLater(UIManager::instance(), patience, [late, otherwise] { late.resolve(otherwise); }).onRealTime();
    return firstOf<T>({answer, late});
}

// A window that fails counts as one that has closed.
Promise<> whateverHappens(const Promise<>& windows) { return windows.catchError(reportFailure); }

Promise<> showFriends(const LeaderboardTrackingInfo& added, LayerType layer, const std::string& id) {
    // Captures by value because it runs after showFriends has returned. An empty list, which is
    // also what a timeout gives, does not contain the player and so opens nothing.
    const auto show = [=](const std::vector<LeaderboardEntry>& entries) {
        const auto now = std::ranges::find(entries, id, &LeaderboardEntry::userId);
        if (now == entries.end()) return nothingToShow();
        const int before = getService<LeaderboardServiceApi>().calculatePreviousFriendsIndex(
            entries, id, added.trophies, added.wins, added.losses);
        // Both places count from 0: a player who was at 3 and is now at 1 gets the window, with 3
        // passed on as the starting place.
        if (before == int(now - entries.begin())) return nothingToShow();
        return openAwaited(friendsModal.on(layer), {{}, before, entries});
    };
    const auto answer = getService<LeaderboardServiceApi>().getFriendsLeaderboardEntries();
    // The lock covers only the wait for the entries; the window is opened after that wait.
    return lockedWhile("FRIENDS_CLIMB_LOCK", untilTooLate(answer, {})).then(detached(show));
}

void tellChange(const LeagueClimb& climb) {
    // Ranks count from 1 and entries from 0. The smaller rank is the better one, so a move from 7
    // to 4 sends RANK_INCREASED as true.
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
    // A promise of its own lets a failed request end as an empty climb instead of a rejection.
    const Promise<Climb> found("how the league has changed");
    getService<LeagueServiceApi>()
        .getLeagueLeaderboard(user.leagueUserData->currentLeague->leagueId)
        .then(detached([found, added, id = user.id,
                        league = *user.leagueUserData->currentLeague](const LeagueLeaderboard& table) {
            LeagueClimb climb{.league = league, .table = table};
            climb.before = getService<LeagueServiceApi>().calculatePreviousRank(table, id, added.coins, added.numGames);
            // Index 3 in the table is rank 4, the same counting that the rank before is compared
            // in.
            climb.now = *table.indexOf(id) + 1;
            if (climb.before == climb.now) return found.resolve(Climb());
            tellChange(climb);
            found.resolve(climb);
        }))
        .catchError(detached([found](const Failure& failure) {
            reportFailure(failure);
            found.resolve(Climb());
        }));
    // The timeout ends only the waiting: a later answer still runs the handler above and posts the
    // change of rank.
    return untilTooLate(found, Climb());
}

Promise<> LeaderboardMatchEndProcessor::processEndMatchResults(const LeaderboardTrackingInfo& added,
                                                               FriendsRanking friends, LayerType layer) {
    const User& user = player();
    if (!user.leagueUserData->currentLeague || added.coins == 0) return nothingToShow();
    const auto climbed = climbInLeague(added);  // asked together with the friends
    const Promise<> shown =
        friends == FriendsRanking::LeftOut ? nothingToShow() : whateverHappens(showFriends(added, layer, user.id));
    // The friends' part has already caught its own failure, so the league's turn comes even when
    // that window could not open.
    return whateverHappens(
        shown.then(detached([climbed] { return lockedWhile("LEAGUE_CLIMB_LOCK", climbed); }))
            .then(detached([layer](const std::optional<LeagueClimb>& climb) {
                if (!climb) return nothingToShow();
                return openAwaited(standingsModal.on(layer), {{}, climb->league, climb->before, climb->table});
            })));
}

}
