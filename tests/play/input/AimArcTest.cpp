/*
 * Checks the search for a launch whose curved flight ends at the aim. The fixture tees up, listens
 * for the player's AimArcUpdatedEvent and keeps the count and the last setup found. The test shows
 * one controller, puts a trunk in the way for the second, and ends with a putt, for which nothing
 * is told.
 */
#include <gtest/gtest.h>

#include "physics/ground/GolfGameLayers.h"
#include "play/PlayedHole.h"
#include "play/repertoire/AimArcController.h"

namespace Game {

namespace {

struct AimArcTest : testing::Test, PlayedHole {
    int told = 0;
    std::shared_ptr<const ShotSetupDataModel> found;
    AimArcTest() {
        EXPECT_TRUE(load("whisper", 1));
        teeUp();
        EventHub::instance()->subscribe<AimArcUpdatedEvent>(player.get(), [this](const AimArcUpdatedEvent& event) {
            ++told;
            found = event.shotSetupData;
        });
    }
    AimArcController& arc() {
        auto& made = Node::create("arc").add<AimArcController>();
        made.setup(*player);
        return made;
    }
    int arcsAfter(int frames) {
        for (int i = 0; i < frames; ++i) world.frame();
        // Reading also resets the count, so each call reports only what was told since the call
        // before.
        return std::exchange(told, 0);
    }
};

}

TEST_F(AimArcTest, FindsTheLaunchThatBringsAFadeToTheAim) {
    AimArcController &first = arc(), &second = arc();
    const Vec3 ball = player->ball->position(), aim = player->shotSetupData->aimPosition;
    first.show(aim, false);
    first.updateArc(0, 0.2f, aim);
    ASSERT_EQ(arcsAfter(600), 1);
    EXPECT_NE(found->playerParameters.pushPull, 0);
    EXPECT_EQ(first.linePositions().size(), 101u);
    EXPECT_LT(glm::distance(first.linePositions().back(), aim), 10);
    EXPECT_FALSE(first.arcHasCollision());

    // Halfway to the aim, from 50 below the line to 300 above it, so that the flight meets the
    // trunk instead of passing over.
    const Vec3 foot = ball + (aim - ball) * 0.5f;
    Collider& trunk = world.part<PhysicsScene>().add("trunk");
    trunk.setShape(foot - Vec3(0, 50, 0), foot + Vec3(0, 300, 0), 40);
    trunk.setLayer(GolfGameLayers::trunks());

    // The other one goes on telling when the first is gone.
    first.node().destroy();
    second.show(aim, true);
    EXPECT_EQ(arcsAfter(600), 1);
    EXPECT_TRUE(second.arcHasCollision());

    player->shotSetupData->shotParameters.swingType = SwingType::Putt;
    second.updateTargetPos(aim, true);
    EXPECT_EQ(arcsAfter(600), 0);
}

}
