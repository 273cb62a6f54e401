#include <gtest/gtest.h>

#include "../../physics/course/Links.h"
#include "engine/picture/Image.h"
#include "engine/sound/AudioSource.h"
#include "presentation/course/HoleShowcase.h"
#include "presentation/effects/EffectsController.h"

namespace Game {

TEST(LivingCourse, TwoPicturesOfARestingCameraDifferAndNothingJumps) {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope(world);
    HoleShowcase hole("courses/heron/hole-04", 512);
    hole.look(HoleShowcase::Look::tee);
    constexpr int width = 270, height = 480;
    const Image first = hole.render(width, height);
    hole.run(FrameTime::fixedStep);
    const ImageDifference soon = difference(first, hole.render(width, height));
    hole.run(1);
    const ImageDifference later = difference(first, hole.render(width, height));
    EXPECT_LT(soon.strongShare, 0.004);
    EXPECT_GT(later.mean, soon.mean);
    EXPECT_GT(later.mean, 0.05);
}

static int countBelow(const Node& node) {
    int count = 1;
    for (const Node* child : node.children()) count += countBelow(*child);
    return count;
}

// Left in the middle of every effect, a hole leaves nothing behind and nobody waiting.
TEST(LivingCourse, HolesComeAndGoWithoutATrace) {
    Links links;
    auto nodes = [&] {
        int count = 0;
        for (const Node* root : links.world.roots()) count += countBelow(*root);
        return count;
    };
    std::vector<int> counts;
    const HoleResult results[] = {HoleResult::Bogey, HoleResult::Par,         HoleResult::Birdie,
                                  HoleResult::Eagle, HoleResult::DoubleEagle, HoleResult::HoleInOne};
    for (HoleResult result : results) {
        ASSERT_TRUE(links.load("heron", 4));
        links.hole().PlaceFlagAtPin(0, links.courses().flag.get());
        counts.push_back(nodes());
        const Promise<> ended =
            EffectsController::current()->playShotResultEffect(result, nullptr, engine::forward, nullptr);
        for (int i = 0; i < 20; ++i) links.world.frame();
        links.courses().cleanup();
        for (int i = 0; i < 5; ++i) links.world.frame();
        EXPECT_FALSE(ended.isPending());
        EXPECT_EQ(links.world.part<Scenery>().shared.get<float>("_GlobalDim"), 0);
    }
    EXPECT_EQ(counts.front(), counts.back());
}

}
