#include <gtest/gtest.h>

#include "../../Switches.h"
#include "features/tournaments/server/TournamentTables.h"

using namespace Game;

namespace {

struct TheField : testing::Test {
    struct Server {
        GameServer game;
        TournamentPlans plans{game};
        TournamentTables tables{game, plans};
    };
    Server server;
    TournamentGroup group{server.plans.find("heron-nine-300"), DivisionType::Amateur};

    static TournamentTables::Rows at(Server& server, const TournamentGroup& group, Instant when) {
        server.game.step(when);
        return server.tables.table(group, 0);
    }
    static std::string textOf(const TournamentTables::Rows& rows) { return writeJson(rows); }
};

}

TEST_F(TheField, OnlyGrowsFromMinuteToMinute) {
    const Instant start = group.tournament->start(), end = group.tournament->end();
    std::map<std::string, std::vector<int>> known;
    TournamentTables::Rows rows;
    int minutesWithNews = 0;
    std::string inTheMorning;
    for (Instant now = start; now <= end + 5min; now += 1min) {
        rows = at(server, group, now);
        bool hasNews = false;
        for (auto& row : rows) {
            std::vector<int> strokes;
            for (auto& hole : row.scorecard.holeScores) strokes.push_back(hole.strokes);
            auto& before = known[row.userId];
            ASSERT_GE(strokes.size(), before.size()) << row.userId;
            ASSERT_TRUE(std::equal(before.begin(), before.end(), strokes.begin())) << row.userId << " " << toText(now);
            hasNews |= strokes.size() > before.size();
            before = strokes;
        }
        ASSERT_EQ(rows.size(), known.size());
        ASSERT_TRUE(std::ranges::is_sorted(rows, TournamentLeaderboard::Entry::ascendingComparatorOverall(
                                                     now > end ? TournamentLeaderboard::Entry::Standings::Final
                                                               : TournamentLeaderboard::Entry::Standings::Running)));
        minutesWithNews += hasNews;
        if (now == start + 11h) inTheMorning = textOf(rows);
    }
    EXPECT_GT(minutesWithNews, 300);  // spread over the day
    EXPECT_TRUE(std::ranges::all_of(rows, &TournamentLeaderboard::Entry::roundFinal));
    EXPECT_EQ(textOf(rows), textOf(at(server, group, end + 200h)));
    Server after;  // on another machine, or after a new start
    const TournamentGroup same{after.plans.find(group.tournament->id), group.division};
    EXPECT_EQ(textOf(at(after, same, start + 11h)), inTheMorning);
    EXPECT_EQ(textOf(at(after, same, end + 200h)), textOf(rows));
}

// FIELD=all prints which place a score takes in each division, on the average of ten days.
TEST_F(TheField, HasAPlaceForEverybody) {
    constexpr int best = -6, worst = 8, days = 10;
    const bool isPrinted = bool(switches::field);
    if (isPrinted) {
        std::printf("%-9s field", "score");
        for (int score = best; score <= worst; ++score) std::printf("%5d", score);
        std::printf("\n");
    }
    for (auto& division : group.tournament->config->divisions) {
        std::map<int, int> places;
        int golfers = 0;
        for (int day = 0; day < days; ++day) {
            const TournamentGroup each{server.plans.find("heron-nine-" + std::to_string(300 + 2 * day)),
                                       division.divisionType};
            const auto rows = at(server, each, each.tournament->end() + 1h);
            golfers += int(rows.size());
            for (int score = best; score <= worst; ++score)
                places[score] += 1 + int(std::ranges::count_if(rows, [&](auto& row) { return row.parScore < score; }));
        }
        if (isPrinted) {
            std::printf("%-9s %5d", std::string(enumText(division.divisionType)).c_str(), golfers / days);
            for (auto& [score, place] : places) std::printf("%5d", place / days);
            std::printf("\n");
        }
        EXPECT_GE(golfers / days, 50) << enumText(division.divisionType);
        if (division.divisionType == DivisionType::Amateur) EXPECT_LE(places[0], golfers / 2);
    }
    constexpr int times = 200;
    std::size_t letters = 0;
    const auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < times; ++i) letters += textOf(server.tables.table(group, 0)).size();
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begin;
    if (isPrinted) std::printf("a table takes %.2f ms and has %zu letters\n", taken.count() / times, letters / times);
}
