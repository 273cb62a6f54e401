#include <iostream>
#include <numeric>

#include "../../Switches.h"
#include "BattleTable.h"
#include "ModeTable.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"

// A month of evenings on the real server, to set fees and prizes by. MONTH="average 9" ./test Month prints each evening
// of somebody with average fingers and nine matches an evening; "poor 3 90" plays 90 evenings, "poor 3 90 2" with other
// luck. "poor 3 371 2 drawn" begins each evening with something else, for a year: that takes some five minutes.
using namespace Game;

namespace {

void print(Evenings& month) {
    std::cout << "\nearned by         coins     gems   cards  minutes\n";
    for (auto& [name, its] : month.ledger)
        std::cout << formatted("%-16s %7lld  %6lld  %6lld  %7.0f\n", name.c_str(), (long long)its.coins,
                               (long long)its.gems, (long long)its.cards, its.minutes);
    std::cout << "paid for clubs " << month.paidForClubs << "\nclubs, levels and cards for the next one:";
    for (auto& [id, club] : month.player.user().inventory->clubs) {
        const auto next = getService<InventoryServiceApi>().getClubProgressionItem(id, club->level + 1);
        std::cout << " " << id << " " << club->level
                  << (next ? formatted(" (%d/%d)", club->upgradePoints, next->instances) : "");
    }
    std::cout << "\n";
    std::cout << "nine holes, over par:";
    for (auto& [division, scores] : month.player.overPar) {
        const double all = std::accumulate(scores.begin(), scores.end(), 0);
        std::cout << formatted("  %s %+.1f", std::string(enumText(division)).c_str(), all / double(scores.size()));
    }
    BattleTable battles;
    for (auto& battle : month.battles) battles.add(month.player.fingers, battle);
    std::cout << "\n\nBattles. " << battles.text();
    std::cout << "\ncoins a minute: tour or division, fee, match, match with full slots, round, cup, free round, "
                 "battle, star battle\n";
    for (auto& row : modeTable(month.player)) std::cout << row.text() << "\n";
}

// A week is a good one if it brings a tour that the player has not played, or a better club on every second evening.
std::string weeksWithoutNews(const Evenings& month) {
    constexpr std::size_t week = 7, everySecond = 3;
    std::string dull;
    int highest = 0;
    for (std::size_t first = 0; first + week <= month.days.size(); first += week) {
        int tour = 0;
        std::size_t better = 0;
        for (std::size_t i = first; i < first + week; ++i)
            tour = std::max(tour, month.days[i].tour), better += month.days[i].clubsImproved > 0;
        if (tour <= highest && better < everySecond)
            dull += formatted(" week %d: %d evenings with a better club;", int(first / week) + 1, int(better));
        highest = std::max(highest, tour);
    }
    return dull;
}

// A month is a good one if it fulfils a wish every week: one of the player's clubs gets better, or a tour opens.
std::string months(const Evenings& year) {
    constexpr std::size_t month = 28;
    constexpr int wishes = 4;
    std::string text, dull;
    int tour = 0;
    for (std::size_t first = 0; first + month <= year.days.size(); first += month) {
        int better = 0;
        for (std::size_t i = first; i < first + month; ++i) {
            const auto& day = year.days[i];
            better += day.clubsImproved + std::max(day.highestTour - tour, 0);
            tour = std::max(tour, day.highestTour);
        }
        text += formatted(" %d", better);
        if (better < wishes) dull += formatted(" %d", int(first / month) + 1);
    }
    return "better clubs and new tours by month:" + text + "\ndull months:" + dull;
}

// From the third week on, the league is a contest: the player rises in 40 to 80 % of the weeks, below the highest
// division.
std::string leagues(const Evenings& year) {
    constexpr std::size_t week = 7, easy = 2;
    struct Weeks {
        int up = 0, down = 0, all = 0;
    };
    std::map<int, Weeks> byDivision;
    for (std::size_t day = easy * week; day + week < year.days.size(); day += week) {
        const int division = year.days[day].division, next = year.days[day + week].division;
        auto& [up, down, all] = byDivision[division];
        up += next > division, down += next < division, ++all;
    }
    std::string text = "league, up and down of so many weeks by division:";
    for (auto& [division, its] : byDivision) text += formatted("  %d: %d %d %d", division, its.up, its.down, its.all);
    return text;
}

std::size_t differentOpponents(const Evenings& month) {
    return std::set(month.opponents.begin(), month.opponents.end()).size();
}

}

TEST(Month, PrintsEachEvening) {
    const char* wanted = switches::month.text();
    if (!wanted || std::string_view(wanted).starts_with("all")) GTEST_SKIP() << "asked for by MONTH=\"average 9\"";
    char name[20] = "average", order[20] = "";
    int matches = 9, days = 30, seed = 1;
    std::sscanf(wanted, "%19s %d %d %d %19s", name, &matches, &days, &seed, order);
    const auto* fingers =
        std::ranges::find_if(allFingers, [&](auto& each) { return std::string_view(each.name) == name; });
    ASSERT_NE(fingers, std::end(allFingers)) << "good, average or poor";
    engine::LogCapture quiet;
    Evenings month(*fingers, matches, std::uint64_t(seed));
    if (std::string_view(order) == "drawn") month.order.reset();
    for (int i = 0; i < days && !HasFailure(); ++i) std::cout << month.play().text() << std::endl;
    print(month);
    std::cout << "dull weeks:" << weeksWithoutNews(month) << "\n"
              << months(month) << "\n"
              << leagues(month) << "\n"
              << differentOpponents(month) << " golfers in " << month.opponents.size()
              << " matches that were no rematches\n";
}

struct Habit {
    const Fingers& fingers;
    int matches;  // an evening
};
class FirstWeeks : public testing::TestWithParam<Habit> {};

// All thirteen weeks take a minute: MONTH="average 9 91" tells which of them are dull.
TEST_P(FirstWeeks, BringSomethingNew) {
    constexpr int days = 2 * 7;
    engine::LogCapture quiet;
    Evenings months(GetParam().fingers, GetParam().matches);
    for (int i = 0; i < days && !HasFailure(); ++i) EXPECT_TRUE(months.play().couldPay) << months.today().text();
    EXPECT_EQ(weeksWithoutNews(months), "");
    EXPECT_GE(differentOpponents(months), months.opponents.size() * 4 / 5);
    EXPECT_EQ(std::ranges::adjacent_find(months.opponents), months.opponents.end());
}
INSTANTIATE_TEST_SUITE_P(Month, FirstWeeks, testing::Values(Habit{allFingers[1], 9}, Habit{allFingers[2], 3}),
                         [](const auto& habit) {
                             return habit.param.fingers.name + std::to_string(habit.param.matches);
                         });

TEST(Month, NoModePaysMoreThanTwiceWhatAnotherDoes) {
    engine::LogCapture quiet;
    Evenings month(allFingers[1], 1);
    month.play();
    for (auto& row : modeTable(month.player)) {
        const auto [least, most] = std::minmax(
            {row.match, row.matchWithFullSlots, row.round, row.cup, row.freeRound, row.battle, row.starBattle});
        EXPECT_GT(least, 0) << row.text();
        EXPECT_LE(most, 2 * least) << row.text();
        for (const double battle : {row.battle, row.starBattle}) {
            EXPECT_GE(battle, row.match / 2) << row.text();
            EXPECT_LE(battle, row.match * 3 / 2) << row.text();
        }
    }
}
