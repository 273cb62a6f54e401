/*
 * Measures how good the suggested aims are by playing them. For a tee and a pin the search is
 * asked for advice, which arrives through a callback while frames run; the advice is taken as the
 * aim, and a simulated swing with the matching power shows where the ball rests. One test does
 * this on all holes and asks for a good result in nine of ten cases, the other checks size and
 * sign of the drift that wind causes.
 */
#include <gtest/gtest.h>

#include "play/modes/AimAdvisor.h"

#include "engine/text/PlainText.h"
#include "physics/course/AllHoles.h"
#include "physics/finders/ShotFinder.h"
#include "physics/simulation/SimulationManager.h"
#include "play/PlayedHole.h"

namespace Game {

namespace {

struct SuggestedAimTest : testing::Test, PlayedHole {
    Vec3 pin() { return player->ball->holePosition; }

    std::optional<SuggestedAim::Advice> advice(int mostFrames = 600) {
        std::optional<SuggestedAim::Advice> given;
        search.find(*player, [&](const SuggestedAim::Advice& found) { given = found; });
        // The search goes on from frame to frame. The loop ends with the first answer, or gives up
        // after mostFrames and returns nothing.
        for (int i = 0; i < mostFrames && !given; ++i) world.frame();
        return given;
    }
    // Where a perfect swing at the present aim comes to rest.
    Vec3 swing() {
        ShotSetupDataModel& setup = *player->shotSetupData;
        // Worked out anew for each swing, since the aim may have changed since the last one.
        setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, player->ball->position());
        BallSimConfig config = player->ball->setupBallSimConfig(setup, SimType::SimRecord);
        return SimulationManager::instance()
            ->simulateImmediately("a perfect swing", config, player->shotSetupData, player->ball->position(), pin())
            ->position();
    }
    float feetFromPin(const Vec3& place) { return glm::distance(Vec2(place.x, place.z), Vec2(pin().x, pin().z)); }
    // Within so many of the longest shots that may be played from there.
    bool isInReach(const Vec3& place, int shots) {
        // The lie limits which clubs may be used, so the same distance can be within reach from
        // the fairway and out of reach from elsewhere.
        const TerrainType lie = GolfPhysicsUtils::GetTerrainBelowPosition(place + engine::up);
        return glm::distance(place, pin()) <=
               float(shots) * ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(*player, lie);
    }
    SuggestedAim search;
};

}

TEST_F(SuggestedAimTest, APerfectSwingInCalmAirRestsByThePin) {
    int tees = 0, good = 0;
    std::string others;
    for (const CourseHole& where : allHoles) {
        ASSERT_TRUE(load(where.course, where.number));
        for (int tee = 0; tee < int(hole().Tees.size()); ++tee)
            for (int flag = 0; flag < 2; ++flag) {
                // Pairs each tee with two neighbouring pins, going round at the end: with three
                // pins, tee 2 gets pins 2 and 0.
                teeUp(tee, (tee + flag) % int(hole().Pins.size()));
                // Has to be asked before the swing, because it decides what may be expected of it.
                const bool wasInReach = isInReach(player->ball->position(), 1);
                const auto found = advice();
                ASSERT_TRUE(found) << where.path();
                aimAt(found->aim);
                const Vec3 rest = swing();
                // A pin within reach calls for a rest within 12 feet. Otherwise the ball must lie
                // on valid ground with enough shots left: one more for a par 4, two for a par 5.
                const bool isGood = wasInReach ? feetFromPin(rest) <= 12
                                               : isInReach(rest, where.par() - 3) &&
                                                     ShotFinder::isValidTargetPosition(rest + engine::up);
                ++tees, good += isGood;
                if (!isGood)
                    others += formatted(
                        "%s tee %d pin %d, %.0f feet away: rests %.0f feet from the pin on %s\n", where.path().c_str(),
                        tee, (tee + flag) % 3, feetFromPin(player->ball->position()), feetFromPin(rest),
                        std::string(enumText(GolfPhysicsUtils::GetTerrainBelowPosition(rest + engine::up))).c_str());
            }
    }
    // Makes sure that the holes were really played, as nine tenths of nothing would be reached
    // too.
    EXPECT_GE(tees, 60);
    // Whole numbers, rounded down: of 62 tees 55 have to be good.
    EXPECT_GE(good, tees * 9 / 10) << "of " << tees << "\n" << others;
}

TEST_F(SuggestedAimTest, SaysHowFarTheWindCarries) {
    ASSERT_TRUE(load("heron", 3));
    teeUp();
    EXPECT_EQ(advice().value().windCarries, 0) << "calm air";
    const Vec3 ahead = pin() - player->ball->position();
    for (float angle : {90.0f, -90.0f}) {
        // Replaces any earlier wind, so that the two directions do not add up.
        Wind& wind = player->shotSetupData->wind.emplace();
        wind.setSpeed(5);
        wind.setAngle(angle, ahead);
        const float feet = advice().value().windCarries;
        // Multiplying by angle / 90 turns the sign for the wind from the other side: -30 feet at
        // -90 degrees count as 30. The drift must therefore follow the wind's side, by 10 to 80
        // feet.
        EXPECT_GT(feet * angle / 90, 10) << feet;
        EXPECT_LT(feet * angle / 90, 80) << feet;
    }
}

}
