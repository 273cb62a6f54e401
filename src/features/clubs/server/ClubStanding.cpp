/*
 * Groups clubs into cohorts for the playoffs and ranks them there and in the finals. The clubs are
 * first ordered by their regular season, then dealt out division by division, and the results are
 * written back into the given rows through pointers, so rows must keep its size meanwhile.
 */
#include "features/clubs/server/ClubStanding.h"

namespace Game {

using Cohort = std::vector<ClubStanding*>;

// Ranks the clubs by their points of this stage. Those with equal points stay in the order of the stage before.
static void rankIn(Cohort& cohort, GuildSeasonStage stage, int ClubStanding::*rank) {
    // The stage is the index into points, so the stages must be numbered in the order of that
    // array.
    const auto points = [stage](const ClubStanding* club) { return club->points[std::size_t(stage)]; };
    std::ranges::stable_sort(cohort, std::greater(), points);
    for (int place = 1; ClubStanding * club : cohort) club->*rank = place++;
}

static std::vector<ClubStanding*> byRegularSeason(std::vector<ClubStanding>& rows) {
    std::vector<ClubStanding*> order;
    for (auto& row : rows)
        if (row.points[0] > 0) order.push_back(&row);
    // The negated points put the best first; the id settles equal points, so the order does not
    // depend on that of rows.
    std::ranges::sort(order, {}, [](const ClubStanding* club) {
        return std::pair(-club->points[0], std::string_view(club->clubId));
    });
    return order;
}

void formCohorts(std::vector<ClubStanding>& rows, const ClubSeason& season, Instant when) {
    const auto& brackets = season.config->bracketConfigs;
    const auto order = byRegularSeason(rows);
    auto next = order.begin();
    for (int number = int(GuildSeasonDivision::DIAMOND); number > int(GuildSeasonDivision::TIN); --number) {
        const auto division = GuildSeasonDivision(number);
        const auto* bracket = brackets.brackets.get(division);
        if (!bracket || bracket->playoffCohortSize < 1) continue;
        const auto isBelow = [&](const ClubStanding* club) {
            return brackets.getDivisionForPoints(club->points[0]) < division;
        };
        // count takes in clubs of higher divisions that formed no cohorts. With 5 clubs at size 4
        // there are 2 cohorts, and up to 3 lower clubs fill them.
        const std::ptrdiff_t size = bracket->playoffCohortSize, count = std::find_if(next, order.end(), isBelow) - next;
        std::vector<Cohort> cohorts(std::size_t((count + size - 1) / size));
        const auto end = next + std::min(std::ssize(cohorts) * size, order.end() - next);
        // Dealing in turn spreads the strong clubs: of two cohorts, the first gets places 1, 3 and
        // 5. Each stays in regular season order, which decides ties in the playoffs.
        for (std::size_t place = 0; next != end; ++place) cohorts[place % cohorts.size()].push_back(*next++);
        for (int cohortNumber = 1; auto& cohort : cohorts) {
            const std::string name = std::string(enumText(division)) + "-" + std::to_string(cohortNumber++);
            for (ClubStanding* club : cohort) club->cohortId = season.id + ":" + name, club->cohortDivision = division;
            rankIn(cohort, GuildSeasonStage::PLAYOFFS, &ClubStanding::playoffRank);
            if (when < season.config->finalsStart) continue;
            cohort.resize(std::min(cohort.size(), std::size_t(bracket->finalsCohortSize)));
            rankIn(cohort, GuildSeasonStage::FINALS, &ClubStanding::finalsRank);
        }
    }
}

}
