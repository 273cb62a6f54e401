/*
 * Opens a practice hole with the numbered swing wanted, takes the shot and waits for the panel.
 * Its sliders then change the golfer's shot parameters, and its button lets the ball fly and the
 * shot be counted.
 */
#include <gtest/gtest.h>

#include "../play/PracticeRound.h"
#include "debug/swing/DebugSwingState.h"
#include "play/states/BallFlightState.h"

using namespace Game;

TEST(DebugSwing, PlaysAShotByNumbers) {
    PracticeRound round;
    round.world.part<DebugSwing>().isWanted = true;
    round.open("heron", 3, 3);
    ASSERT_TRUE(round.runUntil([&] { return round.inState<AimSwingState>() != nullptr; }));
    round.inState<AimSwingState>()->takeShot();
    DebugSwingUI* panel = nullptr;
    ASSERT_TRUE(round.runUntil([&] {
        panel = round.world.find<DebugSwingUI>();
        return panel && panel->doneShowing;
    }));
    // A reference, so the checks below see what the sliders write; `aimed` is a copy from before.
    const auto& player = round.mode()->getGolfer()->shotSetupData->playerParameters;
    const float aimed = player.power;
    EXPECT_GT(aimed, 0);
    auto inputs = panel->node().findAllBelow<SliderWithInput>();
    ASSERT_EQ(inputs.size(), 3u);
    EXPECT_NEAR(inputs[0]->value(), aimed, 1e-4);
    inputs[0]->setValue(0.5f);
    // The slider's 0.5 does not become the power: it is expected to add 5 percent to the aimed
    // one.
    EXPECT_NEAR(player.power, aimed * 1.05f, 1e-4);
    inputs[1]->setValue(-1);
    EXPECT_LT(player.pushPull, 0);
    panel->handleShootButton();
    EXPECT_TRUE(round.runUntil([&] { return round.inState<BallFlightState>() != nullptr; }, 5));
    EXPECT_TRUE(round.runUntil([&] { return round.mode()->getShotNumber() == 1; }, 5));
}
