/*
 * Checks how SwingState turns the results of a swing, its power, accuracy and curl, into the
 * golfer's PlayerParameters. The fixture stores an aimed shot before it sets the state up and
 * enters it, and the tests measure each change against those values. The handlers write to the
 * parameters at once, while gotoAim() and launchBall() can put the aimed ones back.
 */
#include "play/states/SwingState.h"

#include "play/states/AimSwingState.h"
#include "play/ui/SwingFixture.h"

using namespace Game;

namespace {

struct SwingStateTest : SwingFixture {
    AimSwingSubStateLoadData data;
    SwingState& swing = engine::Node::create("states").add<SwingState>();
    PlayerParameters& player = golfer.shotSetupData->playerParameters;

    SwingStateTest() {
        player = {.power = 0.8f, .pushPull = 0.5f, .curl = 1};
        swing.objectData = data;
        swing.setup();
        swing.setGolfer(golfer);
        swing.onEnterState();
    }
};

}

TEST_F(SwingStateTest, TurnsThePullIntoPower) {
    // Too strong a pull adds up to a tenth of the aimed 0.8, and a weak one takes up to nine
    // tenths away: 0.2 gives 0.8 * 1.02 = 0.816, and -0.5 gives 0.8 * 0.55 = 0.44. Each case
    // starts from the aim and not from the case before.
    const struct { float input, power; } cases[] = {{0, 0.8f}, {1, 0.88f}, {0.2f, 0.816f}, {-1, 0.08f}, {-0.5f, 0.44f}};
    for (auto& [input, power] : cases) {
        swing.handlePowerChange(input);
        EXPECT_FLOAT_EQ(player.power, power) << input;
    }
}

TEST_F(SwingStateTest, AMissPushesTheBallAsideAsFarAsTheClubLetsIt) {
    // Half of 0.24 gives half the push, 1.9 instead of 3.8. A full miss gives 10 and not the 15.8
    // which that slope would lead to, so the curve flattens further out.
    const struct {
        float accuracy, aside;
    } cases[] = {{0, 0},        {0.24f, 3.8f}, {-0.24f, -3.8f},
                 {0.12f, 1.9f}, {1, 10},       {-1.00001f, -10}};  // a hair beyond is the end, too
    for (auto& [accuracy, aside] : cases) {
        swing.handleAccuracyChange(accuracy, 0.02f, 0.24f);
        EXPECT_NEAR(player.pushPull, aside, 0.0001f) << accuracy;
    }
}

TEST_F(SwingStateTest, GradesASwing) {
    // A perfect swing may be 0.04 off to either side. A weak pull loses nine tenths of its input,
    // so -0.11 costs 0.099 and still passes, while -0.12 costs 0.108.
    const struct {
        float power, accuracy;
        SwingShotType grade;
    } cases[] = {{0, 0, SwingShotType::PERFECT},     {0, -0.04f, SwingShotType::PERFECT},
                 {0, 0.0401f, SwingShotType::GREAT}, {0, 0.15f, SwingShotType::NORMAL},
                 {1, 0, SwingShotType::PERFECT},     {-0.11f, 0, SwingShotType::PERFECT},
                 {-0.12f, 0, SwingShotType::NORMAL}};  // more than a tenth too weak
    for (auto& [power, accuracy, grade] : cases)
        EXPECT_EQ(SwingState::determineSwingShotType(power, accuracy), grade) << power << " " << accuracy;
}

TEST_F(SwingStateTest, TheBallForgivesWhatLiesInItsSweetSpot) {
    golfer.inventoryBall->config->swingSweetSpotAdditive = 0.1f;
    for (float accuracy : {0.12f, 0.2f}) {
        swing.handleAccuracyChange(accuracy, 0.02f, 0.24f);
        // The handler has moved the push already. It is the launch that sets it back to the aimed
        // 0.5 when the miss lies within the zone, as 0.12 does and 0.2 does not.
        swing.launchBall(0, accuracy, 0);
        EXPECT_EQ(player.pushPull == 0.5f, accuracy < 0.13f) << accuracy << " flies as straight as it was aimed";
    }
}

TEST_F(SwingStateTest, GoingBackToTheAimOrLearningLeavesTheShotAsItWasAimed) {
    auto play = [&] {
        swing.handlePowerChange(-0.4f);
        swing.handleAccuracyChange(0.7f, 0.02f, 0.24f);
        swing.handleCurlChange(-0.3f);
    };
    auto expectAimed = [&](const char* when) {
        EXPECT_FLOAT_EQ(player.power, 0.8f) << when;
        EXPECT_FLOAT_EQ(player.pushPull, 0.5f) << when;
        EXPECT_FLOAT_EQ(player.curl, 1) << when;
    };
    play(), swing.gotoAim();
    expectAimed("aiming again");
    swing.setTutorialMode(true);
    // gotoAim() has restored the shot, so this swing starts from the aimed values again. In
    // tutorial mode the launch itself must bring all three back.
    play(), swing.launchBall(-0.4f, 0.7f, -0.3f);
    expectAimed("in the tutorial");
}

TEST_F(SwingStateTest, TheBallSpeedsTheNeedleUp) {
    EXPECT_FLOAT_EQ(swing.getNeedleSpeed(), 2);
    golfer.inventoryBall->config->swingNeedleSpeedAdditive = 0.25f;
    // The ball takes its share off the 2: 0.25 leaves 2 * 0.75 = 1.5. An additive of 3 would lead
    // below zero, so the value stops at 0.1.
    EXPECT_FLOAT_EQ(swing.getNeedleSpeed(), 1.5f);
    golfer.inventoryBall->config->swingNeedleSpeedAdditive = 3;
    EXPECT_FLOAT_EQ(swing.getNeedleSpeed(), 0.1f);
}
