/*
 * Builds a small made-up hole and draws it twice into a target of 64 by 64 points, so that its
 * shaders are met before a real hole needs them. The scene goes the usual way through HolePicture,
 * and then marks and ball traces of many kinds are added to it. Four more shaders are made ready
 * by name. The atmosphere is put back at the end, and the hole leaves the scenery when the
 * function returns.
 */
#include "presentation/course/HolePicture.h"

#include "engine/math/Functions.h"
#include "engine/picture/Material.h"

namespace Game {

// Flat, with water on one side, a path on the other, and land beyond its picture. With a plant of each kind, and a tree
// that fades because the eye is near.
static std::shared_ptr<const HoleScene> tinyHole() {
    auto scene = std::make_shared<HoleScene>();
    constexpr int points = 64;
    constexpr float cell = 4, half = cell * points / 2, shore = 40;
    GroundPicture& picture = scene->picture;
    picture.size = points;
    picture.cell = cell;
    picture.cornerX = picture.cornerZ = -half;
    for (auto& layer : picture.values) layer.resize(points * points);
    for (GroundPicture::Layer layer : {GroundPicture::Bunker, GroundPicture::Path})
        std::ranges::fill(picture.values[layer], std::int16_t(half / GroundPicture::distanceUnit));
    // Layers hold distances from an outline, below zero inside it. At x = 100 the water has 40 -
    // 100 = -60 feet, at x = 0 it has 40; the fairway lies beyond x = -60.
    for (int i = 0; i < points * points; ++i) {
        const float x = float(i % points) * cell - half;
        picture.values[GroundPicture::Fairway][std::size_t(i)] = std::int16_t((x + 60) / GroundPicture::distanceUnit);
        picture.values[GroundPicture::Water][std::size_t(i)] = std::int16_t((shore - x) / GroundPicture::distanceUnit);
        if (x < 0) picture.values[GroundPicture::Path][std::size_t(i)] = 0;
    }
    Mesh& ground = scene->ground;
    // Four pairs of points, at -256, -128, 0 and 128, make three tiles of two triangles. The first
    // tile lies outside the picture, which begins at -128.
    for (const float x : {-2 * half, -half, 0.0f, half}) {
        ground.points.insert(ground.points.end(), {{x, -4 * x / half, -half}, {x, -4 * x / half, half}});
        const auto next = std::uint32_t(ground.points.size());
        if (x == half) break;
        ground.parts.push_back({std::uint32_t(ground.corners.size()), 6});
        // next and next + 1 are points that the following round adds. The last pair breaks off
        // above, so no corner points past the end.
        ground.corners.insert(ground.corners.end(), {next - 2, next - 1, next + 1, next - 2, next + 1, next});
    }
    ground.normals.resize(ground.points.size(), up);
    ground.secondCoordinates.resize(ground.points.size());
    // Counts up to Grove, so a kind added after it would be missed here.
    for (int kind = 0; kind <= int(HoleScene::Plant::Kind::Grove); ++kind)
        scene->plants.push_back({HoleScene::Plant::Kind(kind), {float(kind) * 12 - 60, 3, 60}});
    scene->plants.push_back({HoleScene::Plant::Kind::Lime, {0, 0, -27}});
    scene->landmarks = {{Landmark::Kind::Pavilion, {-40, 3, 60}}};
    return scene;
}

void rehearseHole(Scenery& scenery) {
    // Showing the hole overwrites sun, water height, haze and sky, which the real scenery still
    // needs.
    const Atmosphere before = scenery.atmosphere;
    HolePicture hole(tinyHole());
    hole.showAtOnce(scenery);
    const Vec3 place(0, 0, 20);
    // Each kind of mark is set, if only with made-up places, since one left empty would give
    // nothing to draw.
    hole.marks.balls = {{place}};
    hole.marks.cup = place;
    hole.marks.aim = GroundMarks::Aim{place};
    hole.marks.way = GroundMarks::Way{{place, place + 5.0f}};
    hole.marks.grip = GroundMarks::Grip{place};
    hole.marks.limit = GroundMarks::Limit{place - 10.0f, place, 5};
    hole.marks.putt = GroundMarks::Putt{place - 10.0f, place};
    using Line = BallTraces::Line;
    BallTraces traces(scenery.world);
    traces.dents = {{place}};
    traces.lines = {{Line::Kind::dew, {place, place + 5.0f}}, {Line::Kind::sand, {place, place + 5.0f}}};
    auto canvas = scenery.device().target(64, 64);
    for (const Vec3& eye : {Vec3(0, 20, -60), Vec3(0, 4, 10)})  // the second one is near enough to see blades
        scenery.draw(View::perspective(eye, lookRotation(place - eye), 50, 64, 64), canvas.get());
    // What the finished picture goes through, and what throws the shade of flag and ball.
    for (const char* shader : {"outline", "projector", "picture", "smoothed"}) {
        Material last;
        last.shader = shader;
        scenery.makeReady(last);
    }
    scenery.atmosphere = before;
}

}
