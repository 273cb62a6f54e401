/*
 * Checks how the residents' clubs spread over the divisions late on a Thursday, and how many
 * places a good day is worth. With the switch set, it also prints the standings day by day.
 */
#include <cstdio>

#include "../../Switches.h"
#include "PassTime.h"
#include "features/clubs/server/Clubs.h"

using namespace Game;

// `CLUBS=all ./test ClubWeek` prints how a week of residents' clubs goes: by it the scores of the divisions were
// chosen.
TEST(ClubWeek, FillsEveryDivisionAndAGoodDayMovesAClub) {
    GameServer server;
    Clubs clubs(server);
    const Instant thursdayNight = *readInstant("2026-06-04T23:50:00Z");
    const ClubSeason* season = clubs.seasons.at(thursdayNight);
    ASSERT_TRUE(season);
    const auto rows = clubs.standings(*season, thursdayNight);
    ASSERT_GE(rows.size(), 90u);

    std::map<GuildSeasonDivision, int> clubsOf;
    for (auto& row : rows) ++clubsOf[row.division];
    for (auto& [division, count] : clubsOf) EXPECT_GE(count, 4) << enumText(division);
    // The loop above sees only divisions that have a club, so an empty one shows up here.
    EXPECT_EQ(clubsOf.size(), 6u);

    constexpr int goodDay = 75;  // eight matches, of which five are won, nine holes of a tournament, the day's missions
    double moved = 0;
    // Counts for each club the others it would catch up with: at 100 points, those from 101 to
    // 175. Equal totals don't count.
    for (auto& row : rows)
        moved += double(std::ranges::count_if(
            rows, [&](auto& other) { return other.total() > row.total() && other.total() <= row.total() + goodDay; }));
    moved /= double(rows.size());
    EXPECT_GE(moved, 1);
    EXPECT_LE(moved, 3);

    const char* wanted = switches::clubs.text();
    if (!wanted) return;
    std::printf("A good day moves a club by %.1f places. Clubs in each division:", moved);
    for (auto& [division, count] : clubsOf) std::printf(" %s %d", std::string(enumText(division)).c_str(), count);
    std::printf("\n%-24s %6s %6s %6s %6s %6s %6s %6s  %s\n", "", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun",
                "ends");
    const Instant sundayNight = season->end() - 10min;
    std::map<std::string, std::vector<int>> days;
    // Reads each window ten minutes before it ends. Points are gathered by club id, since a club's
    // place in the rows can differ from one window to the next.
    for (int window = 0; window < int(season->windows.size()); ++window)
        for (auto& row : clubs.standings(*season, season->windowEnd(window) - 10min))
            days[row.clubId].push_back(row.total());
    for (auto& row : clubs.standings(*season, sundayNight)) {
        std::printf("%-24s", clubs.find(row.clubId)->name.c_str());
        for (int points : days[row.clubId]) std::printf(" %6d", points);
        std::printf("  %s %d %d\n", std::string(enumText(row.cohortDivision)).c_str(), row.playoffRank, row.finalsRank);
    }
}
