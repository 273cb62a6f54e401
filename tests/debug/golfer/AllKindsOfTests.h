/*
 * Supplies the test list that the file, damage and course walk tests share, so a new kind added
 * here is covered by all of them. The seven entries differ in kind and take turns with three winds
 * and with having a policy or none.
 */
#pragma once
#include "debug/golfer/GameTestCreator.h"

namespace Game {

// On the third hole of Whisper.
inline constexpr Vec3 placeBeforeGreen{-169.6f, 23, 254.9f}, placeOnGreen{-224, 29.2f, 304};

// Each kind of test on a short hole, each kind of wind, with and without a policy. Needs a world.
inline GameTestCreator::Tests allKindsOfTests() {
    Wind breeze;
    breeze.setAngle(30, engine::forward);
    breeze.setSpeed(4.5f);
    // Only the wind differs between the holes, so the other values are the same in each entry.
    auto hole = [](std::shared_ptr<WindParameters> wind) {
        return CourseTestInfo("whisper", "", 3, PinType::pin3, DisplayTeeType::Front, 3, std::move(wind));
    };
    const auto calm = std::make_shared<NoWindParameters>();
    const auto steady = std::make_shared<FixedWindParameters>(breeze);
    const auto gusty = std::make_shared<RandomWindParameters>(1.0f, 6.0f, false);
    // One object shared by three of the tests: what a run changes in it, the other two see as
    // well.
    const auto once = std::make_shared<PlayOnce>(false);
    const auto anywhere = GameTestLocationType::FAIRWAY_ONLY;
    // The damage test expects its messages to name test 1, so the first entry must keep its "pin3"
    // and its par.
    return {std::make_shared<FixedStrokePlayTest>(hole(calm), once, 4),
            std::make_shared<RandomStrokePlayTest>(hole(steady), nullptr, 0, 2, false),
            std::make_shared<FixedTieBreakerTest>(hole(gusty), once, 5.0f, 15.0f),
            std::make_shared<RandomTieBreakerTest>(hole(calm), nullptr, RandomTieBreakerTest::Range{2, 4},
                                                   RandomTieBreakerTest::Range{15, 20}, true),
            std::make_shared<RandomSingleShotTestTest>(hole(steady), nullptr, anywhere, false),
            std::make_shared<FixedSingleShotLocationTest>(hole(gusty), once, placeBeforeGreen, Vec3(0)),
            std::make_shared<RandomAroundSingleShotLocationTest>(hole(calm), nullptr, placeBeforeGreen, placeOnGreen,
                                                                 10.0f, false)};
}

}
