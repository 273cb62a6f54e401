/*
 * Plays the started game against a local server, through its menus, and checks that a hole can be
 * finished and that a shot can be broken off in any tried frame. The finger's own frames pass
 * through a hook, which a test can use to throw out of the middle of a touch. After such a break
 * the game must reach the menu again, with no state left and no further ball launched.
 */
#include "../Switches.h"
#include "../app/GameStart.h"
#include "Finger.h"
#include "app/ReloadManager.h"
#include "app/SplashController.h"
#include "debug/TestSinglePlayerGameModeController.h"
#include "engine/files/Preferences.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GolfGameModeBaseDriver.h"

using namespace Game;

namespace {

// The whole game on the local server, from the menu to the cup.
struct RealRound : testing::Test {
    // The order of these members matters: the game is built on the server, and the finger on the
    // game's world.
    StartServer server;
    GameStart start{server, server.disk.part<engine::DataFolder>().at("player")};
    std::function<void()> inEachFrame = [] {};
    Finger finger{start.world, [this] {
                      start.world.frame();
                      inEachFrame();
                  }};

    void SetUp() override { start.begin(); }
    // Without a current state the cast gives null, so this is false and not an error.
    static bool isHoled() {
        return dynamic_cast<PracticeResultState*>(GameStateManager::instance()->getCurrentState());
    }
    bool waitForTurn() {
        // The result screen ends the waiting too, since no further turn follows the last putt.
        return start.runUntil([&] { return finger.canAim() || finger.canSwing() || finger.canPutt() || isHoled(); });
    }
    bool playsTheFourthHole() { return start.playsTheHole() && waitForTurn(); }
    void startSwing() {
        finger.shoot();
        // Gives up silently after 600 waits; a swing that never came shows in the checks of the
        // caller.
        for (int i = 0; i < 600 && !finger.canSwing(); ++i) finger.wait(1);
    }
};

}

TEST_F(RealRound, GoesFromTheMenuIntoTheCup) {
    ASSERT_TRUE(start.playsTheHole());
    int shots = 0;
    // Waiting comes before the question whether the ball is in, because the result appears some
    // time after the putt. The loop allows an eighth shot, but needing it fails the limit of seven
    // below.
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
    // This server has no fifth hole.
    start.run(2);
    ASSERT_TRUE(start.press(LayerType::Gameplay, "nextButton"));
    EXPECT_TRUE(start.reachesTheMenu());
}

// In each moment of a shot in turn. ROUND_STEP=10 ./test RealRound tries every tenth frame.
TEST_F(RealRound, TheWayBackAndASoftRestartEndAShot) {
    struct Left {};
    const char* wish = switches::roundStep.text();
    const int step = wish ? std::atoi(wish) : 170;
    int launches = 0;
    bool isOver = false;
    engine::Object listener;
    Ball::events().onBallLaunch.subscribe(&listener, [&](Ball&) { ++launches; });
    // Without the switch the frames are 60, 230, 400 and so on, each tried once by leaving and
    // once by restarting. The loop ends after a frame number that the shot no longer reaches.
    for (int at = 60; !isOver; at += step)
        for (const bool restarts : {false, true}) {
            SCOPED_TRACE((restarts ? "restarted in frame " : "left in frame ") + std::to_string(at));
            ASSERT_TRUE(playsTheFourthHole());
            int frames = 0;
            // Set after the hole was reached, so frames count from the start of the swing. The
            // exception leaves the finger's call half done, with the pointer possibly still down.
            inEachFrame = [&] {
                if (++frames == at) throw Left();
            };
            try {
                startSwing();
                finger.swing();
                finger.wait(120);
                isOver = true;
            } catch (Left) {
            }
            // The hook refers to a counter of this pass and could still throw if the shot ended
            // early, so it has to go before the finger is used again.
            inEachFrame = [] {};
            const int before = launches;
            if (restarts) {
                ReloadManager::reloadNextFrame();
                ASSERT_TRUE(start.runUntil([&] { return start.world.find<SplashController>(); }, 5));
            } else {
                for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
                    start.world.part<Input>().push({.kind = kind, .key = Key::Back});
                if (GameModeManager::getCurrentGameMode() && launches)
                    start.run(0.5);  // strokes are not thrown away unasked
                start.press(LayerType::Popups, "plainButton");
            }
            EXPECT_TRUE(start.reachesTheMenu());
            // Lifts the finger that the exception may have left down. A pull that outlived its
            // round would show here as one more launch.
            finger.touch(InputKind::PointerUp, finger.place());
            start.run(0.1);
            EXPECT_FALSE(GameStateManager::instance()->getCurrentState());
            EXPECT_EQ(launches, before) << "a ball flew that nobody let go";
        }
}
