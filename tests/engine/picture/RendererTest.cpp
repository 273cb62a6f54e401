#include "engine/picture/Renderer.h"

#include <gtest/gtest.h>

#include "engine/picture/Camera.h"
#include "engine/picture/LineRenderer.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/world/World.h"

namespace engine {

// A world with one camera at the origin that looks along z onto a black ground.
struct RendererTest : testing::Test {
    World world;
    World::Scope scope{world};
    Scenery& scenery = world.part<Scenery>();
    RenderTargetPointer canvas = scenery.device().target(100, 100);
    Camera& camera = Node::create("Camera").add<Camera>();

    RendererTest() {
        scenery.atmosphere.hasHaze = false;
        camera.background = Scenery::Background::Color;
        camera.setTarget(canvas);
    }
    template <class T = MeshRenderer> T& show(const char* mesh, const Vec3& place, const Color& color) {
        auto& renderer = Node::create(mesh).add<T>();
        renderer.node().setPosition(place);
        renderer.setMeshName({mesh});
        renderer.ownMaterial().setColor("color", color);
        renderer.ownMaterial().enable("FLAT");
        return renderer;
    }
    Image draw() {
        camera.render();
        return canvas->read();
    }
    static bool isRed(const Image& image, int x, int y) { return image.at(x, y)[0] > 200 && image.at(x, y)[1] < 50; }
};

TEST_F(RendererTest, ThingsStandWhereTheCameraSaysTheyDo) {
    auto& box = show("shapes/box", {2, 1, 10}, {1, 0, 0, 1});
    const Vec3 middle = camera.toScreen({2, 1.5f, 10});
    Image image = draw();
    EXPECT_TRUE(isRed(image, int(middle.x), 100 - int(middle.y)));
    EXPECT_FALSE(isRed(image, 50, 50));
    EXPECT_LT(glm::length(camera.toWorld(middle) - Vec3(2, 1.5f, 10)), 1e-3f);
    EXPECT_GT(glm::dot(camera.ray(Vec2(middle)).direction, normalized(Vec3(2, 1.5f, 10))), 0.99999f);

    box.node().layer = layerNamed("Hidden from the camera");
    camera.layers = layerMask({"Default"});
    EXPECT_FALSE(isRed(draw(), int(middle.x), 100 - int(middle.y)));
}

TEST_F(RendererTest, NearThingsHideFarOnesWhateverTheOrder) {
    show("shapes/box", {0, -0.5f, 5}, {1, 0, 0, 1});
    show("shapes/box", {0, -0.5f, 8}, {0, 0, 1, 1});
    EXPECT_TRUE(isRed(draw(), 50, 50));
}

TEST_F(RendererTest, ASmallBallStaysVisibleAndOnTheGround) {
    auto& ball = show("shapes/ball", {0, 0.05f, 60}, {1, 0, 0, 1});
    ball.node().setLocalScale(Vec3(0.1f));
    EXPECT_FALSE(isRed(draw(), 50, 49));
    ball.leastRadius = 43.2f;  // four pixels of these hundred
    ball.restsOnGround = true;
    Image image = draw();
    EXPECT_TRUE(isRed(image, 50, 47));
    EXPECT_FALSE(isRed(image, 50, 52));  // nothing below the horizon, where the ground is
}

TEST_F(RendererTest, OneRenderersLookIsItsOwn) {
    auto shared = std::make_shared<Material>();
    shared->enable("FLAT");
    shared->setColor("color", {1, 0, 0, 1});
    auto& left = show("shapes/box", {-2, -0.5f, 6}, {});
    auto& right = show("shapes/box", {2, -0.5f, 6}, {});
    left.setMaterial(shared);
    right.setMaterial(shared);
    right.ownMaterial().setColor("color", {0, 1, 0, 1});
    Image image = draw();
    EXPECT_TRUE(isRed(image, 21, 50));
    EXPECT_GT(image.at(79, 50)[1], 200);
    left.values.set("color", Vec4(0, 0, 1, 1));
    EXPECT_GT(draw().at(21, 50)[2], 200);
    EXPECT_EQ(shared->color(), (Color{1, 0, 0, 1}));
}

TEST_F(RendererTest, AMeshFollowsItsJoints) {
    Mesh arm = shapeMesh("box");
    arm.skeleton = {{"shoulder"}, {"hand", 0, {0, 1, 0}}};
    arm.skeleton[1].toJoint[3] = Vec4(0, -1, 0, 1);
    for (const Vec3& point : arm.points) {
        arm.joints.push_back({std::uint8_t(point.y > 0.5f), 0, 0, 0});
        arm.weights.push_back({1, 0, 0, 0});
    }
    auto& renderer = Node::create("Arm").add<SkinnedMeshRenderer>();
    renderer.node().setPosition({0, 0, 8});
    renderer.setModel(std::make_shared<Model>(std::move(arm)));
    renderer.ownMaterial().setColor("color", {1, 0, 0, 1});
    renderer.ownMaterial().enable("FLAT");
    EXPECT_FALSE(isRed(draw(), 50, 20));
    renderer.joint("hand")->setLocalPosition({0, 4, 0});
    EXPECT_TRUE(isRed(draw(), 50, 20));
    EXPECT_EQ(renderer.joint("foot"), nullptr);
}

TEST_F(RendererTest, LessQualityFillsTheSameScreen) {
    camera.setTarget(nullptr);
    camera.background = Scenery::Background::Sky;
    scenery.screen = canvas;
    show("shapes/box", {0, -0.5f, 4}, {1, 0, 0, 1});
    camera.render();
    Image full = canvas->read();
    scenery.quality = PictureQuality::low;
    camera.render();
    Image low = canvas->read();
    EXPECT_TRUE(isRed(low, 50, 50));
    EXPECT_GT(difference(full, low).mean, 0);
    EXPECT_LT(difference(full, low).mean, 6);
}

TEST_F(RendererTest, ACameraMayReplaceMaterialsAndChangeWhatItSaw) {
    show("shapes/box", {0, -0.5f, 4}, {1, 0, 0, 1});
    camera.replacement = std::make_shared<Material>();
    camera.replacement->enable("FLAT");
    camera.replacement->setColor("color", {0, 0, 1, 1});
    EXPECT_GT(draw().at(50, 50)[2], 200);

    static const ShaderKind negative("negative", R"(
out vec2 at;
void main() {
    at = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
})", "in vec2 at; out vec4 color; uniform sampler2D picture; void main() { color = vec4(1.0 - texture(picture, at).rgb, 1.0); }");
    camera.replacement = nullptr;
    camera.effect = std::make_shared<Material>();
    camera.effect->shader = "negative";
    Image image = draw();
    EXPECT_LT(image.at(50, 50)[0], 50);
    EXPECT_GT(image.at(5, 5)[0], 200);
}

TEST_F(RendererTest, TwoCamerasShareAScreen) {
    show("shapes/box", {0, -0.5f, 4}, {1, 0, 0, 1});
    camera.setTarget(nullptr);
    scenery.screen = canvas;
    camera.viewSize = {0.5f, 1};
    auto& other = Node::create("Other").add<Camera>();
    other.background = Scenery::Background::Color;
    other.color = {0, 0, 1, 1};
    other.viewFrom = {0.5f, 0};
    other.viewSize = {0.5f, 1};
    other.depth = 1;
    other.node().setRotation(rotation(180, up));
    EXPECT_EQ(Camera::main(), &camera);
    world.frame();
    Image image = canvas->read();
    EXPECT_TRUE(isRed(image, 25, 50));
    EXPECT_GT(image.at(75, 50)[2], 200);
    EXPECT_NEAR(other.toScreen({0, 0, -5}).x, 75, 0.5f);
}

TEST_F(RendererTest, ATrailForgetsWhatIsOld) {
    auto& trail = Node::create("Trail").add<TrailRenderer>();
    trail.time = 0.5f;
    for (int i = 0; i < 60; ++i) {
        trail.node().setPosition({float(i), 0, 20});
        world.frame();
    }
    ASSERT_GT(trail.points().size(), 20u);
    EXPECT_LT(trail.points().size(), 35u);
    EXPECT_FLOAT_EQ(trail.points()[0].x, 59);
    for (int i = 0; i < 40; ++i) world.frame();
    EXPECT_LT(trail.points().size(), 3u);
}

TEST_F(RendererTest, ParticlesFlyOutOnceAndTellWhenTheyHaveLanded) {
    Node& root = Node::create("Sparks");
    auto& sparks = root.add<ParticleSystem>();
    auto& smoke = Node::create("Smoke", &root).add<ParticleSystem>();
    sparks.bursts = {{0, 40}};
    sparks.life = {0.5f, 0.5f};
    smoke.rate = 30;
    smoke.duration = 1;
    smoke.life = {0.2f, 0.2f};
    int landed = 0;
    sparks.onStopped.subscribe(&sparks, [&] { ++landed; });
    world.frame();
    EXPECT_FALSE(sparks.isPlaying());
    sparks.play();
    world.frame();
    EXPECT_EQ(sparks.count(), 40);
    for (int i = 0; i < 45; ++i) world.frame();
    EXPECT_EQ(sparks.count(), 0);
    EXPECT_TRUE(sparks.isPlaying()) << "the smoke counts, too";
    for (int i = 0; i < 45; ++i) world.frame();
    EXPECT_FALSE(sparks.isPlaying());
    EXPECT_EQ(landed, 1);
}

}
