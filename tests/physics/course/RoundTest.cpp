#include <gtest/gtest.h>

#include "AllHoles.h"
#include "HeadlessRound.h"

namespace Game {

namespace {

void expectCompleted(const CourseHole& where, int seeds) {
    for (int seed = 1; seed <= seeds; ++seed) {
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

TEST(Round, AGolferWhoOnlySearchesCompletesAHole) { expectCompleted({"whisper", 1}, 1); }

// Minutes: run it after changes to courses or searches, with --gtest_also_run_disabled_tests.
class WholeRound : public testing::TestWithParam<int> {};
TEST_P(WholeRound, DISABLED_EveryHoleWithinParAndThree) { expectCompleted(allHoles[std::size_t(GetParam())], 20); }
INSTANTIATE_TEST_SUITE_P(All, WholeRound, testing::Range(0, int(allHoles.size())));

}
