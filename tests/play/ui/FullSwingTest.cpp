/*
 * Plays pulls of the ball on the full swing meter with simulated touches and looks at what reaches
 * the launcher. A pull starts at the resting place, goes down the screen and is held for a while;
 * letting go launches the shot with a power, a curl and an accuracy. Power 0 is the full shot as
 * aimed, reached by a pull of 500 to the cup, and other values are deviations from it. The
 * launcher adds up launches over a whole test, so tests with several pulls compare totals.
 */
#include "play/ui/FullSwingUI.h"

#include <gmock/gmock.h>

#include "play/SampleMode.h"
#include "play/ui/SwingFixture.h"

using namespace Game;
using engine::InputKind;
using engine::Vec2;

namespace {

// Without a camera the ball lies in the middle of the screen.
struct FullSwingTest : SwingFixture {
    Launcher& shot = launcherState();
    FullSwingUI& ui = interfaceOf<FullSwingUI>("FullSwingUI");
    const Vec2 rest{540, 960}, cup{540, 1460};

    FullSwingTest() {
        ui.enterState(shot);
        run(0.1);
    }
    Vec2 place() { return middle(*engine::Element::of(ui.node().child("meter/ball"))); }
    // Goes there in ten even steps and holds, but does not lift the finger; the caller decides how
    // the pull ends. The hold matters, since a flick without one launches nothing.
    void pullTo(Vec2 where, double hold = 0.3) {
        touch(InputKind::PointerDown, rest);
        for (int i = 1; i <= 10; ++i) touch(InputKind::PointerMove, rest + (where - rest) * (float(i) / 10));
        run(hold);
    }
    std::string figure() { return ui.node().child("meter/figure/powerField").get<engine::Label>()->text(); }
    // Accuracy changes from frame to frame. The wait gives up after 600 frames without a word, so
    // a test has to check the accuracy itself.
    void waitForTheMiddle() {
        for (int i = 0; i < 600 && std::abs(shot.accuracy) > 0.04f; ++i) world.frame();
    }
};

}

TEST_F(FullSwingTest, ABallPulledToTheCupAndLetGoOnTheFlagFliesAsAimed) {
    pullTo(cup);
    EXPECT_EQ(place(), cup) << "under the finger";
    waitForTheMiddle();
    touch(InputKind::PointerUp, cup);
    EXPECT_EQ(shot.launches, 1);
    EXPECT_EQ(shot.power, 0);
    EXPECT_EQ(shot.curl, 0);
    EXPECT_LE(std::abs(shot.accuracy), 0.04f);
    EXPECT_EQ(shot.gestures, 0);
}

TEST_F(FullSwingTest, ThePullSaysPowerAndCurl) {
    // Around 500 there is some play: 480 and 520 both give 0. A pull of 280 is half the power
    // short, while 600 already gives the most that can be added, 0.2. Curl goes against the
    // sideways pull and is noted here as a share of the maximum, full at the latest at 400.
    const struct {
        Vec2 way;
        float power, curl;
    } pulls[] = {{{0, 480}, 0, 0},    {{0, 520}, 0, 0},      {{0, 280}, -0.5f, 0},  {{0, 600}, 0.2f, 0},
                 {{0, 900}, 0.2f, 0}, {{80, 500}, 0, -0.5f}, {{-80, 500}, 0, 0.5f}, {{400, 500}, 0, -1}};
    for (auto& [way, power, curl] : pulls) {
        pullTo(rest + way);
        touch(InputKind::PointerUp, rest + way);
        EXPECT_NEAR(shot.power, power, 0.001f) << way.y;
        EXPECT_NEAR(shot.curl, curl * shot.getMaxCurl(), 0.001f) << way.x;
        // Leaves and enters again after the fade, so that the next pull starts from a ball at
        // rest.
        ui.exitState(), run(0.3), ui.enterState(shot), run(0.1);
    }
    EXPECT_EQ(shot.launches, int(std::size(pulls)));
}

TEST_F(FullSwingTest, AFingerThatJerksAsItLiftsKeepsWhatItHeldExceptInABattle) {
    auto powerOf = [&](GameModeKind kind) {
        // The mode is made before the state is entered and lasts until the shot is away.
        SampleMode mode(kind);
        ui.exitState(), run(0.3), ui.enterState(shot), run(0.1);
        pullTo(cup);
        // No frame runs between these moves and the lift, so the finger was never held at the new
        // place. In a battle the shorter pull of 360 counts all the same.
        touch(InputKind::PointerMove, cup - Vec2(30, 60));
        touch(InputKind::PointerMove, cup - Vec2(60, 140));
        touch(InputKind::PointerUp, cup - Vec2(60, 140));
        return shot.power;
    };
    EXPECT_EQ(powerOf(GameModeKind::HeadToHead), 0);
    // The jerk also went 60 aside, which must not turn into curl.
    EXPECT_EQ(shot.curl, 0);
    EXPECT_EQ(powerOf(GameModeKind::ReplayTournament), 0);
    EXPECT_LT(powerOf(GameModeKind::Battle), -0.1f);
    EXPECT_LT(powerOf(GameModeKind::ReplayBattle), -0.1f);
    EXPECT_EQ(shot.launches, 4);
}

TEST_F(FullSwingTest, NoBallFliesThatNobodyLetGo) {
    const struct {
        const char* what;
        std::function<void()> happen;
    } cases[] = {
        {"a flick",
         [&] {
             // All three touches come without a frame in between, so nothing was held.
             touch(InputKind::PointerDown, rest), touch(InputKind::PointerMove, cup), touch(InputKind::PointerUp, cup);
         }},
        {"hardly pulled", [&] { pullTo(rest + Vec2(0, 70)), touch(InputKind::PointerUp, rest + Vec2(0, 70)); }},
        {"another window",
         [&] { pullTo(cup), world.focus(false), world.focus(true), touch(InputKind::PointerUp, cup); }},
        {"a call", [&] { pullTo(cup), world.pause(true), world.pause(false), touch(InputKind::PointerUp, cup); }},
        {"the device's own gesture", [&] { pullTo(cup), touch(InputKind::PointerCancel, cup); }},
        {"a second finger",
         [&] {
             pullTo(cup), touch(InputKind::PointerDown, {100, 100}, 2), touch(InputKind::PointerUp, {100, 100}, 2);
             EXPECT_EQ(place(), cup) << "it is still held";
             // Brings the first finger back to the start, where lifting it means giving up the
             // shot.
             pullTo(rest), touch(InputKind::PointerUp, rest);
         }},
    };
    // Read before the first pull, as the text each case has to return to.
    const std::string noPower = figure();
    for (auto& [what, happen] : cases) {
        happen();
        run(0.4);
        EXPECT_EQ(shot.launches, 0) << what;
        EXPECT_EQ(shot.gestures, 0) << what;
        EXPECT_EQ(place(), rest) << what;
        EXPECT_EQ(figure(), noPower) << what;
    }
    pullTo(cup);
    touch(InputKind::PointerUp, cup);
    EXPECT_EQ(shot.launches, 1) << "and play goes on";
}

TEST_F(FullSwingTest, LeavingItEndsAPullAndItCanBeEnteredAtOnce) {
    pullTo(cup);
    ui.exitState();
    EXPECT_EQ(shot.gestures, 0);
    // The fade that exitState began must not switch the view off later on, which is why half a
    // second passes before the check.
    ui.enterState(shot);  // before it has faded
    run(0.5);
    EXPECT_TRUE(ui.node().isActiveInTree());
    // This finger belongs to the pull that was ended by leaving, so its lift launches nothing.
    touch(InputKind::PointerUp, cup);
    EXPECT_EQ(shot.launches, 0);
    pullTo(cup);
    touch(InputKind::PointerUp, cup);
    EXPECT_EQ(shot.launches, 1);
}
