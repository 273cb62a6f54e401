/*
 * Checks the helpers that name terrain, measure heights above the ground and do the geometry of
 * flights and circles. The terrain and height tests set up a range first, while the geometry is
 * plain arithmetic on the arguments.
 */
#include "physics/ground/GolfPhysicsUtils.h"

#include <gtest/gtest.h>

#include "physics/Range.h"
#include "physics/ground/TerrainUtils.h"

using namespace Game;
using Utils = GolfPhysicsUtils;

TEST(Terrain, MaterialsNameIt) {
    Range range;
    using enum TerrainType;
    EXPECT_EQ(Utils::GetTerrainType("Green", Tee), Green);
    EXPECT_EQ(Utils::GetTerrainType("Green fast", Tee), Green);
    EXPECT_EQ(Utils::GetTerrainType("", Sand), Sand);
    // The order of these two lines matters. The unknown name takes the fallback Mulch, and the
    // next question, which shares only its first word, gets Mulch again although it offers Tee.
    EXPECT_EQ(Utils::GetTerrainType("Heather old", Mulch), Mulch);  // whoever asks first decides for all
    EXPECT_EQ(Utils::GetTerrainType("Heather", Tee), Mulch);

    auto tuning = GolfGameSettings::currentTuning();
    auto& bunker = tuning->getTerrainFromMaterial("Bunker");
    EXPECT_EQ(bunker.terrainname, "Bunker");
    // Compared by address: the suffix and the case of the letters must lead to the same entry, not
    // to an equal copy.
    EXPECT_EQ(&tuning->getTerrainFromMaterial("Bunker (Instance)"), &bunker);
    EXPECT_EQ(&tuning->getTerrainFromMaterial("bunker"), &bunker);
    EXPECT_EQ(&tuning->getTerrainFromMaterial("Green fast"),
              &PhysicsTuning::defaultTerrain());  // although it is a green
    PhysicsTuningData twice;
    twice.terrainTunings.resize(2);
    EXPECT_THROW(PhysicsTuning{twice}, std::invalid_argument);

    EXPECT_TRUE(TerrainUtils::isApproach(Fairway, GreenLynx) && !TerrainUtils::isApproach(Green, Green));
    EXPECT_TRUE(TerrainUtils::isGrass(GreenLynx) && !TerrainUtils::isGrass(FairwayLynx));
}

TEST(GolfPhysicsUtils, HeightsAreFoundFromBothSidesOfTheGround) {
    Range range;
    range.addGround("RoughDeep");
    EXPECT_NEAR(Utils::GetBallHeightAboveGround({3, 2, 3}), 2, 1e-5f);
    EXPECT_NEAR(Utils::GetBallHeightAboveGround({3, -2, 3}), -2, 1e-5f);
    // No ground gives 0, the same as a ball lying on it.
    EXPECT_EQ(Utils::GetBallHeightAboveGround({9000, 2, 0}), 0);
    EXPECT_EQ(Utils::GetTerrainBelowPosition({3, -20, 3}), TerrainType::RoughDeep);
    EXPECT_EQ(Utils::GetTerrainBelowPosition({9000, 0, 0}), TerrainType::Tee);
    float height = 0;
    // From below nothing is found, and height becomes the y that was asked for instead of keeping
    // its 0.
    EXPECT_FALSE(Utils::GetTerrainHeight({3, -2, 3}, height));
    EXPECT_EQ(height, -2);
}

TEST(GolfPhysicsUtils, Geometry) {
    Vec3 target(30, 12, 40), velocity = Utils::RangeImpulse(0.9f, 32.174f, target);
    float time = 30 / velocity.x;
    // 16.087 is half of the gravity passed in above, so this is the place of the ball after that
    // time.
    EXPECT_NEAR(glm::distance(velocity * time - up * (16.087f * time * time), target), 0, 1e-3f);
    EXPECT_NEAR(glm::distance(Utils::RotateInXZBySignedAngle(forward, 1.5707964f), -right), 0, 1e-6f);  // to the left
    EXPECT_NEAR(Utils::SignedAngle(forward, right), 90, 1e-4f);
    EXPECT_TRUE(Utils::AlmostEqual2sComplement(0.0f, -0.0f, 0));
    // Neighbouring floats are equal even with a tolerance of 0, while 1.001 is thousands of steps
    // away from 1.
    EXPECT_TRUE(Utils::AlmostEqual2sComplement(1, std::nextafter(1.0f, 2.0f), 0));
    EXPECT_FALSE(Utils::AlmostEqual2sComplement(1, 1.001f, 4));
    // The circle lies in x and z, so the heights 5 and 9 play no part.
    auto cross = [](float x1, float x2) {
        return Utils::FindSegmentCircleIntersetions2D({x1, 5, 0}, {x2, 9, 0}, Vec3(0), 2);
    };
    // A segment without length in the plane gives no list at all. One wholly inside the circle
    // gives an empty list.
    EXPECT_FALSE(cross(1, 1));
    EXPECT_EQ(cross(-5, 5)->size(), 2u);
    EXPECT_NEAR(cross(-5, 0)->at(0).x, -2, 1e-5f);
    EXPECT_EQ(cross(-1, 1)->size(), 0u);
    // The middle of the cube is the mean of its corners: 28 / 8.
    EXPECT_EQ(Utils::TriLerp(0, 1, 2, 3, 4, 5, 6, 7, 0.5f, 0.5f, 0.5f), 3.5f);
}
