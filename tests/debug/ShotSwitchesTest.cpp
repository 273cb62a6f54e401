/*
 * Plays the same shot from the same place six times, once as usual and then with one switch on at
 * a time. `play` notes the parameters as they were aimed and as they are after letting go, and the
 * checks compare the two. A switch works if its own value stays as aimed while another still
 * suffers from the poor swing.
 */
#include <gtest/gtest.h>

#include "../play/TouchedRound.h"
#include "play/input/ShotPreviewLineController.h"

using namespace Game;

// A poor swing, pulled too short and aside and let go beside the middle, with each of the testers' switches.
TEST(ShotSwitches, EachDoesInAShotWhatItSays) {
    using Settings = GolfGameSettings::DebugSettings;
    struct Played {
        PlayerParameters aimed, shot;
        bool showsPreview = false;  // behind the ball that is pulled
    };
    TouchedRound round;
    ASSERT_TRUE(round.enter(par4) && round.waitForTurn());
    const Vec3 start = round.mode()->getGolfer()->ball->position();
    // Takes a pointer to the switch's member, null for none. The switch is put back at the end, so
    // switches do not add up. The checks inside are EXPECT because ASSERT cannot leave a function
    // that returns a value.
    auto play = [&](bool Settings::*wanted) {
        auto& settings = GolfGameSettings::instance()->debugSettings;
        if (wanted) settings.*wanted = true;
        EXPECT_TRUE(round.waitForTurn());
        round.mode()->placeGolferAtPosition(start);
        round.run(0.5);
        EXPECT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
        round.run(0.5);
        round.finger.shoot();
        EXPECT_TRUE(round.runUntil([&] { return round.finger.canSwing(); }));
        auto& golfer = *round.mode()->getGolfer();
        Played played{.aimed = golfer.shotSetupData->playerParameters, .shot = {}};
        played.showsPreview = ShotPreviewLineController::current()->isVisible();
        auto& meter = *round.world.find<FullSwingUI>();
        round.finger.take(meter);
        // Twenty equal steps: the first pull is to (6, -21), the last to (120, -420).
        for (int i = 1; i <= 20; ++i) round.finger.pullTo(Vec2(120, -420) * (float(i) / 20));
        round.finger.wait(12);
        round.finger.waitForNeedleBeside(meter);
        round.finger.letGo();
        played.shot = golfer.shotSetupData->playerParameters;
        round.run(1);
        if (wanted) settings.*wanted = false;
        return played;
    };
    const Played usual = play(nullptr);
    // The usual swing must miss in all three values, or the equalities below would prove nothing.
    ASSERT_NE(usual.shot.curl, usual.aimed.curl);
    ASSERT_NE(usual.shot.power, usual.aimed.power);
    ASSERT_NE(usual.shot.pushPull, usual.aimed.pushPull);

    const Played straight = play(&Settings::disableCurl), full = play(&Settings::disablePower),
                 exact = play(&Settings::disableAccuracy), most = play(&Settings::maxAttribs);
    EXPECT_EQ(straight.shot.curl, straight.aimed.curl);
    EXPECT_NE(straight.shot.power, straight.aimed.power);
    EXPECT_EQ(full.shot.power, full.aimed.power);
    EXPECT_NE(full.shot.curl, full.aimed.curl);
    EXPECT_EQ(exact.shot.pushPull, exact.aimed.pushPull);
    EXPECT_FALSE(usual.showsPreview);
    EXPECT_TRUE(play(&Settings::leaveShotPreviewLine).showsPreview);
    // The pull is the same as in the usual shot, so the stronger curl comes from the switch.
    EXPECT_GT(std::abs(most.shot.curl), std::abs(usual.shot.curl));
}
