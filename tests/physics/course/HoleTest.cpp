/*
 * Checks the hole and the tee peg in small worlds built by hand. Most tests build a node tree, let
 * frames pass and then read what the components left behind: layers, child nodes, shared shader
 * values or the peg's position. Frames must be stepped before such results are read, because part
 * of the work is done there and not on waking. Each test has its own Links, so nothing carries
 * over to the next.
 */
#include <gtest/gtest.h>

#include "Links.h"
#include "physics/course/GolfTee.h"

namespace Game {

namespace {

template <class T>
T& put(Node& node) {
    // The component is built on a node that is still asleep, so its fields can be filled before it
    // wakes.
    return static_cast<T&>(node.buildComponent(*findComponentClass(typeid(T))));
}

// Builds a hole from bare positions. Lids lie at the first pins, so there may be fewer lids than
// pins but never more. Tees, pins, lids and sun are all in place before the tree is awakened, so
// the hole finds them when it starts.
Hole& holeWith(const std::vector<Vec3>& tees, const std::vector<Vec3>& pins, std::size_t lids,
               const Vec3& light = {0, -1, 0}) {
    auto root = Node::build("Hole");
    Hole& hole = put<Hole>(*root);
    auto place = [&](std::vector<Ref<Node>>& list, const Vec3& at) {
        Node& node = root->buildChild("place");
        node.setLocalPosition(at);
        list.push_back(node);
    };
    for (const Vec3& tee : tees) place(hole.Tees, tee);
    for (const Vec3& pin : pins) place(hole.Pins, pin);
    for (std::size_t i = 0; i < lids; ++i) place(hole.Cuplids, pins[i]);
    hole.Sun = root->buildChild("Sun");
    hole.Sun->setLocalRotation(lookRotation(light));
    Node::awaken(std::move(root), nullptr);
    return hole;
}

// A camera that takes its own node as the viewpoint and calls every point visible, so that only
// distance, height and node name can make a difference. Its ball is empty until a test sets one.
struct Cameras : Component, HoleCameraApi {
    Ref<Ball> ball;
    void resetPreviousCamera() override {}
    Node* currentCamera() const override { return &node(); }
    Ball* ballInView() const override { return ball.get(); }
    bool isInView(const Vec3&) const override { return true; }
};

}

TEST(Hole, TheFlagOpensOneCupAndClosesTheLast) {
    Links links;
    Hole& hole = holeWith({{0, 0, 0}}, {{0, 0, 300}, {20, 0, 310}, {-20, 0, 290}}, 2);
    Node& flag = Node::create("flag");
    const int open = layerNamed("OpenCupLid"), closed = layerNamed("Playable Area");
    // All lids start closed, so an open one can only be the work of PlaceFlagAtPin.
    for (auto& lid : hole.Cuplids) lid->layer = closed;
    hole.PlaceFlagAtPin(0, &flag);
    // Index 2 is a valid pin but has no lid among the two, so the call must leave flag and lids as
    // they were.
    hole.PlaceFlagAtPin(2, &flag);
    EXPECT_EQ(hole.CurrentPinIndex(), 0) << "the third pin has no lid";
    EXPECT_EQ(hole.Cuplids[0]->layer, open);
    hole.PlaceFlagAtPin(1, &flag);
    EXPECT_EQ(hole.CurrentPinIndex(), 1);
    EXPECT_EQ(hole.Cuplids[0]->layer, closed);
    EXPECT_EQ(hole.Cuplids[1]->layer, open);
}

TEST(Hole, KnowsItsNorthAndLight) {
    Links links;
    EXPECT_EQ(holeWith({}, {{0, 0, 300}}, 1).GetNorth(), Vec3(0)) << "no tee";
    // Tee and pin coincide, so there is no direction to normalize, and zero is expected instead of
    // NaN.
    EXPECT_EQ(holeWith({{5, 0, 5}}, {{5, 0, 5}}, 1).GetNorth(), Vec3(0));
    Hole& hole = holeWith({{0, 0, 0}}, {{0, 0, 300}}, 1, {0.6f, -0.64f, 0.48f});
    EXPECT_EQ(hole.GetNorth(), Vec3(0, 0, 1));
    const auto& values = links.world.part<Scenery>().shared;
    // The first two parts are x and z divided by the drop: 0.6 / 0.64 = 0.9375 and 0.48 / 0.64 =
    // 0.75. The last two are that pair at length one: divided by 1.2006 they give 0.7809 and
    // 0.6247.
    const Vec4 scaled = values.get<Vec4>("_GlobalSunYScaledDirection");
    EXPECT_LT(glm::length(scaled - Vec4(0.9375f, 0.75f, 0.7809f, 0.6247f)), 1e-3f);
}

TEST(Hole, APinWithoutACupGetsABox) {
    Links links;
    Hole& hole = holeWith({{0, 0, 0}}, {{0, 0, 300}, {9, 0, 300}}, 2);
    hole.Pins[0]->setLocalScale(Vec3(2));
    hole.Pins[1]->setLocalScale(Vec3(2));
    // This collider comes after the hole has woken and still counts, as the pins are looked at in
    // the frame below. That pin gets no box of its own, but its scale goes back to one.
    hole.Pins[1]->add<BoxCollider>();
    links.world.frame();
    ASSERT_TRUE(hole.Pins[0]->child("CupBox"));
    EXPECT_EQ(hole.Pins[0]->child("CupBox")->layer, layerNamed("Cup"));
    EXPECT_FALSE(hole.Pins[1]->child("CupBox"));
    EXPECT_EQ(hole.Pins[1]->localScale(), Vec3(1));
}

TEST(Hole, TheGroundGetsPlainerAsTheCameraRises) {
    Links links;
    holeWith({{0, 0, 0}}, {{0, 0, 300}}, 1);
    auto& camera = Node::create("Overview").add<Cameras>();
    CourseParts::current().cameras = camera;
    auto& scenery = links.world.part<Scenery>();
    auto fadeAt = [&](float height) {
        camera.node().setPosition({0, height, -50});
        links.world.frame();
        links.world.frame();
        // The default of -1 lies outside the range of the fade, so a value that was never set
        // fails the test.
        return scenery.shared.get<float>("_TerrainFarLODFade", -1);
    };
    auto isClose = [&] { return std::ranges::count(scenery.keywords(), "_GLOBAL_TERRAIN_LOD_0") == 1; };
    EXPECT_EQ(fadeAt(100), 0);
    EXPECT_FLOAT_EQ(fadeAt(200), 0.5f);
    EXPECT_TRUE(isClose());
    EXPECT_EQ(fadeAt(260), 1);
    EXPECT_FALSE(isClose());
    camera.ball = links.golfer->ball;
    // The zoom is tried with a ball in view, a putting camera by name and a low height; fadeAt
    // serves only to move the camera and step the frames.
    camera.node().rename("puttingswingcamera");
    fadeAt(6);
    EXPECT_EQ(scenery.shared.get<float>("_GlobalTerrainZoom"), 1) << "close to a putt";
}

TEST(GolfTee, FliesOffWithItsOwnBallOnly) {
    Links links;
    links.world.part<PhysicsScene>().add("ground", CollisionMesh::box({0, -1, 0}, {100, 2, 100}), "Tee",
                                         layerNamed("Playable Area"));
    Node& node = Node::create("tee");
    auto built = Node::build("peg");
    auto& tee = put<GolfTee>(*built);
    tee.top = built->buildChild("top");
    tee.top->setLocalPosition({0, 0.1f, 0});
    tee.bottom = built->buildChild("bottom");
    Node::awaken(std::move(built), &node);
    tee.node().setActive(true);

    Ball& ball = *links.golfer->ball;
    tee.positionTeeAndBall({3, 0, 4}, ball);
    // The peg's top is 0.1 above its node, and the ball's centre lies a radius and a gap of 0.02
    // above that.
    EXPECT_NEAR(ball.position().y - tee.node().position().y, ball.getRadius() + 0.02f + 0.1f, 1e-4f);
    auto& other = Node::create("other").add<Ball>();
    Ball::events().onBallLaunch(other);
    links.world.frame();
    EXPECT_TRUE(tee.rigidbody.isKinematic);

    links.golfer->setUp({3, 0, 300});
    // The ball gets its shot before the launch is announced, so that listeners find one.
    ball.lockInShot(links.golfer->shotSetupData, SimType::SimRecord);
    Ball::events().onBallLaunch(ball);
    const Vec3 before = tee.node().position();
    for (int i = 0; i < 30; ++i) links.world.frame();
    EXPECT_GT(tee.node().position().z, before.z + 1);
    EXPECT_TRUE(tee.node().isActive());
    tee.positionTeeAndBall({5, 0, 4}, ball);  // another try while the peg still flies
    const Vec3 placed = tee.node().position();
    // The launch at the end shows that 130 frames are enough to put a flown peg away. After 200,
    // anything left over from the first flight would have hidden this one.
    for (int i = 0; i < 200; ++i) links.world.frame();
    EXPECT_TRUE(tee.node().isActive()) << "the ball would hang in the air";
    EXPECT_EQ(tee.node().position(), placed);

    Ball::events().onBallLaunch(ball);
    for (int i = 0; i < 130; ++i) links.world.frame();
    EXPECT_FALSE(tee.node().isActive());
    // The peg must be kinematic again, or it would keep moving when it is next placed.
    EXPECT_TRUE(tee.rigidbody.isKinematic);
}

// It is two inches high: two things less to draw on a hole that has some hundred.
TEST(GolfTee, IsNotDrawnFromAfar) {
    Links links;
    auto& camera = Node::create("Overview").add<Cameras>();
    CourseParts::current().cameras = camera;
    Node& tee = Blueprint::load(links.world, "GolfAssets/Tee/Tee")->instantiate();
    tee.setActive(true);
    const auto drawnFrom = [&](float feet) {
        camera.node().setPosition(tee.position() - Vec3(0, 0, feet));
        links.world.frame();
        return std::ranges::count_if(tee.findAllBelow<MeshRenderer>(), [](auto* part) { return part->isEnabled(); });
    };
    EXPECT_EQ(drawnFrom(20), 2);
    EXPECT_EQ(drawnFrom(400), 0);
    // Coming near again must bring both parts back, not just leave them hidden.
    EXPECT_EQ(drawnFrom(20), 2);
}

}
