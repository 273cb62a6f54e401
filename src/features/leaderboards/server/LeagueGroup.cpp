#include "features/leaderboards/server/LeagueGroup.h"

#include "engine/math/ContentHash.h"
#include "engine/math/Functions.h"
#include "features/social/server/Residents.h"
#include "server/GameDataPage.h"

namespace Game {

static constexpr Instant firstMonday = Instant() + std::chrono::days(4) + 4h;
static constexpr Duration shortest = std::chrono::days(3);

// How many matches residents play a day, and how much they differ in that: from the lowest division to the highest.
// They win every second one.
static constexpr float fewestMatches = 1, mostMatches = 4;
// Spread of the logarithm of a resident's usual number.
static constexpr float smallestSpread = 0.35f, largestSpread = 0.72f;
static constexpr int daysToOneOff = 5;  // every fifth one
static constexpr float poorDay = 2 / 3.0f, goodDay = 4 / 3.0f;
// Rivals win about this share of what the player's last week was worth. There are two for each place that rises, so
// that a player rises in five or six of ten weeks, however few places there are. In the highest division all are
// rivals: there it takes a good week for a good place, and a poor one may lead down.
static constexpr float shareOfRivals = 0.82f, spreadOfRivals = 0.3f;
static constexpr std::size_t rivalsForAPlace = 2;
// All others play at most so much of what rivals do. Otherwise who plays little would never rise in high divisions.
static constexpr float shareOfOthers = 0.5f;

void LeagueGroup::describe(Fields<LeagueGroup>& f) {
    f("division", &LeagueGroup::divisionId), f("begin", &LeagueGroup::begin), f("end", &LeagueGroup::end);
    f("purse", &LeagueGroup::purse), f("winsOfRivals", &LeagueGroup::winsOfRivals);
    f("residents", &LeagueGroup::residents), f("players", &LeagueGroup::players);
    f("finalTable", &LeagueGroup::finalTable), f("coinsTold", &LeagueGroup::coinsTold);
}

Instant LeagueGroup::endOf(Instant begin) {
    return firstMonday + std::chrono::ceil<std::chrono::weeks>(begin + shortest - firstMonday);
}

LeagueGroup LeagueGroup::of(GameServer& server, const std::string& leagueId, int divisionId, int purse,
                            std::optional<float> winsOfRivals) {
    LeagueGroup group{.divisionId = divisionId,
                      .begin = server.now(),
                      .end = endOf(server.now()),
                      .purse = purse,
                      .winsOfRivals = winsOfRivals};
    const auto isOfDivision = [&](const Resident&, const Resident::Standing& now) {
        return now.division == divisionId;
    };
    for (const Resident* resident : Game::residents(server, leagueId, server.now(), howManyResidents, isOfDivision))
        group.residents.push_back(resident->id);
    return group;
}

int tiebreakerOf(const std::string& leagueId, const std::string& userId) {
    return int(ContentHash().add(leagueId).add(userId).value() >> 33);
}

// A random number around 0, nearly always within 3.
static float bellOf(Random& chance) {
    return (chance.unit() + chance.unit() + chance.unit() + chance.unit() - 2) * 1.7320508f;
}

struct LeagueHabit {
    float matches, spread;  // a day
};

static LeagueLeaderboardEntry earnedBy(const Resident& resident, const std::string& leagueId, const LeagueGroup& group,
                                       const LeagueHabit& habit, Instant when) {
    Random chance = resident.chance(leagueId);
    LeagueLeaderboardEntry entry{.userId = resident.id, .tiebreaker = tiebreakerOf(leagueId, resident.id)};
    const float usual = habit.matches * exponential(habit.spread * bellOf(chance)) * daysToOneOff / (daysToOneOff - 1);
    // A resident's days begin at `firstHour`. The first of them begins before the league does.
    const Duration firstHour = std::chrono::hours(resident.firstHour);
    for (Instant day = std::chrono::floor<std::chrono::days>(group.begin - firstHour) + firstHour; day <= when;
         day += std::chrono::days(1)) {
        const bool isOff = chance.between(0, daysToOneOff) == 0;
        const float form = chance.between(poorDay, goodDay);
        const int matches = int(usual * form + chance.unit());
        for (int i = 0; i < matches; ++i) {
            const Instant end = day + std::chrono::minutes(chance.between(0, resident.hours * 60));
            const bool isWon = chance.between(0, 2) == 0;
            if (isOff || end <= group.begin || end > when) continue;
            ++entry.gamesPlayed;
            if (isWon) entry.coins += group.purse;
        }
    }
    return entry;
}

LeagueLeaderboard tableOf(GameServer& server, const std::string& leagueId, const LeagueGroup& group, Instant when) {
    if (group.finalTable && when >= group.end) return *group.finalTable;
    when = std::min(when, group.end);
    const auto& divisions = gameDataOf(server).leagueDivisions;
    const auto division = std::ranges::find(divisions, group.divisionId, &LeagueDivisionDefn::id);
    LeagueLeaderboard table{.leagueId = leagueId, .divisionId = group.divisionId, .entries = group.players};
    const float height =
        divisions.size() < 2 ? 0 : std::clamp(float(group.divisionId - 1) / float(divisions.size() - 1), 0.0f, 1.0f);
    LeagueHabit usual{fewestMatches * exponential(height * logarithm(mostMatches / fewestMatches)),
                      smallestSpread + (largestSpread - smallestSpread) * height};
    const auto share = [&](float percent) {
        return int(percent * float(group.residents.size() + group.players.size()) + 0.5f);
    };
    const int promoted = division == divisions.end() ? 0 : share(division->promotionPercent);
    std::size_t rivals = 0;
    LeagueHabit ofRivals = usual;
    if (group.winsOfRivals) {
        rivals = promoted ? std::size_t(promoted) * rivalsForAPlace : group.residents.size();
        ofRivals = {2 * shareOfRivals * *group.winsOfRivals, spreadOfRivals};
        usual.matches = std::min(usual.matches, shareOfOthers * ofRivals.matches);
    }
    for (std::size_t i = 0; i < group.residents.size(); ++i)
        if (const Resident* resident = findResident(server, group.residents[i]))
            table.entries.push_back(earnedBy(*resident, leagueId, group, i < rivals ? ofRivals : usual, when));
    std::ranges::sort(table.entries, LeagueLeaderboardEntry::DESCENDING_SORT);

    if (division == divisions.end()) return table;
    if (promoted) table.maxPromotionIndex = promoted - 1;
    if (const int relegated = share(division->relegationPercent))
        table.minRelegationIndex = int(table.entries.size()) - relegated;
    return table;
}

}
