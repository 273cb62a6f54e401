/*
 * Keeps two sorted lists, residents and players, and counts a rank across both by binary search.
 * update() and leave() write to the shared state and note the id in `changed`; refresh() then
 * takes those ids into the lists, so the ranks follow a change only after the next refresh(). The
 * searches are right only while both lists are in order and `known` holds the very entry by which
 * a player was sorted.
 */
#include "features/leaderboards/server/Board.h"

#include "features/leaderboards/LeaderboardEntry.h"
#include "models/User.h"

namespace Game {

namespace {

// In the shared state, by player: what the board needs of the player's document, so that it need not read them all.
struct BoardStanding : LeaderboardEntry::RowData {
    static void describe(Fields<BoardStanding>& f) { f.inherit<RowData>(); }
};

}

// Writes the standing to the shared state. The board reads it from there when it needs it: this call may still fail.
void Board::update(ServerPlayer& player) {
    const auto standing = player.get<User>().h2hUserData;
    if (!standing) return;
    static_cast<LeaderboardEntry::RowData&>(server.shared().change<BoardStanding>(player.id)) = {
        standing->getTotalTrophies(), standing->getTotalWins(), standing->getTotalLosses()};
    changed.insert(player.id);
}
void Board::leave(const ServerPlayer& player) {
    server.shared().remove<BoardStanding>(player.id);
    changed.insert(player.id);
}

void Board::refresh() {
    const Instant now = server.now();
    // The players are read as a whole just once; later refreshes take the changed ones. This comes
    // before bringPlayers(), which looks each id up in `known`.
    if (madeAt == Instant()) loadPlayers();
    // The third case is a clock that was set back: the order would otherwise count as fresh until
    // the old time came round again.
    if (madeAt == Instant() || now >= madeAt + lifetime || now < madeAt || hasResidentPlayed) {
        madeAt = now;
        hasResidentPlayed = false;
        moveResidents(now);
    }
    bringPlayers();
}

static LeaderboardEntry::RowData standingOf(GameServer& server, const Resident& resident, Instant when) {
    const auto record = resident.record(server, when);
    return {record.trophies, record.won, record.played - record.won};
}

// Most residents have not played since the last time and are still in order, so only the others are sorted.
void Board::moveResidents(Instant now) {
    if (residents.empty())
        for (const Resident& resident : allResidents(server)) residents.push_back({{.userId = resident.id}, &resident});
    for (ResidentRow& row : residents) {
        const auto standing = standingOf(server, *row.resident, now);
        row.hasMoved = row.entry.rowData != standing;
        row.entry.rowData = standing;
    }
    // With rows A, B, C, D of which B has moved, this gives A, C, D and then B; being stable, it
    // leaves the first part sorted. `moved` is the part with B, which is sorted and then merged
    // in.
    const auto moved = std::ranges::stable_partition(residents, std::logical_not(), &ResidentRow::hasMoved);
    std::ranges::sort(moved, LeaderboardEntry::DESCENDING_SORT, &ResidentRow::entry);
    std::ranges::inplace_merge(residents, moved.begin(), LeaderboardEntry::DESCENDING_SORT, &ResidentRow::entry);
}

void Board::loadPlayers() {
    for (auto& id : server.shared().names<BoardStanding>())
        players.push_back(known[id] = {.userId = id, .rowData = server.shared().get<BoardStanding>(id)});
    std::ranges::sort(players, LeaderboardEntry::DESCENDING_SORT);
}

// One who has played moves by a few places. Only the rows between are touched.
void Board::bringPlayers() {
    const auto at = [this](int place) { return players.begin() + place; };
    for (auto& id : std::exchange(changed, {})) {
        const auto old = known.find(id);
        // Found by the old entry, since the list is still sorted by that one. A new player starts
        // past the end, in a row added below.
        const int from = old == known.end() ? int(players.size()) : playersBefore(old->second);
        if (!server.shared().has<BoardStanding>(id)) {
            if (old != known.end()) players.erase(at(from)), known.erase(old);
            continue;
        }
        const LeaderboardEntry entry{.userId = id, .rowData = server.shared().get<BoardStanding>(id)};
        // Counted while the old row still stands in the list. One who falls from index 5 gets 8
        // here and ends at 7, because the own row was counted too; the first rotation allows for
        // that. If both are equal, nothing moves.
        const int to = playersBefore(entry);
        if (old == known.end()) players.emplace_back();
        *at(from) = known[id] = entry;
        if (to > from)
            std::rotate(at(from), at(from + 1), at(to));
        else
            std::rotate(at(to), at(from), at(from + 1));
    }
}

int Board::residentsBefore(const LeaderboardEntry& entry) const {
    const auto place =
        std::ranges::lower_bound(residents, entry, LeaderboardEntry::DESCENDING_SORT, &ResidentRow::entry);
    return int(place - residents.begin());
}
int Board::playersBefore(const LeaderboardEntry& entry) const {
    return int(std::ranges::lower_bound(players, entry, LeaderboardEntry::DESCENDING_SORT) - players.begin());
}

std::vector<LeaderboardEntry> Board::between(int minRank, int maxRank) {
    const int before = std::clamp(minRank - 1, 0, size()), last = std::min(maxRank, size());
    // Finds how many residents are among the `before` rows to skip. A resident's index plus the
    // players ahead gives the rows ahead of it, which grows along the list, so it can be searched
    // by halves. For ranks from 11 on, 10 rows are skipped; if 4 are residents, the players start
    // at index 6.
    const auto first = std::ranges::partition_point(residents, [&](const ResidentRow& row) {
        return int(&row - residents.data()) + playersBefore(row.entry) < before;
    });
    auto resident = first;
    auto player = players.begin() + (before - int(first - residents.begin()));
    std::vector<LeaderboardEntry> found;
    for (int rank = before + 1; rank <= last; ++rank) {
        const bool isResident =
            player == players.end() ||
            (resident != residents.end() && LeaderboardEntry::DESCENDING_SORT(resident->entry, *player));
        found.push_back(isResident ? resident++->entry : *player++);
        found.back().rank = rank;
    }
    return found;
}

std::optional<LeaderboardEntry> Board::standing(const std::string& id) const {
    if (const auto player = known.find(id); player != known.end()) return player->second;
    const Resident* resident = findResident(server, id);
    if (!resident) return std::nullopt;
    // Taken at madeAt, not now, so that the resident's figures are those by which the list was
    // sorted.
    return LeaderboardEntry{.userId = id, .rowData = standingOf(server, *resident, madeAt)};
}

std::optional<LeaderboardEntry> Board::find(const std::string& id) {
    auto entry = standing(id);
    // With 3 residents and 5 players ahead the rank is 9. The own row is not counted, since the
    // search stops at the first row that does not come before it.
    if (entry) entry->rank = 1 + residentsBefore(*entry) + playersBefore(*entry);
    return entry;
}

std::vector<LeaderboardEntry> Board::amongThemselves(const std::set<std::string>& ids) {
    std::vector<LeaderboardEntry> found;
    for (auto& id : ids)
        if (const auto entry = standing(id)) found.push_back(*entry);
    std::ranges::sort(found, LeaderboardEntry::DESCENDING_SORT);
    for (std::size_t i = 0; i < found.size(); ++i) found[i].rank = int(i) + 1;
    return found;
}

}
