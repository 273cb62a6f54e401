/*
 * Walks a computer golfer's aim and flight states by hand and checks which camera sequence is
 * current: aiming again keeps its camera, the flight brings another, and that one stays when
 * aiming returns after a holed ball.
 */
#include <gtest/gtest.h>

#include "../PracticeRound.h"
#include "play/computer/CPUGolferController.h"

namespace Game {

TEST(AIGolferStates, FilmTheirBallUntilItHasDropped) {
    PracticeRound round;
    auto opened = round.open("whisper", 3, 3);
    ASSERT_TRUE(round.runUntil([&] { return opened.isResolved(); }));
    auto& states = *GameStateManager::instance();
    auto& cameras = *GolfCameraManager::instance();
    auto& aim = states.createAndSetGameState<AIGolferAimState>(round.mode());
    const Ref<GolfCameraSequence> camera = cameras.CurrentSequence();
    ASSERT_TRUE(camera);
    EXPECT_EQ(camera->golfer.get(), round.mode()->getGolfer());
    states.setGameState(aim);
    EXPECT_EQ(cameras.CurrentSequence(), camera.get()) << "the same one films the next turn";

    auto& flight = states.createAndSetGameState<AIGolferBallFlightState>(round.mode());
    GolfCameraSequence* follower = cameras.CurrentSequence();
    EXPECT_NE(follower, camera.get());
    // Marks the ball as holed without any shot, since the switch back to aiming must then leave
    // the follower in place and find the flight complete.
    round.mode()->getGolfer()->ball->shotResultsData->isBallInCup = true;
    states.setGameState(aim);
    EXPECT_EQ(cameras.CurrentSequence(), follower);
    EXPECT_TRUE(flight.isComplete());
}

}
