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
    const int shots = battle.playStage();
    EXPECT_GE(shots, 2);
    ASSERT_TRUE(reaches(State::STAGE_RESULTS));
    const auto row = session->getCurrentStageLBEntry();
    ASSERT_TRUE(row);
    EXPECT_EQ(row->shotCount, shots);
    EXPECT_GT(row->points, 0);
    const BattlePlayer& his = atServer().players.front();
    EXPECT_EQ(int(his.balls.size()), shots);
}
