/*
 * Renders a small hole made from formulas and judges the pixels. The fixture shows that hole in
 * its own world, and look() places the camera, renders and reads the picture back. Some tests
 * compare with stored pictures, others compare two renders that differ in one thing: a mark, a
 * trace, a step of the camera, the light or a projector. As the ground is computed, the tests can
 * ask its height to place eyes, balls and cups.
 */
#include "presentation/course/HolePicture.h"

#include <gtest/gtest.h>

#include "../../Switches.h"
#include "engine/files/Folder.h"
#include "engine/math/Functions.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Projector.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

namespace {

// A short hole in a square of 512 feet: a mown strip towards a green, a bunker beside it, a pond on the left, trees
// behind.
std::shared_ptr<HoleScene> sampleHole() {
    auto scene = std::make_shared<HoleScene>();
    constexpr int points = 128;
    constexpr float cell = 4, side = points * cell;
    // Distance to a circle's edge, negative inside: for the green it is -34 in the middle, 0 on
    // the edge and positive beyond.
    auto away = [](Vec2 at, Vec2 from, float radius) { return glm::length(at - from) - radius; };
    auto outlines = [&](Vec2 at) {
        std::array<float, 6> to;
        to[GroundPicture::Green] = away(at, {0, 180}, 34);
        // The larger of the two side distances makes a box, x from -24 to 24 and z from -30 to
        // 150. The smaller of that and the green's distance less 13 joins a collar 13 feet wide
        // around the green to it.
        to[GroundPicture::Fairway] =
            std::min(std::max(std::abs(at.x) - 24, std::abs(at.y - 60) - 90), to[GroundPicture::Green] - 13);
        to[GroundPicture::Bunker] = away(at, {52, 170}, 15);
        to[GroundPicture::Water] = away(at, {-120, 90}, 60);
        to[GroundPicture::Tee] = std::max(std::abs(at.x) - 9, std::abs(at.y + 90) - 12);
        to[GroundPicture::Path] = std::abs(at.x - 110) - 4;
        return to;
    };
    auto height = [&](Vec2 at) {
        auto to = outlines(at);
        float ground = 6 + 3 * sine(at.y / 60) * cosine(at.x / 80);
        // The edges are given from high to low, so the share grows inwards: nothing 0.6 outside
        // the bunker, the full 3 feet of depth 8.5 inside it. The water below does the same from
        // 25 outside to 12 inside, where the ground reaches -5.
        ground -= 3 * glm::smoothstep(0.6f, -8.5f, to[GroundPicture::Bunker]);
        return glm::mix(ground, -5.0f, glm::smoothstep(25.0f, -12.0f, to[GroundPicture::Water]));
    };
    scene->picture.size = points;
    scene->picture.cell = cell;
    scene->picture.cornerX = scene->picture.cornerZ = -side / 2;
    for (auto& layer : scene->picture.values) layer.resize(points * points);
    for (int z = 0; z < points; ++z)
        for (int x = 0; x < points; ++x) {
            // Samples run from -256 to 252 on both axes, one for each cell of 4 feet, with x
            // changing fastest in the stored rows.
            Vec2 at(float(x) * cell - side / 2, float(z) * cell - side / 2);
            auto to = outlines(at);
            auto put = [&](int layer, float value, float unit) {
                // Values are kept as whole multiples of the layer's unit; the cast drops the rest
                // towards zero.
                scene->picture.values[std::size_t(layer)][std::size_t(z * points + x)] = std::int16_t(value / unit);
            };
            // The outlines are indexed by the same layer numbers, so 0 to 5 can be copied in one
            // loop. The slopes and the height have no outline and are put one by one.
            for (int layer = 0; layer < 6; ++layer)
                put(layer, std::min(to[std::size_t(layer)], 160.0f), GroundPicture::distanceUnit);
            // Slope is the rise between points 2 feet to either side, divided by the 4 feet
            // between them. Height is stored relative to 6, the middle level of the ground.
            put(GroundPicture::SlopeX, (height(at + Vec2(2, 0)) - height(at - Vec2(2, 0))) / 4,
                GroundPicture::slopeUnit);
            put(GroundPicture::Height, height(at) - 6, GroundPicture::heightUnit);
            put(GroundPicture::SlopeZ, (height(at + Vec2(0, 2)) - height(at - Vec2(0, 2))) / 4,
                GroundPicture::slopeUnit);
        }
    Mesh& ground = scene->ground;
    constexpr int net = 64;
    for (int z = 0; z <= net; ++z)
        for (int x = 0; x <= net; ++x) {
            Vec2 at = (Vec2(float(x), float(z)) / float(net) - 0.5f) * side;
            ground.points.push_back({at.x, height(at), at.y});
            // The first coordinate counts back from the middle of the green at z 180, the second
            // runs across.
            ground.secondCoordinates.push_back({180 - at.y, at.x});
            // The last row and column only close the squares before them and start none of their
            // own; without this the indices would point past the net.
            if (x == net || z == net) continue;
            auto corner = std::uint32_t(z * (net + 1) + x), above = corner + net + 1;
            // Two triangles for each square. With 65 points in a row the first square gives 0, 65,
            // 66 and 0, 66, 1.
            ground.corners.insert(ground.corners.end(), {corner, above, above + 1, corner, above + 1, corner + 1});
        }
    // One part takes in the whole list of corners, so it can be set only once the loop has filled
    // it.
    ground.parts = {{0, std::uint32_t(ground.corners.size())}};
    ground.makeNormals();
    ground.measure();
    for (int i = 0; i < 14; ++i) {
        // Spreads the plants without chance, so each run gets the same row: number 4 stands at x
        // 148 - 150 = -2 and z 235 + 28 % 12 = 239, which is where the test of the fading tree
        // looks.
        Vec2 at(float(i * 37 % 300) - 150, 235 + float(i * 7 % 12));
        scene->plants.push_back({HoleScene::Plant::Kind(i % 3), {at.x, height(at), at.y}, float(i * 50), 1, 0, i == 5});
    }
    scene->landmarks = {{Landmark::Kind::Mill, {-62, height({-62, 262}), 262}, 20, 0.6f}};
    return scene;
}

}

// Members are built in the order written. The world and its scope have to come first, because the
// camera's node is created in the current world without naming it.
struct HolePictureTest : testing::Test {
    World world;
    World::Scope scope{world};
    Scenery& scenery = world.part<Scenery>();
    HolePicture hole{sampleHole()};
    RenderTargetPointer canvas = scenery.device().target(180, 320);
    Camera& camera = Node::create("Camera").add<Camera>();

    HolePictureTest() { hole.showAtOnce(scenery); }
    Image look(const Vec3& eye, const Vec3& target) {
        // The target is set for each picture, so a test may replace the canvas and the next look
        // uses the new one.
        camera.setTarget(canvas);
        camera.field = 44;
        camera.node().setPosition(eye);
        camera.node().setRotation(lookRotation(target - eye));
        camera.render();
        return canvas->read();
    }
    // Pictures that somebody has looked at and found good. After a wanted change, run the tests with KEEP_PICTURES=1,
    // look at the new ones and commit them.
    static void expectLike(const char* name, const Image& image) {
        // The path is relative, so the tests must be started from the root of the project.
        const Folder pictures("tests/presentation/course/pictures");
        const std::string file = std::string(name) + ".png";
        // Written before the stored picture is read, so a run that keeps pictures compares each
        // with itself and passes.
        if (switches::keepPictures) writePng(pictures.at(file).string(), image);
        const ImageDifference apart = difference(image, decodeImage(pictures.read(file).value()));
        EXPECT_LT(apart.mean, 1.5) << name;
        EXPECT_LT(apart.strongShare, 0.01) << name;
    }
};

TEST_F(HolePictureTest, LooksAsItShould) {
    expectLike("tee", look({0, 36, -150}, {0, 6, 100}));
    expectLike("pond", look({-20, 22, 20}, {-130, 0, 110}));
    hole.marks.aim = GroundMarks::Aim{{0, hole.heights().at({0, 90}), 90}};
    hole.marks.way = GroundMarks::Way{{{0, 12, -20}, {0, 14, 30}}};
    expectLike("aim", look({40, 260, -60}, {0, 0, 110}));
    // Aim and way are taken away again, or they would show in the picture of the putt.
    hole.marks.aim.reset();
    hole.marks.way.reset();
    // Both places take their height from the ground itself; the ball is lifted by 0.07 so that it
    // does not sink in.
    const Vec3 cup(4, hole.heights().at({4, 188}), 188), ball(0, hole.heights().at({0, 160}) + 0.07f, 160);
    hole.marks.balls = {{ball}};
    hole.marks.cup = cup;
    hole.marks.putt = GroundMarks::Putt{ball, cup};
    expectLike("putt", look({-2, cup.y + 7, 146}, cup));
}

// As the eye reckons it: 1 is nothing to be seen, 21 black on white.
static float contrast(const Image& a, const Image& b, int x, int y) {
    // Undoes the gamma of each channel and weighs them by how bright they look. The 0.05 added
    // gives black on white 1.05 / 0.05 = 21 and keeps the division from meeting zero.
    auto light = [&](const Image& image) {
        auto linear = [&](int channel) { return engine::power(float(image.at(x, y)[channel]) / 255, 2.2f); };
        return 0.2126f * linear(0) + 0.7152f * linear(1) + 0.0722f * linear(2) + 0.05f;
    };
    return std::max(light(a), light(b)) / std::min(light(a), light(b));
}

// What tells the way of a putt: a mark that only one in two sees decides games.
TEST_F(HolePictureTest, MarksOnTheGreenStandOutFromEachStripeOfGrass) {
    canvas = scenery.device().target(1080, 1920);
    const Vec3 cup(4, hole.heights().at({4, 188}), 188), ball(0, hole.heights().at({0, 176}) + 0.07f, 176);
    const Image without = look({-2, cup.y + 6, 166}, cup);
    hole.marks.putt = GroundMarks::Putt{ball, cup};
    const Image with = look({-2, cup.y + 6, 166}, cup);
    constexpr int part = 40;  // pixels, in which a mark or a piece of one lies
    int seen = 0, clear = 0;
    // Goes through the part from row 720 down in 30 rows of 27 squares. Only the strongest pixel
    // of a square counts, so a thin mark is not averaged away by the grass around it.
    for (int top = 720; top < 1920; top += part)
        for (int left = 0; left < 1080; left += part) {
            float most = 1;
            for (int y = top; y < top + part; ++y)
                for (int x = left; x < left + part; ++x) most = std::max(most, contrast(with, without, x, y));
            // Each clear square is also a seen one, so clear is a share of seen: of 24 seen, at
            // least 19 must be clear.
            seen += most > 1.5f, clear += most > 3;
        }
    EXPECT_GT(seen, 20);
    EXPECT_GT(clear, seen * 3 / 4) << "of " << seen;
}

TEST_F(HolePictureTest, ThinLinesSeenFlatDoNotFallToDashes) {
    const Vec3 middle(0, hole.heights().at({0, 180}), 180), eye(0, middle.y + 4, 150);
    const Image without = look(eye, middle);
    // Made after the first picture, so that the two differ by the line alone.
    BallTraces traces(world);
    traces.lines = {{BallTraces::Line::Kind::dew, {middle - Vec3(20, 0, 1), middle + Vec3(20, 0, 1)}}};
    const Image with = look(eye, middle);
    for (int x = 30; x < 150; ++x) {
        int darkest = 0;
        // The line darkens the grass, so the greatest loss of red in a column shows whether it is
        // there. One column without it is a gap and fails.
        for (int y = 0; y < with.height; ++y) darkest = std::max(darkest, without.at(x, y)[0] - with.at(x, y)[0]);
        EXPECT_GT(darkest, 2) << "column " << x;
    }
}

TEST_F(HolePictureTest, ATreeBeforeTheEyeFadesAndDoesNotVanishAtOnce) {
    const Vec3 tree(-2, hole.heights().at({-2, 239}) + 15, 239);
    Image before = look(tree + Vec3(0, 0, 50), tree);
    // Walks towards the tree a foot at a time, from 49 down to 19. Each picture is compared with
    // the one just before, so the limit is on a single step and not on the whole change.
    for (float far = 49; far > 18; far -= 1) {
        Image now = look(tree + Vec3(0, 0, far), tree);
        EXPECT_LT(difference(before, now).mean, 12) << far;
        before = std::move(now);
    }
}

TEST_F(HolePictureTest, ALandmarkFadesBeforeItFillsThePicture) {
    const Vec3 mill(-62, hole.heights().at({-62, 262}) + 20, 262);
    Image before = look(mill + Vec3(0, 0, -110), mill);
    for (float far = 108; far > 30; far -= 2) {
        Image now = look(mill + Vec3(0, 0, -far), mill);
        EXPECT_LT(difference(before, now).mean, 16) << far;
        before = std::move(now);
    }
    // The same hole without its mill. If the mill has faded fully at 24 feet, both holes look
    // nearly alike from there.
    HolePicture without([] {
        auto scene = sampleHole();
        scene->landmarks.clear();
        return scene;
    }());
    const Vec3 eye = mill + Vec3(0, 0, -24);
    const Image seenThrough = look(eye, mill);
    // The first hole has to leave before the other is shown, or the mill would still be drawn.
    scenery.remove(hole);
    without.showAtOnce(scenery);
    EXPECT_LT(difference(look(eye, mill), seenThrough).mean, 3);
}

TEST_F(HolePictureTest, IsTheSameToTheBitTwice) {
    Image first = look({0, 36, -150}, {0, 6, 100});
    // A look from elsewhere comes between, so anything carried over from one picture to the next
    // would show as a difference.
    look({0, 200, 0}, {0, 0, 10});
    EXPECT_EQ(look({0, 36, -150}, {0, 6, 100}).pixels, first.pixels);
    // The second proof shares nothing with the fixture's world, so size, field and eye are
    // repeated by hand and must stay equal to those used above.
    World other;
    World::Scope inside(other);
    HolePicture again(sampleHole());
    again.showAtOnce(other.part<Scenery>());
    auto target = other.part<Scenery>().device().target(180, 320);
    auto& eye = Node::create("Camera").add<Camera>();
    eye.setTarget(target);
    eye.field = 44;
    eye.node().setPosition({0, 36, -150});
    eye.node().setRotation(lookRotation(Vec3(0, 6, 100) - Vec3(0, 36, -150)));
    eye.render();
    EXPECT_EQ(target->read().pixels, first.pixels);
}

// The hole before may go later than this one comes.
TEST_F(HolePictureTest, AnEveningTakesTheSameShareOfBlueFromAllOfIt) {
    const Vec3 eye(-60, 14, 0), pond(-120, -5, 90);
    const Image usual = look(eye, pond);
    scenery.remove(hole);
    auto before = std::make_unique<HolePicture>(sampleHole());
    before->showAtOnce(scenery);
    auto scene = sampleHole();
    scene->day.gold = 1;
    HolePicture evening(scene);
    evening.showAtOnce(scenery);
    // The earlier hole goes only after the evening is shown; its going must not take the evening's
    // light along.
    before.reset();
    const Image golden = look(eye, pond);
    // The share is meant for linear light, while pixels hold gamma values: 0.70 becomes about
    // 0.85, so a blue of 200 should turn into 170.
    const float share = power(0.70f, 1 / 2.2f);
    int different = 0;
    for (int y = 0; y < usual.height; ++y)
        for (int x = 0; x < usual.width; ++x)
            different += std::abs(float(golden.at(x, y)[2]) - share * float(usual.at(x, y)[2])) > 4;
    // Of 57600 pixels fewer than 576 may be off by more than 4.
    EXPECT_LT(different, usual.width * usual.height / 100);
}

// One that is first compiled in the middle of play holds the game up.
TEST_F(HolePictureTest, TheRehearsalKnowsEachShaderOfAHoleWithAShade) {
    const auto shaders = [] {
        return std::ranges::count(LoadedThing::all(), LoadedThing::Kind::Shader,
                                  [](auto& each) { return each->kind(); });
    };
    rehearseHole(scenery);
    const auto known = shaders();
    // Softened edges and a shade are switched on only after the count, so a shader that they need
    // and the rehearsal left out would raise it.
    scenery.edges = PictureEdges::softened;
    Node::create("Ball").add<Shade>();
    look({0, 36, -150}, {0, 6, 100});
    look({0, 12, -20}, {0, 6, 10});
    EXPECT_EQ(shaders(), known);
}

TEST_F(HolePictureTest, WhatIsProjectedLiesOnTheGround) {
    const Vec3 eye(0, 120, 0), place(0, 0, 60);
    Image before = look(eye, place);
    auto& projector = Node::create("Blot").add<Projector>();
    projector.node().setPosition({0, 50, 60});
    // Looking straight down runs along the usual up, so forward is given as the second direction
    // to settle the turn.
    projector.node().setRotation(lookRotation({0, -1, 0}, forward));
    projector.flatSize = 8;
    projector.ownMaterial().setColor("color", {1, 0, 0, 1});
    Image after = look(eye, place);
    // The eye looks at the place below the projector, so the blot covers the middle pixel of the
    // 180 by 320 canvas.
    EXPECT_GT(after.at(90, 160)[0], 200);
    EXPECT_LT(after.at(90, 160)[1], 60);
    EXPECT_LT(difference(before, after).strongShare, 0.08);
    // With each layer ignored the blot must leave no trace, not even a rounding difference.
    projector.ignoredLayers = allLayers;
    EXPECT_EQ(look(eye, place).pixels, before.pixels);
}

}
