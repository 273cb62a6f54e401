/*
 * Checks small components and picture helpers one at a time, each with numbers that can be worked
 * out by hand. The fixture gives a world with a manual clock and a child node below a parent;
 * components are added to these, frames are run, and the resulting position, picture or shader
 * value is read. The last three tests call plain functions and run no frames.
 */
#include <gtest/gtest.h>

#include "engine/math/Functions.h"
#include "engine/picture/Renderer.h"
#include "presentation/rendering/GolfRenderQualityManager.h"
#include "presentation/repertoire/AnimatedMaterials.h"
#include "presentation/repertoire/HeldPlaces.h"
#include "presentation/repertoire/PictureColors.h"
#include "presentation/repertoire/TransparentSorter.h"

namespace Game {

namespace {

struct SmallAnimatorsTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope{world};
    Node& parent = Node::create("Parent");
    Node& node = Node::create("Child", &parent);

    static void expectNear(const Vec3& a, const Vec3& b) {
        EXPECT_LT(glm::distance(a, b), 1e-3f) << a.x << " " << a.y << " " << a.z;
    }
};

}

TEST_F(SmallAnimatorsTest, NodesAreHeldWhereTheirPartsSay) {
    parent.setPosition({3, 5, 7});
    parent.setRotation(rotation(70, engine::up));
    node.add<BallShadowForce>();
    world.frame();
    // Position follows the parent in x and z only: height 5 is replaced by -0.01, and the parent's
    // turn of 70 degrees does not reach the direction.
    expectNear(node.position(), {3, -0.01f, 7});
    expectNear(node.forward(), {-1, 0, 0});

    Node& camera = Node::create("Camera");
    Node& light = Node::create("Light");
    light.add<WaterLight>().currentCam = camera;
    world.frame();
    expectNear(light.forward(), {0, 0, -1});
    camera.setRotation(lookRotation({0, -1, 1}));
    world.frame();
    // The light faces the camera's direction with z reversed and y kept: (0, -1, 1) becomes (0,
    // -1, -1).
    expectNear(light.forward(), normalized(Vec3(0, -1, -1)));

    Node& around = Node::create("Around");
    around.setPosition({0, 0, 10});
    around.add<RotateAndLook>().target = Node::create("Target");
    for (int i = 0; i < 600; ++i) world.frame();
    EXPECT_NEAR(glm::length(around.position()), 10, 0.01f);
    // Starts on the z axis at angle 0, so 50 degrees after 600 frames, or ten seconds, are 5
    // degrees a second. The distance to the target at the origin must not drift meanwhile.
    EXPECT_NEAR(arcTangent2(around.position().x, around.position().z) * toDegrees, 50, 1);
}

TEST_F(SmallAnimatorsTest, AFlipBookKeepsTheTimeOfAStall) {
    node.add<MeshRenderer>();
    auto& book = node.add<TextureAnimator>();
    book.animationType = TextureAnimator::AnimationType::ANIMATE_TEXTURES;
    world.frame(5);
    EXPECT_EQ(book.frame(), 0) << "without pictures it stands still";
    book.textures = {{"effects/puff"}, {"effects/leaf"}, {"effects/drop"}};
    auto pass = [&](float seconds) {
        // Adding 0.5 rounds to the nearest count: 1.2 seconds are 24 frames even if the product
        // comes out slightly below 24.
        for (int i = 0; i < int(seconds * 20 + 0.5f); ++i) world.frame(0.05f);
        return book.frame();
    };
    EXPECT_EQ(pass(1.2f), 1);
    EXPECT_EQ(pass(5), 2) << "the last one stays";
    book.loop = true;
    // Switched on while the last picture stands, looping must lead from picture 2 back to 0.
    EXPECT_EQ(pass(1), 0);
}

TEST_F(SmallAnimatorsTest, AFireWithoutTimeOnlyFlickers) {
    auto& renderer = node.add<MeshRenderer>();
    auto& fire = parent.add<AnimatedLightDecalGroup>();
    fire.data.animationRate = 0;
    auto shown = [&] { return renderer.values.get<float>("_Intensity"); };
    for (int i = 0; i < 60; ++i) {
        world.frame();
        EXPECT_LE(shown(), 0.051f);
    }
    // The same fire with its rate restored must become bright within two seconds, which shows that
    // the rate alone had held it down.
    fire.data.animationRate = 1;
    for (int i = 0; i < 120; ++i) world.frame();
    EXPECT_GT(shown(), 0.7f);
}

TEST_F(SmallAnimatorsTest, TrianglesAreDrawnFromFarToNear) {
    Mesh mesh;
    mesh.points = {{0, 0, 1}, {1, 0, 1}, {0, 1, 1}, {0, 0, 5}, {1, 0, 5}, {0, 1, 5}};
    // Two triangles at distance 1 and one at 5 between them. The far one must come first, and the
    // two near ones, equally far, must keep their order.
    mesh.corners = {0, 1, 2, 3, 4, 5, 2, 1, 0};
    TransparentSorter::SortTriangles(mesh, Node::create("Mesh"), Vec3(0));
    EXPECT_EQ(mesh.corners, (std::vector<std::uint32_t>{3, 4, 5, 0, 1, 2, 2, 1, 0}));
}

TEST_F(SmallAnimatorsTest, PicturesHaveAnAverageColour) {
    Image image(2, 1);
    // One red and one blue pixel, four bytes each in the order red, green, blue, alpha.
    image.pixels = {255, 0, 0, 255, 0, 0, 255, 255};
    const Color plain = getAverageColorOfTexture(image), light = getAverageColorOfTexture_HQ(image),
                hue = getAverageHSVColorOfTexture_HQ(image);
    EXPECT_NEAR(plain.r, 0.5f, 0.01f);
    // Averaged as linear light, 0.5 is about 0.735 when encoded for the screen again, while the
    // plain average of the stored values stays at 0.5.
    EXPECT_NEAR(light.r, 0.735f, 0.01f) << "half of the light";
    // Red is at 0 and blue at two thirds of the hue circle, so the mean is one third, which is
    // green.
    EXPECT_NEAR(hue.g, 1, 0.01f) << "a third of the way round";
    EXPECT_NEAR(hue.r + hue.b, 0, 0.01f);
    const std::string file = encodeTga(image);
    EXPECT_EQ(file.size(), 18u + 8u);
    // A TGA file has an 18-byte header and stores blue, green, red, alpha, so the red pixel reads
    // 00 00 FF FF. The length is given because the string would otherwise end at its first zero.
    EXPECT_EQ(file.substr(18, 4), std::string("\0\0\xFF\xFF", 4));
}

TEST_F(SmallAnimatorsTest, TheWorldIsDrawnWithAsManyPointsAsTheScreenIsWorth) {
    // Three quarters of 1440 are 1080, just as 1080 gives 810 below; with the smaller second value
    // of 5.5 a width of 1080 goes down to 720.
    EXPECT_EQ(GolfRenderQualityManager::limitedWidth(1440, 6.8f, "phone"), 1080);
    EXPECT_EQ(GolfRenderQualityManager::limitedWidth(1080, 5.5f, "phone"), 720);
    EXPECT_EQ(GolfRenderQualityManager::limitedWidth(1080, 6.8f, "phone"), 810)
        << "three quarters of one within the cap";
    EXPECT_EQ(GolfRenderQualityManager::limitedWidth(1080, 6.2f, "iPhone7,1"), 720);
}

}
