/*
 * Feeds made-up frame times to the pace controller and checks which quality step it settles on;
 * step 0 is the best picture and higher steps cost sharpness. The controller sees just the time a
 * frame took and the display's period, so no world is needed. Several tests let the frame time
 * depend on the current step, which closes the loop as a real machine would.
 */
#include "presentation/rendering/PicturePace.h"

#include <gtest/gtest.h>

using namespace Game;

namespace {

constexpr double period = 1.0 / 60;

void run(PicturePace& pace, double seconds, double took) {
    // A frame lasts at least one period on the screen, so time advances by the larger of the two:
    // two seconds at double the period are about 60 frames, not 120.
    for (double time = 0; time < seconds; time += std::max(took, period)) pace.frame(took, period);
}

}

TEST(PicturePace, LateFramesTakeItDownWithinTwoSecondsAndCalmOnesBringItBack) {
    PicturePace pace;
    run(pace, 10, period);
    EXPECT_EQ(pace.step(), 0);
    run(pace, 2, 2 * period);
    EXPECT_GT(pace.step(), 0);
    run(pace, 10, period);
    EXPECT_GT(pace.step(), 0) << "not at once";
    run(pace, 60, period);
    EXPECT_EQ(pace.step(), 0);
}

TEST(PicturePace, AHitchChangesNothing) {
    PicturePace pace;
    for (int i = 0; i < 20; ++i) {
        pace.frame(1.5, period);  // a hole that comes
        run(pace, 2, period);
    }
    EXPECT_EQ(pace.step(), 0);
}

TEST(PicturePace, ASlowMachineReachesWhatItCanBearAndStaysThereLongerEachTime) {
    PicturePace pace;
    const int last = int(pictureSteps().size()) - 1, bears = last - 1;
    int changes = 0, before = 0;
    double atFour = 0, seconds = 0;
    while (seconds < 1200) {
        // Up to the step it can bear a frame takes 0.1 seconds, so the first four seconds hold
        // only about 40 frames in which to get there.
        const double took = pace.step() < bears ? 6 * period : period;
        pace.frame(took, period);
        seconds += took;
        if (seconds < 4) atFour = pace.step();
        // The exchange returns the step of the previous frame and stores the present one, so each
        // move up or down counts once.
        changes += pace.step() != std::exchange(before, pace.step());
    }
    EXPECT_GE(atFour, bears);
    EXPECT_LT(changes, 20) << "in twenty minutes";
}

TEST(PicturePace, GoesBackWhenTheProcessorIsWhatIsSlow) {
    PicturePace pace;
    double seconds = 0, atBest = 0;
    int lowest = 0;
    while (seconds < 1200) {
        // A step saves only 0.04 of a period: step 5 still takes 2.1 periods against 2.3 at step
        // 0. Lowering the picture hardly helps, so it should spend its time at the best one.
        const double took = (2.3 - 0.04 * pace.step()) * period;
        pace.frame(took, period);
        seconds += took;
        lowest = std::max(lowest, pace.step());
        if (pace.step() == 0) atBest += took;
    }
    EXPECT_EQ(lowest, int(pictureSteps().size()) - 1) << "it has tried";
    EXPECT_GT(atBest, 0.95 * seconds);
    run(pace, 2, 8 * period);
    EXPECT_GT(pace.step(), 0) << "now the card is slow, too";
}

TEST(PicturePace, StaysAtTheLastStepWhereThatHelpsThoughNotEnough) {
    PicturePace pace;
    const int last = int(pictureSteps().size()) - 1;
    // Here each step saves half a period, a real gain, so it must stay down although frames are
    // late at step 0 by seven periods.
    for (int i = 0; i < 1000; ++i) pace.frame((8 - 0.5 * pace.step()) * period, period);
    EXPECT_EQ(pace.step(), last);
}

TEST(PicturePace, NobodyGivesUpSharpnessForMoreThanSixtyPicturesASecond) {
    PicturePace pace;
    // Late for a display of 144 pictures a second, but still faster than 60, so the step must not
    // change.
    for (int i = 0; i < 1000; ++i) pace.frame(1.0 / 70, 1.0 / 144);
    EXPECT_EQ(pace.step(), 0);
}
