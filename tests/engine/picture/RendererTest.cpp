/*
 * Renders small scenes onto a canvas of 100 by 100 pixels and checks the colours at chosen places.
 * The fixture sets up the world, its scenery and one camera; show adds a shape in a plain colour,
 * and draw renders that camera and reads the canvas. Where time matters, the tests run
 * world.frame() instead, which moves trails and particles on and renders the cameras as well.
 * Screen places count from the bottom and image rows from the top, hence the many 100 - y.
 */
#include "engine/picture/Renderer.h"

#include <gtest/gtest.h>

#include "engine/picture/Camera.h"
#include "engine/picture/DetailGroup.h"
#include "engine/picture/LineRenderer.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Projector.h"
#include "engine/picture/SceneShader.h"
#include "engine/picture/ToneMapper.h"
#include "engine/world/World.h"

namespace engine {

// A world with one camera at the origin that looks along z onto a black ground.
struct RendererTest : testing::Test {
    World world;
    // Node::create is not told a world, so the scope has to exist before the camera below is made.
    World::Scope scope{world};
    Scenery& scenery = world.part<Scenery>();
    RenderTargetPointer canvas = scenery.device().target(100, 100);
    Camera& camera = Node::create("Camera").add<Camera>();

    RendererTest() {
        // Haze would mix into the colours that the tests measure.
        scenery.atmosphere.hasHaze = false;
        camera.background = Scenery::Background::Color;
        camera.setTarget(canvas);
    }
    template <class T = MeshRenderer>
    T& show(const char* mesh, const Vec3& place, const Color& color) {
        auto& renderer = Node::create(mesh).add<T>();
        // A box stands on its place instead of around it, so y = -0.5 brings its middle to the
        // height of the camera at the origin.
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
    // Blue is not looked at; tests that care for it measure it themselves.
    static bool isRed(const Image& image, int x, int y) { return image.at(x, y)[0] > 200 && image.at(x, y)[1] < 50; }
};

TEST_F(RendererTest, ThingsStandWhereTheCameraSaysTheyDo) {
    auto& box = show("shapes/box", {2, 1, 10}, {1, 0, 0, 1});
    const Vec3 middle = camera.toScreen({2, 1.5f, 10});
    Image image = draw();
    EXPECT_TRUE(isRed(image, int(middle.x), 100 - int(middle.y)));
    EXPECT_FALSE(isRed(image, 50, 50));
    // The way back needs the depth that toScreen left in z. A ray has x and y alone, so just its
    // direction is compared: a cosine above 0.99999 means less than about 0.26 degrees apart.
    EXPECT_LT(glm::length(camera.toWorld(middle) - Vec3(2, 1.5f, 10)), 1e-3f);
    EXPECT_GT(glm::dot(camera.ray(Vec2(middle)).direction, normalized(Vec3(2, 1.5f, 10))), 0.99999f);

    // Nothing moves here. The box merely leaves the layers that the camera draws, so the same
    // pixel must lose its red.
    box.node().layer = layerNamed("Hidden from the camera");
    camera.layers = layerMask({"Default"});
    EXPECT_FALSE(isRed(draw(), int(middle.x), 100 - int(middle.y)));
}

TEST_F(RendererTest, NearThingsHideFarOnesWhateverTheOrder) {
    // The near box is made first, so drawing in the order of creation without comparing depths
    // would leave the blue one on top.
    show("shapes/box", {0, -0.5f, 5}, {1, 0, 0, 1});
    show("shapes/box", {0, -0.5f, 8}, {0, 0, 1, 1});
    EXPECT_TRUE(isRed(draw(), 50, 50));
}

TEST_F(RendererTest, ASmallBallStaysVisibleAndOnTheGround) {
    auto& ball = show("shapes/ball", {0, 0.05f, 60}, {1, 0, 0, 1});
    ball.node().setLocalScale(Vec3(0.1f));
    EXPECT_FALSE(isRed(draw(), 50, 49));
    // The radius counts on a screen 1080 high: 43.2 * 100 / 1080 = 4 pixels.
    ball.leastRadius = 43.2f;  // four pixels of these hundred
    // Grown around its middle the ball would reach to about row 54. Resting on the ground it may
    // only grow upwards, so row 47 is red and row 52 is not.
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
    // This gives the right box a copy of its own, which keeps FLAT from the shared material.
    // Writing to the shared one instead would turn the left box green as well.
    right.ownMaterial().setColor("color", {0, 1, 0, 1});
    Image image = draw();
    EXPECT_TRUE(isRed(image, 21, 50));
    EXPECT_GT(image.at(79, 50)[1], 200);
    // A renderer's values go before its material's and are not written into it, so the shared
    // colour is still red at the end.
    left.values.set("color", Vec4(0, 0, 1, 1));
    EXPECT_GT(draw().at(21, 50)[2], 200);
    EXPECT_EQ(shared->color(), (Color{1, 0, 0, 1}));
}

TEST_F(RendererTest, WhatOneRendererSaysStaysWithIt) {
    auto shared = std::make_shared<Material>();
    shared->enable("FLAT");
    for (float x : {-2.0f, 0.0f, 2.0f}) show("shapes/box", {x, -0.5f, 6}, {}).setMaterial(shared);
    // The boxes were made from left to right, so the first in the list is the one at x = -2.
    auto& left = static_cast<Renderer&>(*scenery.all()[0]);
    left.values.set("_TintColor", Vec4(1, 0, 0, 1));  // the material itself does not say it
    EXPECT_TRUE(isRed(draw(), 21, 50));
    // The right box says nothing about the tint and must get the default, which has blue in it. A
    // value left over from the left box would make it red.
    EXPECT_GT(draw().at(79, 50)[2], 200);

    // The ground is drawn with the last values, too, once nobody says otherwise.
    left.values.remove("_TintColor");
    // Removing the value has to bring back the default, even though red was the last thing set for
    // this box.
    EXPECT_GT(draw().at(21, 50)[2], 200);
}

TEST_F(RendererTest, EachPartOfAMeshHasItsMaterial) {
    Mesh box = shapeMesh("box");
    const auto half = std::uint32_t(box.corners.size() / 2);
    // A part is its first corner and its number of corners, so the two halves together cover the
    // whole list.
    box.parts = {{0, half}, {half, half}};  // front, and left, right, ...
    // This swaps the halves: the front, which was in part 0, now belongs to part 1. The middle of
    // the picture is therefore red only if the second part is drawn with the second material.
    std::rotate(box.corners.begin(), box.corners.begin() + half, box.corners.end());
    auto& renderer = Node::create("Box").add<MeshRenderer>();
    renderer.node().setPosition({0, -0.5f, 5});
    renderer.setModel(std::make_shared<Model>(std::move(box)));
    renderer.ownMaterial().setColor("color", {0, 0, 1, 1});
    renderer.ownMaterial(1).setColor("color", {1, 0, 0, 1});
    for (std::size_t part : {0, 1}) renderer.ownMaterial(part).enable("FLAT");
    EXPECT_TRUE(isRed(draw(), 50, 50));
    // The override is for part 1 alone and wins over the red of that part's material.
    renderer.valuesOf(1).set("color", Vec4(0, 0, 1, 1));
    EXPECT_GT(draw().at(50, 50)[2], 200);
}

TEST_F(RendererTest, AMeshThatChangesIsDrawnAnew) {
    auto model = std::make_shared<Model>(shapeMesh("box"));
    auto& renderer = show("shapes/box", {0, -0.5f, 8}, {1, 0, 0, 1});
    renderer.setModel(model);
    EXPECT_FALSE(isRed(draw(), 80, 50));
    // The first drawing has already used the old points. The new ones, eight times as wide, count
    // from changed() on, so that call must come after the writing.
    for (Vec3& point : model->mesh.points) point.x *= 8;
    model->changed();
    EXPECT_TRUE(isRed(draw(), 80, 50));
}

TEST_F(RendererTest, AMeshFollowsItsJoints) {
    Mesh arm = shapeMesh("box");
    // The hand hangs on joint 0, one unit above it.
    arm.skeleton = {{"shoulder"}, {"hand", 0, {0, 1, 0}}};
    // Column 3 holds the shift, here one down, which undoes the hand's resting place. At rest the
    // two cancel out and the points stay where the mesh has them.
    arm.skeleton[1].toJoint[3] = Vec4(0, -1, 0, 1);
    for (const Vec3& point : arm.points) {
        // Points in the upper half follow the hand, joint 1, and the others the shoulder, joint 0,
        // each with its full weight.
        arm.joints.push_back({std::uint8_t(point.y > 0.5f), 0, 0, 0});
        arm.weights.push_back({1, 0, 0, 0});
    }
    auto& renderer = Node::create("Arm").add<SkinnedMeshRenderer>();
    renderer.node().setPosition({0, 0, 8});
    renderer.setModel(std::make_shared<Model>(std::move(arm)));
    renderer.ownMaterial().setColor("color", {1, 0, 0, 1});
    renderer.ownMaterial().enable("FLAT");
    EXPECT_FALSE(isRed(draw(), 50, 20));
    // The hand goes from 1 to 4, so the top of the box rises by 3 while its foot stays, and the
    // box stretches up to row 20.
    renderer.joint("hand")->setLocalPosition({0, 4, 0});
    EXPECT_TRUE(isRed(draw(), 50, 20));
    EXPECT_EQ(renderer.joint("foot"), nullptr);
}

TEST_F(RendererTest, LessQualityFillsTheSameScreen) {
    // Without a target of its own the camera draws to the scenery's screen, for which the canvas
    // stands in.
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
    // Some difference proves that the setting does anything at all. The upper limit would be
    // broken by a picture that filled just a corner of the screen.
    EXPECT_GT(difference(full, low).mean, 0);
    EXPECT_LT(difference(full, low).mean, 6);
}

TEST_F(RendererTest, EdgesGetSmoothAndNothingElseChanges) {
    camera.background = Scenery::Background::Sky;
    auto& box = show("shapes/box", {0, -0.5f, 4}, {1, 0, 0, 1});
    // Upright edges would follow the pixel rows and have no steps to smooth; ten degrees give them
    // some.
    box.node().setRotation(rotation(10, forward));
    const Image rough = draw();
    for (const auto edges : {PictureEdges::softened, PictureEdges::smooth}) {
        scenery.edges = edges;
        const Image smooth = draw();
        int changed = 0;
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 100; ++x) changed += std::abs(rough.at(x, y)[0] - smooth.at(x, y)[0]) > 8;
        // Of 10,000 pixels only those along the outline may change: more than 20, so that
        // something happens, and fewer than 500, so that the areas stay as they were.
        EXPECT_GT(changed, 20);
        EXPECT_LT(changed, 500);
    }
    scenery.quality = PictureQuality::low;
    // The edges are still set to smooth here, but low quality has to leave every pixel as it was.
    EXPECT_EQ(draw().pixels, rough.pixels) << "a weak device has no time for it";
}

TEST_F(RendererTest, ACameraMayReplaceMaterialsAndChangeWhatItSaw) {
    show("shapes/box", {0, -0.5f, 4}, {1, 0, 0, 1});
    // The replacement stands in for the box's own red material, which is why the box turns blue.
    camera.replacement = std::make_shared<Material>();
    camera.replacement->enable("FLAT");
    camera.replacement->setColor("color", {0, 0, 1, 1});
    EXPECT_GT(draw().at(50, 50)[2], 200);

    // Making the kind is what lets the material below find it by its name. The shader gets the
    // finished picture as _MainTex.
    static const ShaderKind negative(
        "negative", pictureVertex,
        "in vec2 at; out vec4 color_; void main() { color_ = vec4(1.0 - texture(_MainTex, at).rgb, 1.0); }");
    camera.replacement = nullptr;
    camera.effect = std::make_shared<Material>();
    camera.effect->shader = "negative";
    Image image = draw();
    // Red becomes 0 where the box is, and the black ground at (5, 5) becomes white.
    EXPECT_LT(image.at(50, 50)[0], 50);
    EXPECT_GT(image.at(5, 5)[0], 200);
}

TEST_F(RendererTest, TwoCamerasShareAScreen) {
    show("shapes/box", {0, -0.5f, 4}, {1, 0, 0, 1});
    camera.setTarget(nullptr);
    scenery.screen = canvas;
    // Places and sizes are shares of the screen: this camera has the left half and the other one
    // the right.
    camera.viewSize = {0.5f, 1};
    auto& other = Node::create("Other").add<Camera>();
    other.background = Scenery::Background::Color;
    other.color = {0, 0, 1, 1};
    other.viewFrom = {0.5f, 0};
    other.viewSize = {0.5f, 1};
    other.depth = 1;
    // It looks away from the box, so its half shows nothing but its blue ground. That ground must
    // not spill over the left half, which is drawn before it.
    other.node().setRotation(rotation(180, up));
    EXPECT_EQ(Camera::main(), &camera);
    world.frame();
    Image image = canvas->read();
    EXPECT_TRUE(isRed(image, 25, 50));
    EXPECT_GT(image.at(75, 50)[2], 200);
    // What lies straight ahead is in the middle of the right half, 50 + 50 / 2 = 75, counted on
    // the whole screen.
    EXPECT_NEAR(other.toScreen({0, 0, -5}).x, 75, 0.5f);
}

TEST_F(RendererTest, ATrailForgetsWhatIsOld) {
    auto& trail = Node::create("Trail").add<TrailRenderer>();
    trail.time = 0.5f;
    for (int i = 0; i < 60; ++i) {
        trail.node().setPosition({float(i), 0, 20});
        world.frame();
    }
    // At sixty frames a second, half a second keeps about 30 of the 60 places. The newest comes
    // first, at x = 59.
    ASSERT_GT(trail.points().size(), 20u);
    EXPECT_LT(trail.points().size(), 35u);
    EXPECT_FLOAT_EQ(trail.points()[0].x, 59);
    // Forty frames of standing still last longer than the half second, so all of the way travelled
    // is forgotten.
    for (int i = 0; i < 40; ++i) world.frame();
    EXPECT_LT(trail.points().size(), 3u);
}

TEST_F(RendererTest, ParticlesFlyOutOnceAndTellWhenTheyHaveLanded) {
    Node& root = Node::create("Sparks");
    auto& sparks = root.add<ParticleSystem>();
    // The smoke is a child of the sparks' node, so play() starts it too and its end counts for
    // theirs.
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
    // After 0.75 seconds the sparks, which live 0.5, are gone, but the smoke still rises until 1.
    // Its last puff ends at about 1.2, within the next 45 frames, and only then is the end
    // reported, once.
    for (int i = 0; i < 45; ++i) world.frame();
    EXPECT_EQ(sparks.count(), 0);
    EXPECT_TRUE(sparks.isPlaying()) << "the smoke counts, too";
    for (int i = 0; i < 45; ++i) world.frame();
    EXPECT_FALSE(sparks.isPlaying());
    EXPECT_EQ(landed, 1);
}

TEST_F(RendererTest, WhatMovesThrowsItsShadeOnTheGround) {
    auto& ground = show("shapes/plane", {0, -4, 20}, {1, 1, 1, 1});
    ground.node().setLocalScale(Vec3(60, 1, 60));
    ground.isGround = true;
    auto& bird = show("shapes/box", {0, 1, 20}, {1, 0, 0, 1});
    // The sun stands straight overhead, so the shade belongs exactly below the bird.
    scenery.atmosphere.sun = {0, 1, 0};
    camera.node().setPosition({0, 12, 0});
    camera.node().setRotation(lookRotation(Vec3(0, -4, 20) - Vec3(0, 12, 0)));
    Image lit = draw();
    // The bird does not cover the spot below it: where the line of sight is as low as the bird, at
    // height 1, it is at z = 13.75, well before the bird at 20.
    const Vec3 below = camera.toScreen({0, -4, 20}), beside = camera.toScreen({3, -4, 20});
    auto bright = [](const Image& image, const Vec3& at) { return int(image.at(int(at.x), 100 - int(at.y))[0]); };
    EXPECT_GT(bright(lit, below), 250);
    bird.node().add<Shade>();
    // A frame runs before each picture so that the shade can catch up with the bird.
    world.frame();
    Image shaded = draw();
    EXPECT_LT(bright(shaded, below), 180);
    EXPECT_GT(bright(shaded, beside), 250);
    bird.node().setPosition({3, 1, 20});
    world.frame();
    shaded = draw();
    EXPECT_GT(bright(shaded, below), 250);
    EXPECT_LT(bright(shaded, beside), 180);
}

TEST_F(RendererTest, TheFarVersionTakesOverWithoutAHole) {
    auto& near = show("shapes/box", {0, -0.5f, 4}, {1, 0, 0, 1});
    auto& far = show("shapes/box", {0, -0.5f, 4}, {0, 0, 1, 1});
    auto& group = Node::create("Thing").add<DetailGroup>();
    group.softness = 0.1f;
    // The numbers are the least size at which a level is still shown. The box is larger than 0.2
    // at distance 3, between 0.2 and 0.05 at 8, and smaller than both at 50.
    group.setLevels({{{&near}, 0.2f}, {{&far}, 0.05f}});
    auto at = [&](float distance) {
        // The boxes are not children of the group, so all three nodes have to move together.
        for (Node* node : {&near.node(), &far.node(), &group.node()}) node->setPosition({0, -0.5f, distance});
        return draw();
    };
    EXPECT_TRUE(isRed(at(3), 50, 50));
    EXPECT_GT(at(8).at(50, 50)[2], 200);
    EXPECT_EQ(at(50).at(50, 50)[2], 0) << "too small to be shown";
    Image both = at(4.3f);  // half of each
    int red = 0, blue = 0;
    for (int y = 46; y < 54; ++y)
        for (int x = 46; x < 54; ++x)
            if (both.at(x, y)[0] > 200)
                ++red;
            else if (both.at(x, y)[2] > 200)
                ++blue;
    // Each of the 8 * 8 pixels must belong wholly to one box. A black hole or a mixed colour would
    // count for neither and make the sum smaller.
    EXPECT_EQ(red + blue, 64);
    EXPECT_GT(std::min(red, blue), 10);
}

TEST_F(RendererTest, EyesGetUsedToTheLight) {
    // It remembers the light from one picture to the next, so a single one has to serve the whole
    // test.
    ToneMapper toneMapper;
    camera.develop = [&](const TexturePointer& seen, RenderTarget* target, const auto& part) {
        toneMapper.apply(scenery, seen, target, part);
    };
    camera.color = {0.8f, 0.8f, 0.8f, 1};
    const int bright = draw().at(50, 50)[0];
    camera.color = {0.2f, 0.2f, 0.2f, 1};
    for (int i = 0; i < 3; ++i) world.frame();
    // The eyes are still used to the bright ground, so the dark one appears below its plain 0.2 *
    // 255 = 51. After 300 more frames it must have risen above that.
    const int atFirst = canvas->read().at(50, 50)[0];
    for (int i = 0; i < 300; ++i) world.frame();
    const int later = canvas->read().at(50, 50)[0];
    EXPECT_LT(bright, 204);
    EXPECT_LT(atFirst, 51);
    EXPECT_GT(later, 53);
}

TEST_F(RendererTest, AMirrorShowsNothingFromBehindIt) {
    show("shapes/box", {0, 1, 10}, {1, 0, 0, 1});  // above the water
    show("shapes/box", {0, -4, 7}, {0, 0, 1, 1});  // on the lake's ground, between the mirrored eye and the box
    camera.node().setPosition({0, 2, 0});
    // The water lies at height 0, so the eye at 2 is mirrored to -2.
    const View view = camera.view().mirrored(0, 100, 100);
    scenery.draw(view, canvas.get(), Scenery::Background::Color, {0, 0, 0, 1});
    // The box reaches from 1 to 2, so its middle at 1.5 appears at -1.5.
    const Vec3 box = camera.toScreen({0, -1.5f, 10});  // where it is seen in the water
    Image image = canvas->read();
    EXPECT_TRUE(isRed(image, int(box.x), 100 - int(box.y)));
    // The blue box lies below the water and must be cut away. The whole column is searched, since
    // it might show up anywhere in it.
    for (int y = 0; y < 100; ++y) EXPECT_LT(image.at(50, y)[2], 50) << y;
}

TEST_F(RendererTest, SparksSmokeAndBurst) {
    auto& shell = Node::create("Shell").add<ParticleSystem>();
    auto& sparks = Node::create("Sparks").add<ParticleSystem>();
    shell.bursts = {{0, 3}};
    shell.life = {0.5f, 0.5f};
    // The delay lasts 12 frames: nothing is there after 10, and all three shells are after 20.
    shell.delay = 0.2f;
    // Each shell that ends sends out 10 sparks, 3 * 10 = 30. They live for 5 seconds, so none is
    // missing when they are counted.
    shell.followers = {{&sparks, ParticleSystem::Follower::When::gone, 10}};
    sparks.life = {5, 5};
    shell.play();
    for (int i = 0; i < 10; ++i) world.frame();
    EXPECT_EQ(shell.count(), 0);
    for (int i = 0; i < 10; ++i) world.frame();
    EXPECT_EQ(shell.count(), 3);
    EXPECT_EQ(sparks.count(), 0);
    for (int i = 0; i < 35; ++i) world.frame();
    EXPECT_EQ(sparks.count(), 30);
}

}
