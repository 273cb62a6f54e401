#include "features/leaderboards/server/CupGroup.h"

#include "features/leaderboards/server/LeagueGroup.h"
#include "features/social/server/Residents.h"

namespace Game {

namespace {

using Entry = CrestalCupLeaderboard::Entry;
constexpr int divisionsOfBracket = 3;

// What residents play in a day, and how well: from the diligent to those who look in now and then.
constexpr float fewestTournaments = 0.3f, mostTournaments = 2;
constexpr int roundsToOneOff = 4;
constexpr int fieldSize = 100;
constexpr float bestUsualPlace = 0.3f;  // of the field

int earnedBy(const Resident& resident, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
             Instant when) {
    Random chance = resident.chance(groupId);
    const float usual = chance.between(fewestTournaments, mostTournaments);
    const float worst = chance.between(bestUsualPlace, 1.0f) * fieldSize;
    const Duration firstHour = std::chrono::hours(resident.firstHour);
    int points = 0;
    for (Instant day = std::chrono::floor<std::chrono::days>(group.begin - firstHour) + firstHour; day <= when;
         day += std::chrono::days(1)) {
        const bool isOff = chance.between(0, roundsToOneOff) == 0;
        const int tournaments = int(usual + chance.unit());
        for (int i = 0; i < tournaments; ++i) {
            const Instant end = day + std::chrono::minutes(chance.between(0, resident.hours * 60));
            const int place = 1 + int(worst * chance.unit());
            if (!isOff && end > group.begin && end <= when) points += plan.pointsOf(place);
        }
    }
    return points;
}

// Whoever has points has a place. One that a tester has given counts before all others.
void rank(CupGroup::Table& table, const std::string& groupId, std::optional<int> Entry::*score,
          std::optional<int> Entry::*place, const std::map<std::string, int>& given = {}) {
    std::vector<Entry*> ranked;
    for (Entry& entry : table)
        if (entry.*score > 0 && !given.contains(entry.userId)) ranked.push_back(&entry);
    std::ranges::sort(ranked, [&](const Entry* a, const Entry* b) {
        return std::pair(-*(a->*score), tiebreakerOf(groupId, a->userId)) <
               std::pair(-*(b->*score), tiebreakerOf(groupId, b->userId));
    });
    std::set<int> taken;
    for (auto& [id, its] : given) {
        taken.insert(its);
        *std::ranges::find(table, id, &Entry::userId).*place = its;
    }
    int next = 1;
    for (Entry* entry : ranked) {
        while (taken.contains(next)) ++next;
        entry->*place = next++;
    }
}

}

void CupPlan::describe(Fields<CupPlan>& f) {
    f("logo", &CupPlan::logo), f("toaster", &CupPlan::toaster), f("points", &CupPlan::points);
    f("prizes", &CupPlan::prizes), f("purses", &CupPlan::purses);
}
int CupPlan::pointsOf(int rank) const {
    for (const Points& row : points)
        if (rank <= row.maxRank) return row.points;
    return 0;
}

void CupGroup::Player::describe(Fields<Player>& f) {
    f("userId", &Player::userId), f("tournaments", &Player::tournaments);
    f("tourRank", &Player::tourRank), f("battleRank", &Player::battleRank);
}
int CupGroup::Player::tournamentScore() const {
    int sum = 0;
    for (auto& each : tournaments) sum += each.tournamentCrestalCupPoints;
    return sum;
}
void CupGroup::Player::add(CrestalCupLeaderboard::Entry::TournamentEntry result) {
    using Result = CrestalCupLeaderboard::Entry::TournamentEntry;
    const auto earlier = std::ranges::find(tournaments, result.tournamentId, &Result::tournamentId);
    if (earlier != tournaments.end()) {
        result.tournamentCrestalCupPoints += earlier->tournamentCrestalCupPoints;
        tournaments.erase(earlier);
    }
    tournaments.push_back(std::move(result));
}

void CupGroup::describe(Fields<CupGroup>& f) {
    f("cup", &CupGroup::crestalCupId), f("bracket", &CupGroup::bracket), f("begin", &CupGroup::begin);
    f("end", &CupGroup::end), f("residents", &CupGroup::residents), f("players", &CupGroup::players);
    f("finalTable", &CupGroup::finalTable);
}
void CupGroup::add(const std::string& userId) {
    if (std::ssize(residents) + std::ssize(players) >= size && !residents.empty()) residents.pop_back();
    players.push_back({.userId = userId});
}
CupGroup::Player* CupGroup::find(const std::string& userId) {
    const auto found = std::ranges::find(players, userId, &Player::userId);
    return found == players.end() ? nullptr : &*found;
}

std::optional<CrestalCupBracket> bracketOf(int division) {
    if (division < 2) return std::nullopt;
    return CrestalCupBracket(std::min((division - 2) / divisionsOfBracket, int(CrestalCupBracket::GOLD)));
}

std::vector<std::string> residentsOfCup(GameServer& server, const std::string& groupId, CrestalCupBracket bracket) {
    const auto isOfBracket = [&](const Resident&, const Resident::Standing& now) {
        return bracketOf(now.division) == bracket;
    };
    std::vector<std::string> ids;
    for (const Resident* resident : residents(server, groupId, server.now(), CupGroup::size, isOfBracket))
        ids.push_back(resident->id);
    return ids;
}

CupGroup::Table tableOf(GameServer& server, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
                        Instant when) {
    if (group.finalTable) return *group.finalTable;
    when = std::min(when, group.end);
    CupGroup::Table table;
    for (auto& id : group.residents)
        if (const Resident* resident = findResident(server, id))
            table.push_back({.userId = id, .tournamentScore = earnedBy(*resident, groupId, group, plan, when)});
    std::map<std::string, int> tourRanks, battleRanks;
    for (auto& player : group.players) {
        table.push_back({.userId = player.userId, .tournamentScore = player.tournamentScore()});
        if (player.tourRank) tourRanks[player.userId] = *player.tourRank;
        if (player.battleRank) battleRanks[player.userId] = *player.battleRank;
    }
    for (Entry& entry : table) {
        entry.battleScore = 0;  // there are no battles yet
        entry.crestalCupScore = *entry.tournamentScore + *entry.battleScore;
    }
    rank(table, groupId, &Entry::tournamentScore, &Entry::tournamentRank, tourRanks);
    rank(table, groupId, &Entry::battleScore, &Entry::battleRank, battleRanks);
    rank(table, groupId, &Entry::crestalCupScore, &Entry::crestalCupRank);
    std::ranges::stable_sort(table, {},
                             [](const Entry& entry) { return entry.crestalCupRank.value_or(CupGroup::size + 1); });
    return table;
}

}
