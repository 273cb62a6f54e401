#include "engine/math/Functions.h"

#include <gtest/gtest.h>

#include "engine/math/Vector.h"

using namespace engine;

// Within one unit in the last place of the exact value, which the double functions of any library give closely enough.
#define EXPECT_EXACT(ours, exact, at) \
    EXPECT_NEAR(ours, exact, std::abs(std::nextafter(float(exact), INFINITY) - float(exact)) * 1.01 + 1e-45) << at

TEST(MathFunctions, AreExactToTheLastPlace) {
    for (int i = -2000; i <= 2000; ++i) {
        float x = i * 0.0371f, unit = i / 2000.0f, positive = exponential(x / 2);
        EXPECT_EXACT(sine(x), std::sin(double(x)), x);
        EXPECT_EXACT(cosine(x), std::cos(double(x)), x);
        EXPECT_EXACT(arcTangent2(x, 0.7f), std::atan2(double(x), double(0.7f)), x);
        EXPECT_EXACT(arcTangent2(x, -0.7f), std::atan2(double(x), double(-0.7f)), x);
        EXPECT_EXACT(arcCosine(unit), std::acos(double(unit)), unit);
        EXPECT_EXACT(exponential(x), std::exp(double(x)), x);
        EXPECT_EXACT(logarithm(positive), std::log(double(positive)), positive);
        EXPECT_EXACT(power(positive, 0.37f), std::pow(double(positive), double(0.37f)), positive);
    }
    EXPECT_EQ(power(-2, 3), -8);
    EXPECT_TRUE(std::isnan(arcCosine(1.5f)) && std::isnan(power(-2, 0.5f)));
}

TEST(Vectors, EdgesThatThePhysicsCountsOn) {
    EXPECT_EQ(normalized(Vec3(0, 9e-6f, 0)), Vec3(0));
    EXPECT_EQ(normalized(Vec3(0, 2e-5f, 0)), Vec3(0, 1, 0));
    EXPECT_EQ(rotation(90, Vec3(0)), Quat(1, 0, 0, 0));
    Vec3 turned = rotation(90, up) * forward;  // to the right in a left-handed world
    EXPECT_NEAR(glm::distance(turned, right), 0, 1e-6f);
    Vec3 direction = normalized(Vec3(0.3f, -0.4f, 0.7f));
    EXPECT_NEAR(glm::distance(lookRotation(direction) * forward, direction), 0, 1e-6f);
    Vec3 angles(20, 130, 300);
    EXPECT_NEAR(glm::distance(eulerAngles(eulerRotation(angles)), angles), 0, 1e-3f);
}
