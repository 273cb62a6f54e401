/*
 * Plays whole holes by seed and requires the ball to be holed within par plus three, on one hole
 * by default or on the whole list if the switch gives a count.
 */
#include <gtest/gtest.h>

#include "../../Switches.h"
#include "AllHoles.h"
#include "HeadlessRound.h"

namespace Game {

namespace {

void expectCompleted(const CourseHole& where, int seeds) {
    for (int seed = 1; seed <= seeds; ++seed) {
        // The same seed goes into the links and the play, so the message of a failure names the
        // round to repeat.
        Links links{std::uint64_t(seed)};
        ASSERT_TRUE(links.load(where.course, where.number));
        const int par = where.par();
        const HoleScore score = playHole(links, std::uint64_t(seed));
        EXPECT_TRUE(score.isHoled && score.strokes <= par + 3)
            << where.course << " " << where.number << ", seed " << seed << ": " << score.strokes << " strokes\n"
            << score.story;
    }
}

}

// SEARCHED_ROUNDS=20 plays each hole so often. That takes minutes: do it after changes to courses or searches.
TEST(SearchedRounds, EndWithinParAndThree) {
    int times = 0;
    switches::searchedRounds.read(times);
    if (times == 0) return expectCompleted({"whisper", 1}, 1);
    for (const CourseHole& hole : allHoles) expectCompleted(hole, times);
}

}
