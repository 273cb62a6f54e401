/*
 * Checks that a course is alive while it is shown and still once it has gone. One test renders a
 * resting camera at three moments and compares the pictures. The other loads the same hole over
 * and over, breaks off its effects at different points and looks for nodes, promises, shared
 * shader values and sounds that stay behind.
 */
#include <gtest/gtest.h>

#include "../../LeftBehind.h"
#include "../../Switches.h"
#include "../../physics/course/Links.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/picture/Image.h"
#include "engine/sound/AudioSource.h"
#include "models/HoleResult.h"
#include "presentation/course/HoleShowcase.h"
#include "presentation/effects/EffectsController.h"
#include "presentation/environment/FlockTreeScatter.h"

namespace Game {

TEST(LivingCourse, TwoPicturesOfARestingCameraDifferAndNothingJumps) {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope(world);
    HoleShowcase hole("courses/heron/hole-04", 512);
    hole.look(HoleShowcase::Look::tee);
    constexpr int width = 270, height = 480;
    const Image first = hole.render(width, height);
    hole.run(FrameTime::fixedStep);
    // Both later pictures are compared with the first, so slow movement adds up: little after one
    // step, more after another second.
    const ImageDifference soon = difference(first, hole.render(width, height));
    hole.run(1);
    const ImageDifference later = difference(first, hole.render(width, height));
    EXPECT_LT(soon.strongShare, 0.004);
    EXPECT_GT(later.mean, soon.mean);
    EXPECT_GT(later.mean, 0.05);
}

// Left in the middle of every effect, a hole leaves nothing behind and nobody waiting. HOLE_VISITS=100 goes on longer.
TEST(LivingCourse, HolesComeAndGoWithoutATrace) {
    const char* wish = switches::holeVisits.text();
    // Seven visits go once through the six results and then repeat the first.
    const int visits = wish ? std::atoi(wish) : 7;
    Links links;
    Blueprint::load(links.world, "Common/Sounds")->instantiate();
    const HoleResult results[] = {HoleResult::Bogey, HoleResult::Par,         HoleResult::Birdie,
                                  HoleResult::Eagle, HoleResult::DoubleEagle, HoleResult::HoleInOne};
    int first = 0;
    for (int visit = 0; visit < visits; ++visit) {
        SCOPED_TRACE(visit);
        ASSERT_TRUE(links.load("heron", 4));
        links.hole().PlaceFlagAtPin(0, links.courses().flag.get());
        const int nodes = countNodes(links.world.roots());
        // The first visit sets the measure; a node left by any visit makes the count of the next
        // one too high.
        if (!first) first = nodes;
        EXPECT_EQ(nodes, first);
        const Promise<> ended = EffectsController::current()->playShotResultEffect(
            results[std::size_t(visit) % std::size(results)], nullptr, engine::forward, nullptr);
        for (auto* flock : links.world.findAll<FlockTreeScatter>()) flock->scatter();
        // Leaves at a different moment each time: after 20, 57, 94 and then 31 frames.
        for (int i = 0; i < 20 + visit * 37 % 100; ++i) links.world.frame();
        // The trees must be shaking now, or finding them at rest after the cleanup would prove
        // nothing.
        EXPECT_GT(links.world.part<Scenery>().shared.get<Vec4>("_BirdShake").w, 0);
        links.courses().cleanup();
        for (int i = 0; i < 5; ++i) links.world.frame();
        // The effect was cut short, yet its promise must be settled, or whoever awaits it would
        // hang.
        EXPECT_FALSE(ended.isPending());
        EXPECT_EQ(links.world.part<Scenery>().shared.get<float>("_GlobalDim"), 0);
        EXPECT_EQ(links.world.part<Scenery>().shared.get<Vec4>("_BirdShake").w, 0) << "a tree goes on shaking";
    }
    // Ten seconds at 60 frames each let sounds that were still fading come to their end.
    for (int i = 0; i < 60 * 10; ++i) links.world.frame();
    for (const AudioSource* source : links.world.findAll<AudioSource>()) EXPECT_FALSE(source->isPlaying());
}

}
