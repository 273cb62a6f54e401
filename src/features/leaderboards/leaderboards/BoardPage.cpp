/*
 * Ranks players and residents together by the LeaderboardEntry order. update() and leave() write a
 * player's standing to the shared state and only note the id in changed; refresh() then brings
 * known, which finds an entry by id, and rows, which holds the same entries sorted, up to date.
 * Places asked for before refresh() therefore miss the latest changes. Stored entries carry no
 * rank: it is worked out on the copies that are handed out.
 */
#include "features/leaderboards/leaderboards/BoardPage.h"

#include "features/social/ResidentPage.h"
#include "models/FeatureRecords.h"
#include "models/User.h"

namespace Game {

namespace {

// In the shared state, by the player: what the board needs of his document, so that it can be made without all of them.
struct BoardStanding : LeaderboardEntry::RowData {
    static void describe(Fields<BoardStanding>& f) { f.inherit<RowData>(); }
};

}

// Read again where it is needed: the call in which it has changed may still fail.
void Board::update(ServerPlayer& player) {
    const auto standing = player.get<User>().h2hUserData;
    if (!standing) return;
    // The cast assigns the RowData part alone, as a whole, so trophies, wins and losses can't come
    // from different moments.
    static_cast<LeaderboardEntry::RowData&>(server.shared().change<BoardStanding>(player.id)) = {
        standing->getTotalTrophies(), standing->getTotalWins(), standing->getTotalLosses()};
    changed.insert(player.id);
}
void Board::leave(const ServerPlayer& player) {
    server.shared().remove<BoardStanding>(player.id);
    changed.insert(player.id);
}

// The first call marks all stored players as changed, so that bringPlayers() adds them after the
// residents. Residents are computed anew once lifetime has passed, and also when the clock has
// gone back behind madeAt.
void Board::refresh() {
    const Instant now = server.now();
    if (madeAt == Instant()) {
        const auto players = server.shared().names<BoardStanding>();
        changed.insert(players.begin(), players.end());
    }
    if (madeAt == Instant() || now >= madeAt + lifetime || now < madeAt) {
        madeAt = now;
        for (const Resident& resident : allResidents(server)) {
            const int trophies = resident.trophies(now);
            const auto record = resident.record(trophies, now);
            known[resident.id] = {.userId = resident.id, .rowData = {trophies, record.won, record.played - record.won}};
        }
        rows.clear();
        for (auto& [id, entry] : known) rows.push_back(entry);
        std::ranges::sort(rows, LeaderboardEntry::DESCENDING_SORT);
    }
    bringPlayers();
}

void Board::bringPlayers() {
    for (auto& id : std::exchange(changed, {})) {
        if (const auto old = known.find(id); old != known.end()) {
            // The row goes first, since placeOf() looks up the old values in known.
            rows.erase(placeOf(id));
            known.erase(old);
        }
        // A player who has left has no standing any more, so he stays removed.
        if (!server.shared().has<BoardStanding>(id)) continue;
        const LeaderboardEntry entry{.userId = id, .rowData = server.shared().get<BoardStanding>(id)};
        known[id] = entry;
        rows.insert(std::ranges::lower_bound(rows, entry, LeaderboardEntry::DESCENDING_SORT), entry);
    }
}

// A binary search, which works only while rows is sorted and known holds the same values as the
// row.
std::vector<LeaderboardEntry>::iterator Board::placeOf(const std::string& id) {
    return std::ranges::lower_bound(rows, known.at(id), LeaderboardEntry::DESCENDING_SORT);
}

std::vector<LeaderboardEntry> Board::between(int minRank, int maxRank) {
    std::vector<LeaderboardEntry> found;
    // Both ends count, and ranks outside the board are cut off: -3 to 5 on a board of 3 gives
    // ranks 1 to 3.
    for (int rank = std::max(minRank, 1); rank <= std::min(maxRank, size()); ++rank) {
        found.push_back(rows[std::size_t(rank) - 1]);
        found.back().rank = rank;
    }
    return found;
}

std::optional<LeaderboardEntry> Board::find(const std::string& id) {
    if (!known.contains(id)) return std::nullopt;
    LeaderboardEntry entry = known.at(id);
    entry.rank = 1 + int(placeOf(id) - rows.begin());
    return entry;
}

// Ranks count only within the given ids: players at 5, 40 and 900 of the board get 1, 2 and 3.
// Unknown ids are left out.
std::vector<LeaderboardEntry> Board::amongThemselves(const std::set<std::string>& ids) {
    std::vector<LeaderboardEntry> found;
    for (auto& id : ids)
        if (const auto entry = known.find(id); entry != known.end()) found.push_back(entry->second);
    std::ranges::sort(found, LeaderboardEntry::DESCENDING_SORT);
    for (std::size_t i = 0; i < found.size(); ++i) found[i].rank = int(i) + 1;
    return found;
}

}
