#include <sys/wait.h>
#include <unistd.h>

#include <iostream>
#include <sstream>
#include <thread>

#include "../../Switches.h"
#include "BattleTable.h"
#include "engine/log/Log.h"

// Battles can be won and lost by every hand in every league, whatever an evening begins with. MONTH="all 3 100 40"
// ./test BattleTable has 40 players of each hand play the whole game on a hundred evenings, with three matches each. It
// takes all cores, and prints the table.
using namespace Game;

namespace {

// Each process plays some of the players, and writes a line for each battle.
void playAll(int players, int days, int matches, int process, int processes, int out) {
    const int hands = int(std::size(allFingers));
    for (int i = process; i < players * hands && !testing::Test::HasFailure(); i += processes) {
        Evenings evenings(allFingers[i % hands], matches, std::uint64_t(i / hands + 1));
        evenings.order.reset();
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) evenings.play();
        for (auto& battle : evenings.battles)
            dprintf(out, "%d %d %d %d %d\n", i % hands, int(battle.division), int(battle.order), battle.place,
                    battle.isInFirstWeek);
    }
}

}

TEST(BattleTable, EveryHandComesFarInEveryLeague) {
    std::string hands;
    int matches = 3, days = 100, players = 40;
    switches::month.read(hands, matches, days, players);
    if (hands != "all") GTEST_SKIP() << "asked for by MONTH=\"all 3 100 40\"";
    engine::LogCapture quiet;
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const int processes = int(std::max(std::thread::hardware_concurrency(), 1u));
    std::vector<pid_t> started;
    for (int i = 0; i < processes; ++i) {
        started.push_back(fork());
        if (started.back()) continue;
        playAll(players, days, matches, i, processes, ends[1]);
        _exit(HasFailure());
    }
    close(ends[1]);
    BattleTable table;
    const std::unique_ptr<FILE, int (*)(FILE*)> lines(fdopen(ends[0], "r"), fclose);
    int hand, division, order, place, isNew;
    while (std::fscanf(lines.get(), "%d %d %d %d %d", &hand, &division, &order, &place, &isNew) == 5)
        table.add(
            allFingers[hand],
            {.division = DivisionType(division), .order = Order(order), .place = place, .isInFirstWeek = isNew != 0});
    for (const pid_t process : started) {
        int status = -1;
        waitpid(process, &status, 0);
        EXPECT_EQ(status, 0);
    }
    std::cout << table.text();
    EXPECT_EQ(table.dull(), "");
}
