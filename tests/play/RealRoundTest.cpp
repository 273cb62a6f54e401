#include "../app/GameStart.h"
#include "Finger.h"
#include "app/ReloadManager.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/GameModeLoadingState.h"

using namespace Game;

namespace {

// The whole game on the local server, from the menu to the cup.
struct RealRound : testing::Test {
    StartServer server;
    GameStart start{server, server.disk.part<engine::DataFolder>().at("player")};
    Finger finger{start.world, [this] { start.world.frame(); }};

    void SetUp() override { start.begin(); }
    static bool isHoled() {
        return dynamic_cast<GameModeLoadingState*>(GameStateManager::instance()->getCurrentState());
    }
    bool waitForTurn() {
        return start.runUntil([&] { return finger.canAim() || finger.canSwing() || finger.canPutt() || isHoled(); });
    }
    void playTheFourthHole() {  // again: this server has no fifth
        start.world.part<engine::Preferences>().set("lastPlayedHole", "heron/3");
    }
    void startSwing() {
        finger.shoot();
        start.runUntil([&] { return finger.canSwing(); });
    }
};

}

TEST_F(RealRound, GoesFromTheMenuIntoTheCup) {
    ASSERT_TRUE(start.playsTheHole());
    int shots = 0;
    for (; shots < 8 && waitForTurn() && !isHoled(); ++shots) {
        if (finger.canPutt()) {
            finger.putt();
        } else {
            startSwing();
            finger.swing();
        }
        start.run(1);
    }
    EXPECT_TRUE(isHoled());
    EXPECT_LE(shots, 7);
}

TEST_F(RealRound, TheWayBackAndASoftRestartEndAShot) {
    ASSERT_TRUE(start.playsTheHole());
    ASSERT_TRUE(waitForTurn());
    startSwing();
    finger.beforeLettingGo = [&] {
        playTheFourthHole();
        for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
            start.world.part<Input>().push({.kind = kind, .key = Key::Back});
    };
    finger.swing();
    EXPECT_TRUE(start.reachesTheMenu());
    EXPECT_FALSE(GameStateManager::instance()->getCurrentState());

    ASSERT_TRUE(start.playsTheHole());
    ASSERT_TRUE(waitForTurn());
    startSwing();
    finger.beforeLettingGo = [] { ReloadManager::reloadNextFrame(); };
    finger.swing();
    ASSERT_TRUE(start.runUntil([&] { return start.world.find<SplashController>(); }, 5));
    playTheFourthHole();
    EXPECT_TRUE(start.playsTheHole());
    EXPECT_TRUE(waitForTurn());
}
