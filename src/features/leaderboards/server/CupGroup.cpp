/*
 * Works out how a group of a cup stands at a given moment. The results of players are stored and
 * summed up, while those of residents are replayed from random draws that depend on the resident
 * and the group, so the same question gets the same answer. tableOf brings both together, adds the
 * two scores into the overall one and then ranks the table by each of the three. Once the group is
 * over and a final table is stored, that one is returned instead.
 */
#include "features/leaderboards/server/CupGroup.h"

#include "features/leaderboards/server/LeagueGroup.h"
#include "features/social/server/Residents.h"

namespace Game {

namespace {

using Entry = CrestalCupLeaderboard::Entry;
constexpr int divisionsOfBracket = 3;

// How much residents play in a day, and how well: from the diligent to those who look in now and then.
struct Habit {
    const char* name;
    float fewest, most;  // a day
    int fieldSize;
};
constexpr Habit tournaments{"", 0.3f, 2, 100}, battles{" battles", 0.5f, 5, 24};
constexpr int roundsToOneOff = 4;
constexpr float bestUsualPlace = 0.3f;  // of the field

// Calls `played` with the resident's place in each event that was over by then.
template <class Played>
void eachEvent(const Resident& resident, const std::string& groupId, const CupGroup& group, const Habit& habit,
               Instant when, const Played& played) {
    // The name of the habit is part of the key, which gives tournaments and battles separate
    // sequences. Changing the number or order of the draws below would change the results of
    // groups that are under way.
    Random chance = resident.chance(groupId + habit.name);
    const float usual = chance.between(habit.fewest, habit.most);
    const float worst = chance.between(bestUsualPlace, 1.0f) * float(habit.fieldSize);
    const Duration firstHour = std::chrono::hours(resident.firstHour);
    // The first day is the resident's latest one to begin at or before the group's own beginning,
    // since its hours may reach into the group's time. With a group from 10:00 and a first hour of
    // 14, that is 14:00 of the day before.
    for (Instant day = std::chrono::floor<std::chrono::days>(group.begin - firstHour) + firstHour; day <= when;
         day += std::chrono::days(1)) {
        const bool isOff = chance.between(0, roundsToOneOff) == 0;
        // A usual 2.3 with a draw of 0.5 makes 2 events, with 0.8 it makes 3, so the fraction
        // shows over many days.
        const int events = int(usual + chance.unit());
        for (int i = 0; i < events; ++i) {
            const Instant end = day + std::chrono::minutes(chance.between(0, resident.hours * 60));
            const int place = 1 + int(worst * chance.unit());
            // Tested after all the draws of the event, so that neither a day off nor an early
            // `when` shifts the sequence. A later `when` therefore adds results and leaves the
            // earlier ones as they were.
            if (!isOff && end > group.begin && end <= when) played(place);
        }
    }
}

int tournamentPointsOf(const Resident& resident, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
                       Instant when) {
    int points = 0;
    eachEvent(resident, groupId, group, tournaments, when,
              [&](int place) { points += CupPlan::pointsOf(plan.points, place); });
    return points;
}
CupBattles battlesOf(const Resident& resident, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
                     Instant when) {
    constexpr int playOn = 12, playToTheEnd = 5;            // of a field
    constexpr int bestStage = 1900, lessForEachPlace = 20;  // points
    CupBattles result;
    eachEvent(resident, groupId, group, battles, when, [&](int place) {
        // Place 4 plays 3 stages and scores 3 * (1900 - 80) = 5460, place 20 plays 1 and scores
        // 1500.
        const int stages = place <= playToTheEnd ? 3 : place <= playOn ? 2 : 1;
        result.add(place, stages, stages * (bestStage - lessForEachPlace * place),
                   CupPlan::pointsOf(plan.battlePoints, place));
    });
    return result;
}

// Gives a place to everybody who has points. Places that a tester has given are kept, and the others go around them.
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
    // Every id in `given` has to be in the table, because the result of the search is used
    // unchecked. These entries get their place even without points. With place 2 given away, the
    // others get 1, 3, 4.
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
    f("battlePoints", &CupPlan::battlePoints);
    f("prizes", &CupPlan::prizes), f("purses", &CupPlan::purses);
}
// The rows have to ascend by maxRank, as the first that reaches the place decides. With rows up to
// 1, 5 and 12, place 4 takes the second row and place 13 gets 0.
int CupPlan::pointsOf(const std::vector<Points>& points, int rank) {
    for (const Points& row : points)
        if (rank <= row.maxRank) return row.points;
    return 0;
}

void CupBattles::describe(Fields<CupBattles>& f) {
    using B = CupBattles;
    f("battles", &B::battles), f("firstPlaces", &B::firstPlaces), f("topTen", &B::topTen);
    f("secondStages", &B::secondStages), f("lastStages", &B::lastStages);
    f("places", &B::places), f("scored", &B::scored), f("points", &B::points);
}
void CupBattles::add(int rank, int stages, int pointsInStages, int pointsOfCup) {
    ++battles;
    firstPlaces += rank == 1, topTen += rank <= 10;
    secondStages += stages > 1, lastStages += stages > 2;
    places += rank, scored += pointsInStages, points += pointsOfCup;
}

void CupGroup::Player::describe(Fields<Player>& f) {
    f("userId", &Player::userId), f("tournaments", &Player::tournaments), f("battles", &Player::battles);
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
        // Has to happen before the erase, which invalidates `earlier`. Stages of 10 and 15 points
        // become one result of 25, which moves to the end of the list.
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
// Time after the end does not count. 36 hours make 1.5 days, while 6 hours make 1, which keeps
// averages per day from soaring at the start.
double CupGroup::daysPlayed(Instant now) const {
    return std::max(1.0, toSeconds(std::min(now, end) - begin) / toSeconds(std::chrono::days(1)));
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
    // Divisions 2 to 4 give the bracket of value 0, 5 to 7 that of 1, and so on; those beyond the
    // last one stay in GOLD.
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

CupBattles battlesOf(GameServer& server, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
                     const std::string& userId, Instant when) {
    // Stored results are returned as they are now, whatever `when` is; the time matters for
    // residents. An id that is neither gives empty counts.
    const auto player = std::ranges::find(group.players, userId, &CupGroup::Player::userId);
    if (player != group.players.end()) return player->battles;
    const Resident* resident = findResident(server, userId);
    return resident ? battlesOf(*resident, groupId, group, plan, std::min(when, group.end)) : CupBattles();
}

CupGroup::Table tableOf(GameServer& server, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
                        Instant when) {
    if (group.finalTable && when >= group.end) return *group.finalTable;
    when = std::min(when, group.end);
    CupGroup::Table table;
    for (auto& id : group.residents)
        if (const Resident* resident = findResident(server, id))
            table.push_back({.userId = id,
                             .tournamentScore = tournamentPointsOf(*resident, groupId, group, plan, when),
                             .battleScore = battlesOf(*resident, groupId, group, plan, when).points});
    std::map<std::string, int> tourRanks, battleRanks;
    for (auto& player : group.players) {
        table.push_back({.userId = player.userId,
                         .tournamentScore = player.tournamentScore(),
                         .battleScore = player.battles.points});
        if (player.tourRank) tourRanks[player.userId] = *player.tourRank;
        if (player.battleRank) battleRanks[player.userId] = *player.battleRank;
    }
    // Both scores are set for everyone above, so they can be read unchecked. The sum has to be
    // there before the third ranking, which takes no given places.
    for (Entry& entry : table) entry.crestalCupScore = *entry.tournamentScore + *entry.battleScore;
    rank(table, groupId, &Entry::tournamentScore, &Entry::tournamentRank, tourRanks);
    rank(table, groupId, &Entry::battleScore, &Entry::battleRank, battleRanks);
    rank(table, groupId, &Entry::crestalCupScore, &Entry::crestalCupRank);
    // Entries without a place count as 51 and so come last, residents before players as they were
    // added.
    std::ranges::stable_sort(table, {},
                             [](const Entry& entry) { return entry.crestalCupRank.value_or(CupGroup::size + 1); });
    return table;
}

}
