/*
 * Ties the members of the cup records to their field names, and builds a leaderboard from a
 * result. The result holds the players once in entries and six lists of user ids that point to
 * them; leaderboard() joins the two, so it needs the fields to be filled first.
 */
#include "features/leaderboards/cup/CrestalCupCommands.h"

namespace Game {

void CrestalCupLeaderboard::Entry::TournamentEntry::describe(Fields<TournamentEntry>& f) {
    using T = TournamentEntry;
    f("tournamentId", &T::tournamentId), f("stageIndex", &T::stageIndex), f("rank", &T::rank);
    f("tournamentScore", &T::tournamentScore), f("tiebreakerPoints", &T::tiebreakerPoints), f("name", &T::name);
    f("displayName", &T::displayName), f("imageUrl", &T::imageUrl), f("numStages", &T::numStages);
    // Here the field name differs from the member's name. Renaming the member must leave the
    // string as it is, or the points are no longer found under it.
    f("zcPoints", &T::tournamentCrestalCupPoints);
}

void CrestalCupLeaderboard::Entry::describe(Fields<Entry>& f) {
    f("userId", &Entry::userId), f("crestalCupRank", &Entry::crestalCupRank);
    f("tournamentRank", &Entry::tournamentRank), f("battleRank", &Entry::battleRank);
    f("crestalCupScore", &Entry::crestalCupScore), f("tournamentScore", &Entry::tournamentScore);
    f("battleScore", &Entry::battleScore);
}

void CrestalCupTournamentTrophies::describe(Fields<CrestalCupTournamentTrophies>& f) {
    using T = CrestalCupTournamentTrophies;
    f("crestalCupId", &T::crestalCupId), f("crestalCupTournamentRank", &T::crestalCupTournamentRank);
    f("bracket", &T::bracket), f("crestalCupTournamentScore", &T::crestalCupTournamentScore);
    f("tournamentEntries", &T::tournamentEntries);
}

void CrestalCupBattleTrophies::describe(Fields<CrestalCupBattleTrophies>& f) {
    using T = CrestalCupBattleTrophies;
    f("crestalCupId", &T::crestalCupId), f("crestalCupBattleRank", &T::crestalCupBattleRank);
    f("bracket", &T::bracket), f("crestalCupBattleScore", &T::crestalCupBattleScore);
    f("firstPlaceFinishes", &T::firstPlaceFinishes), f("topTenFinishes", &T::topTenFinishes);
    f("avgZCPoints", &T::avgZCPoints), f("tiebreakerScore", &T::tiebreakerScore);
    f("avgFinishPosition", &T::avgFinishPosition), f("avgBattlesPerDay", &T::avgBattlesPerDay);
    f("avgScore", &T::avgScore), f("totalBattles", &T::totalBattles);
}

void CrestalCupRewards::describe(Fields<CrestalCupRewards>& f) {
    f("bagRewardPreview", &CrestalCupRewards::bagRewardPreview);
    f("rewardTableHash", &CrestalCupRewards::rewardTableHash);
}

void CrestalCupLeaderboardResult::describe(Fields<CrestalCupLeaderboardResult>& f) {
    using R = CrestalCupLeaderboardResult;
    f("entries", &R::entries), f("topCrestalCupPlayers", &R::topCrestalCupPlayers);
    f("userLocalCrestalCupPlayers", &R::userLocalCrestalCupPlayers);
    f("topTournamentPlayers", &R::topTournamentPlayers);
    f("userLocalTournamentPlayers", &R::userLocalTournamentPlayers), f("topBattlePlayers", &R::topBattlePlayers);
    f("userLocalBattlePlayers", &R::userLocalBattlePlayers);
}

// Every list keeps its order and length. With entries for A and B, the ids B, C become B and an
// empty place.
CrestalCupLeaderboard CrestalCupLeaderboardResult::leaderboard() const {
    const auto found = [this](const Ids& ids) {
        CrestalCupLeaderboard::Entries players;
        for (auto& id : ids) {
            // Searches from the start for each id; if a user id were there twice, the first entry
            // would count.
            const auto entry = std::ranges::find(entries, id, &CrestalCupLeaderboard::Entry::userId);
            // An unknown id leaves a gap instead of being skipped, so the players after it do not
            // move up to a wrong position.
            players.push_back(entry == entries.end() ? std::nullopt : std::optional(*entry));
        }
        return players;
    };
    // The braces fill the members by position, and all six have the same type, so the compiler
    // would not notice a swap. The order is the whole cup, tournaments, battles, each with the top
    // players before those around the user.
    return {found(topCrestalCupPlayers),       found(userLocalCrestalCupPlayers), found(topTournamentPlayers),
            found(userLocalTournamentPlayers), found(topBattlePlayers),           found(userLocalBattlePlayers)};
}

}
