/*
 * Lets residents play whole battles against each other and counts how often the last ten seconds
 * still change something. Plans give one battle after the other, the field gives the table of a
 * stage at any moment, and the match carries the finished stages on to the next one. The test adds
 * this up over all divisions and also measures what two good shots are worth. It then demands that
 * enough battles stay open.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "../../Switches.h"
#include "features/battles/server/BattleReferee.h"
#include "features/battles/service/BattleRules.h"

// Battles of residents alone, by numbers. BATTLES=1000 ./test BattleNumbers plays a thousand in each division and
// prints how far shots lead there.
using namespace Game;

namespace {

struct Numbers {
    GameServer server;
    BattlePlans plans{server};
    BattleField field{server};

    struct Stage {
        BattleStageLeaderboard end;
        bool isLineCrossedLate = false, isWinnerNewLate = false;
    };
    std::vector<Stage> play(const Battle& battle, DivisionType division) {
        constexpr Duration late = 10s;
        BattleMatch match;
        match.battleId = battle.id, match.division = division, match.stageStart = battle.config->startTime;
        for (auto* golfer : BattleField::residentsOf(server, battle, division, 24))
            match.residents.push_back(golfer->id);
        std::vector<Stage> stages;
        // The match's own stage is the counter, because the field reads from the match which stage
        // to make a table for.
        for (match.stage = 0; match.stage < battle.stages(); ++match.stage) {
            const std::string id = BattleReferee::idOf(battle.id, division);
            const Instant before = match.clock(*battle.config).windowCloses - late;
            // The same stage is asked for twice: as it stood ten seconds before the window closes,
            // and with no limit in time.
            const auto then = field.table(battle, id, match, before);
            Stage stage{.end = field.table(battle, id, match, Instant::max())};
            // One golfer who was in and is now out, or the other way round, is enough.
            for (auto& row : stage.end.rows)
                stage.isLineCrossedLate |= then.isAdvancing(row.userId) != stage.end.isAdvancing(row.userId);
            stage.isWinnerNewLate = then.rows.front().userId != stage.end.rows.front().userId;
            // Has to happen before the next round, whose table is made from this match.
            match.complete.push_back(stage.end);
            stages.push_back(std::move(stage));
        }
        return stages;
    }
};

}

TEST(BattleNumbers, AreOpenUntilTheEnd) {
    const char* asked = switches::battles.text();
    const int count = asked ? std::atoi(asked) : 20;
    constexpr float feetTried[] = {5, 10, 20, 40};
    Numbers numbers;
    Instant when = Instant() + std::chrono::days(20'000);
    numbers.server.step(when);
    int crossed = 0, lateWinners = 0, all = 0, amateursThrough = 0;
    std::map<DivisionType, std::map<float, std::array<int, 3>>> passes;  // with two such shots, by stage
    for (int i = 0; i < count; ++i) {
        const auto battle = numbers.plans.nextAfter(when);
        ASSERT_TRUE(battle);
        // The next search begins at this start, so each round gets a later battle.
        when = battle->config->startTime;
        for (auto& division : battle->config->divisions) {
            const auto stages = numbers.play(*battle, division.divisionType);
            ++all;
            // Only the first two stages have a line to cross. The third decides the winner and is
            // counted below.
            crossed += stages[0].isLineCrossedLate || stages[1].isLineCrossedLate;
            lateWinners += stages[2].isWinnerNewLate;
            for (const float feet : feetTried)
                for (std::size_t stage = 0; stage < stages.size(); ++stage) {
                    const auto& end = stages[stage].end;
                    // With 12 going on, the line is rank 12, which is row 11. In the last stage it
                    // is the winner's row.
                    const int line = stage + 1 < stages.size() ? end.maxAdvancingRank : 1;
                    // Two shots on the green that stop this far from the hole, neither of them
                    // holed. Only more points than the line's count as a pass, not as many.
                    const int points = 2 * BattleScore::of(*division.tiebreakerPoints, 0, true, false, feet).points;
                    passes[division.divisionType][feet][stage] += points > end.rows.at(std::size_t(line - 1)).points;
                }
        }
    }
    // Two shots from 20 feet, in the first stage of the amateurs.
    amateursThrough = passes[DivisionType::Amateur][20][0];
    if (asked) {
        std::printf("of %d battles %.0f %% have somebody cross a line in the last ten seconds, %.0f %% a new winner\n",
                    all, 100.0 * crossed / all, 100.0 * lateWinners / all);
        for (auto& [division, byFeet] : passes)
            for (auto& [feet, stages] : byFeet)
                std::printf("%-8s two from %2.0f ft: pass the first line %3d %%, the second %3d %%, win %3d %%\n",
                            std::string(enumText(division)).c_str(), double(feet), 100 * stages[0] / count,
                            100 * stages[1] / count, 100 * stages[2] / count);
    }
    EXPECT_GE(crossed, all * 8 / 10);
    EXPECT_GE(lateWinners, all / 10);
    // With the usual 20 battles, at least 11 have to be passed.
    EXPECT_GT(amateursThrough, count / 2);
}
