#include "BattleByTouches.h"

#include "features/battles/server/BattleReferee.h"
#include "physics/ball/Ball.h"
#include "play/modes/RemoteShotManager.h"

using namespace Game;

namespace {

struct TouchedBattle : testing::Test {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone phone{server};
    BattleByTouches battle{phone};
    using State = BattleGameModeController::ModeState;

    BattleMatch& atServer() { return server.shared().change<BattleMatch>(battle.session()->matchInfo->id); }
    bool reaches(State state, double atMost = 120) {
        return phone.runUntil([&] { return !battle.mode() || battle.mode()->modeState() == state; }, atMost) && battle.mode();
    }
};

}

TEST_F(TouchedBattle, IsPlayedStageByStage) {
    const Instant tapped = server.now();
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    ASSERT_TRUE(battle.waitForTurn()) << phone.whatIsThere();
    EXPECT_LT(server.now() - tapped, 40s);
    const auto session = battle.session();
    for (int stage = 0; battle.mode() && !session->isEliminated && stage < 3; ++stage) {
        ASSERT_TRUE(battle.waitForTurn()) << phone.whatIsThere();
        ASSERT_EQ(battle.mode()->getCurrentHoleIndex(), stage);
        battle.playStage();
        const int shots = battle.mode()->getStrokes();
        EXPECT_GE(shots, 3);
        ASSERT_TRUE(reaches(State::STAGE_RESULTS));
        const auto row = session->getCurrentStageLBEntry();
        ASSERT_TRUE(row);
        EXPECT_EQ(row->shotCount, shots);
        // What he has seen on his screen is what the server has counted.
        EXPECT_EQ(session->lastBattleStageRankingUpdatedEvent->points, row->points);
        EXPECT_EQ(session->isEliminated, stage < 2 && row->rank > session->getStageConfig(stage).cutLine);
    }
    EXPECT_TRUE(phone.runUntil([&] { return !battle.mode() || session->getBattleMatchCompletedEvent(); }, 30));
}
