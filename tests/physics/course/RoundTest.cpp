#include <gtest/gtest.h>

#include "HeadlessRound.h"
#include "engine/files/Content.h"

namespace Game {

namespace {

struct CourseHole {
    const char* course;
    int number;
};
const std::vector<CourseHole> allHoles{{"whisper", 1}, {"whisper", 2}, {"whisper", 3}, {"whisper", 4}, {"heron", 1},
                                       {"heron", 2},   {"heron", 3},   {"heron", 4},   {"heron", 5},   {"heron", 6},
                                       {"heron", 7},   {"heron", 8},   {"heron", 9}};

void expectCompleted(const CourseHole& where, int seeds) {
    for (int seed = 1; seed <= seeds; ++seed) {
        Links links{std::uint64_t(seed)};
        ASSERT_TRUE(links.load(where.course, where.number));
        const int par =
            readJson<HolePlaces>(*links.world.part<Content>().read("courses/" + std::string(where.course) + "/hole-0" +
                                                                   std::to_string(where.number) + ".json"))
                .par;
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
