#include "presentation/rendering/PictureTrial.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Game;

namespace {

struct PictureTrialTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>()}};
    World::Scope scope{world};
    Scenery& scenery = world.part<Scenery>();
    PictureTrial trial;

    PictureTrialTest() {
        scenery.screen = scenery.device().target(64, 64);
        cut();
    }
    // As each cut does, it brings another camera.
    void cut() {
        for (Camera* camera : std::vector(scenery.cameras)) camera->setEnabled(false);
        Node::create("Camera").add<Camera>();
    }
    std::array<int, 3> sky() {
        trial.lookThrough(scenery);
        world.frame();
        const Image image = scenery.screen->read();
        const auto* point = image.at(32, 12);
        return {point[0], point[1], point[2]};
    }
};

}

TEST_F(PictureTrialTest, ItStaysAfterACutAndEndsAtOnce) {
    const auto usual = sky();
    ASSERT_NE(usual[2], usual[0]) << "the sky is not grey";
    scenery.enable("B0");
    EXPECT_EQ(sky(), usual) << "it was not asked for";
    trial.obeysKeywords = true;
    for (int i = 0; i < 2; ++i, cut()) {
        const auto grey = sky();
        EXPECT_TRUE(grey[0] == grey[1] && grey[1] == grey[2] && grey[0] > 50);
    }
    trial.obeysKeywords = false;
    EXPECT_EQ(sky(), usual);

    trial.mapsTones = true;
    const auto light = sky();
    EXPECT_NE(light, usual);
    cut();
    EXPECT_EQ(sky(), light);
    trial.mapsTones = false;
    EXPECT_EQ(sky(), usual);
}
