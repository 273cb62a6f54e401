#include <gtest/gtest.h>

#include "../../play/PlayedHole.h"
#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "features/tutorial/play/TutorialGameModeController.h"
#include "physics/course/GolfTee.h"

using namespace Game;

namespace {

constexpr Vec3 puttPlace = TutorialGameModeController::ballPosWhenPutting;  // however the tee shot has gone

float apart(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

// The hole on which everybody begins, with the bag, tee, pin and wind of the first shot.
struct FirstHoleTest : testing::Test, PlayedHole {
    FirstHoleTest() {
        if (!load("whisper", 3)) throw std::runtime_error("the first hole does not load");
        hole().PlaceFlagAtPin(0, &Node::create("flag"));
        ball().holePosition = hole().CurrentPin()->position();
        player->tee = Golfer::createDefaultTee();
        player->placeBallOnTee(hole().Tees.front()->position(), true);
        Wind wind;
        wind.setAngle(200, hole().GetNorth());
        wind.setSpeed(0.1f);
        player->setEffectiveWind(wind);
        setup().ballParameters.updateBallConfig("basic", player->inventoryBall->config->corMult);
        setups->setupInitialShot(*player, ball().position(), false, false);
    }
    Ball& ball() { return *player->ball; }
    ShotSetupDataModel& setup() { return *player->shotSetupData; }
    const Vec3& cup() { return ball().holePosition; }

    std::shared_ptr<BallSimulation> play(float power, float pushPull = 0) {
        setup().playerParameters.power = power;
        setup().playerParameters.pushPull = pushPull;
        BallSimConfig config = ball().setupBallSimConfig(setup(), SimType::SimRecord);
        return SimulationManager::instance()->simulateImmediately("first", config, player->shotSetupData,
                                                                  ball().position(), cup());
    }
    // Putts as a finger does that pulls for so many feet, some degrees beside the cup.
    bool isHoled(float feet, float turn) {
        const Vec3 from = ball().position(), ahead = normalized(projectOnPlane(cup() - from, up));
        setup().aimPosition = from + glm::angleAxis(turn * engine::degrees, up) * ahead * feet;
        setup().shot = std::make_shared<ShotDefault>(from, setup().aimPosition);
        return play(ShotSetupManager::getInitialPutterPower(from, setup().aimPosition))->isSunk();
    }
};

}

// A player who hits a good shot keeps it. It ends where they putt from next, also if they let go a little off, and it
// is not in the cup before they have ever putted.
TEST_F(FirstHoleTest, TheFirstShotEndsWhereTheFirstPuttBegins) {
    constexpr float powerOff = 0.01f, degreesOff = 0.5f, farthest = 8;
    const float power = ShotSetupManager::computePowerNow(setup(), ball().position());
    EXPECT_LT(apart(play(power)->position(), puttPlace), 2);
    Random luck{1};
    for (int i = 0; i < 500; ++i) {
        const float share = luck.between(1 - powerOff, 1 + powerOff), aside = luck.between(-degreesOff, degreesOff);
        SCOPED_TRACE(std::to_string(share) + " of the power, " + std::to_string(aside) + " degrees aside");
        const auto shot = play(power * share, aside);
        ASSERT_FALSE(shot->isSunk());
        ASSERT_LT(apart(shot->position(), puttPlace), farthest);
    }
}

TEST_F(FirstHoleTest, TheFirstPuttForgivesAThirdOfItsPower) {
    ball().placeBallAtPosition(puttPlace);
    setups->setupInitialShot(*player, ball().position(), true, false);
    ASSERT_TRUE(setup().IsPutting());
    const float far = apart(puttPlace, cup()), rise = cup().y + ball().getRadius() - ball().position().y;
    EXPECT_TRUE(far > 4 && far < 5) << far;
    EXPECT_TRUE(rise > 0.01f * far && rise < 0.04f * far) << rise;
    constexpr float pull = 13;  // feet on a level green
    for (float share = 0.67f; share <= 1.33f; share += 0.03f)
        for (float turn : {-1.5f, -1.0f, -0.5f, 0.0f, 0.5f, 1.0f, 1.5f})
            EXPECT_TRUE(isHoled(pull * share, turn)) << share << " of the power, " << turn << " degrees aside";
}
