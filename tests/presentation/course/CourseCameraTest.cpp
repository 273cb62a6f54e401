/*
 * Loads three holes and checks that a camera behind the tee has the tee, the flag and the golden
 * tree in one upright picture. The direction of the tee shot places the eye, lookOver turns it,
 * and the view projects the three points to pixels.
 */
#include "presentation/course/CourseCamera.h"

#include <gtest/gtest.h>

#include "engine/files/Content.h"
#include "engine/world/World.h"
#include "presentation/course/HolePicture.h"

using namespace Game;

TEST(CourseCamera, BringsBallFlagAndGoldenTreeIntoOnePicture) {
    World world;
    World::Scope scope(world);
    constexpr float field = 40, behind = 58, above = 28;
    constexpr int width = 360, height = 640;
    for (const char* path : {"courses/heron/hole-02", "courses/heron/hole-04", "courses/whisper/hole-02"}) {
        SCOPED_TRACE(path);
        auto scene = std::make_shared<const HoleScene>(HoleScene::load(world.part<Content>(), path, 512));
        HolePicture hole(scene);
        ASSERT_TRUE(hole.goldenTree);
        const Vec3 tee = scene->tees.back(), cup = scene->pins.front();
        const Vec2 way = teeDirection(hole, tee, cup, scene->route.front());
        // The eye stands 58 behind the tee against the direction of play, and 28 above it.
        const Vec3 ahead(way.x, 0, way.y), eye = tee - ahead * behind + up * above;
        const View view =
            View::perspective(eye, lookOver(tee, eye, tee + ahead * 420.0f - up * 20.0f, field), field, width, height);
        for (const Vec3& seen : {tee, cup + up * 7.0f, *hole.goldenTree + up * 15.0f}) {
            // Four pixels at each border stay free, so a point just on the edge counts as missed.
            const Vec3 at = view.toScreen(seen);
            EXPECT_TRUE(at.x > 4 && at.x < width - 4 && at.y > 4 && at.y < height - 4) << at.x << " " << at.y;
        }
    }
}
