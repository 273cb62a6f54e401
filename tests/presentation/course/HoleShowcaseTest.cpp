/*
 * Puts the showcase's own camera at the tee of three holes and checks that ball, flag and golden
 * tree fall inside an upright picture with four pixels to spare.
 */
#include "presentation/course/HoleShowcase.h"

#include <gtest/gtest.h>

#include "engine/picture/Camera.h"
#include "engine/world/World.h"

using namespace Game;

TEST(HoleShowcase, TheLookFromTheTeeHoldsBallFlagAndGoldenTree) {
    World world;
    World::Scope scope(world);
    constexpr int width = 360, height = 640;
    for (const char* path : {"courses/heron/hole-02", "courses/heron/hole-04", "courses/whisper/hole-02"}) {
        SCOPED_TRACE(path);
        HoleShowcase hole(path, 512);
        hole.look(HoleShowcase::Look::tee);
        // The target comes before toScreen is asked, as the points are compared with its width and
        // height in pixels.
        hole.camera().setTarget(world.part<Scenery>().device().target(width, height));
        const HolePicture& picture = hole.picture();
        ASSERT_TRUE(picture.goldenTree);
        for (const Vec3& seen :
             {picture.marks.balls[0].place, *picture.marks.cup + up * 7.0f, *picture.goldenTree + up * 15.0f}) {
            const Vec3 at = hole.camera().toScreen(seen);
            EXPECT_TRUE(at.x > 4 && at.x < width - 4 && at.y > 4 && at.y < height - 4) << at.x << " " << at.y;
        }
    }
}
