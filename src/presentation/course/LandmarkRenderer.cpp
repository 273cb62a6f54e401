/*
 * Draws all landmarks of a hole, and the stones at its tees, from a single mesh in world
 * coordinates. The constructor gathers vertices, indices and parts, upload hands the mesh to the
 * graphics device and drops its own copy, and only then can draw and drawShade do their work.
 * Usually one draw call serves everything; as soon as the eye or the line to the ball comes too
 * near a part, the parts are drawn one by one with their own share of visibility.
 */
#include "presentation/course/LandmarkRenderer.h"

#include "engine/math/Functions.h"
#include "engine/picture/SceneShader.h"
#include "presentation/course/HoleShade.h"
#include "presentation/course/InTheWay.h"

namespace Game {

namespace {

constexpr std::string_view landmarkVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec3 slope;
layout(location = 2) in vec4 tint;
out vec3 place;
out vec3 normal;
out vec4 paint;
void main() {
    place = point;
    normal = slope;
    paint = tint;
    gl_Position = toClip * vec4(point, 1.0);
})";

// Rock lies in the same level bands as the ground's.
constexpr std::string_view landmarkFragment = R"(
in vec3 place;
in vec3 normal;
in vec4 paint;
out vec4 color;
#ifdef FADING
uniform float left;
#else
const float left = 1.0;
#endif
void main() {
    if (eyeAhead.w > 0.5 && place.y < water.x) discard;
    vec3 surface = paint.rgb;
    if (paint.w > 0.5) {
        vec2 wall = vec2(place.x + place.z, place.y);
        float level = texture(noise, wall / vec2(190.0, 34.0)).r, grain = texture(noise, wall / vec2(60.0, 13.0)).g - 0.5;
        surface = mix(#AE9C98, #DCCAB6, smoothstep(0.34, 0.66, level)) * (1.0 + 0.3 * grain);
    }
    vec3 facing = normalize(normal);
    float lit = max(dot(facing, sun.xyz), 0.0), open = 0.78 + 0.22 * facing.y;
    // Walls face a low sun more than the ground does, and the meadow throws some of its light back at them.
    vec3 result = surface * (skylight * open * 1.15 + sunlight * (0.30 + 0.15 * paint.w + 0.95 * lit));
    color = vec4(shown(hazed(result, place)), left);
})";

}

LandmarkRenderer::LandmarkRenderer(const HoleScene& scene, const GroundHeights& heights) {
    for (const Landmark& landmark : scene.landmarks)
        add(landmarkMesh(landmark.kind), landmark.place, landmark.turn, landmark.scale);
    if (!scene.rails) addTeeStones(scene, heights);
    for (const Part& part : parts) low = glm::min(low, part.low), high = glm::max(high, part.high);
    // Kept apart because upload empties the indices; at 0 the other methods do nothing.
    count = int(indices.size());
}

// Every mesh has to name 0 among its parts: that opens the first Part, and without it parts.back()
// would belong to the landmark before, or to none.
void LandmarkRenderer::add(const LandmarkMesh& mesh, const Vec3& place, float angle, float scale) {
    const Quat turn = rotation(angle, up);
    const auto first = std::uint32_t(vertices.size());
    // One scale for all axes leaves directions as they are, so normals are only turned.
    for (const LandmarkVertex& point : mesh.points)
        vertices.push_back({place + turn * point.place * scale, turn * point.normal, Vec4(point.color, point.isRock)});
    for (std::size_t i = 0; i < mesh.corners.size(); ++i) {
        if (std::ranges::count(mesh.parts, i)) parts.push_back({.first = int(indices.size())});
        // Widened to 32 bits, since the landmarks together may pass the 65536 points that one mesh
        // can have.
        indices.push_back(first + mesh.corners[i]);
        Part& part = parts.back();
        part.low = glm::min(part.low, vertices[indices.back()].place);
        part.high = glm::max(part.high, vertices[indices.back()].place);
        ++part.count;
    }
}

// Two stones for each tee, 5.5 feet to either side of the line toward the first point of the
// route. Without a route there is no such direction and none are set.
void LandmarkRenderer::addTeeStones(const HoleScene& scene, const GroundHeights& heights) {
    constexpr float furthest = 4, beside = 5.5f, lower = 0.2f;  // feet from where one tees up, and below it
    constexpr float border = 0.8f;                              // that is as level beyond a stone
    if (scene.route.empty()) return;
    const LandmarkMesh stone = teeStoneMesh();
    for (const Vec3& tee : scene.tees) {
        const Vec3 way = normalized(projectOnPlane(scene.route.front() - tee, up));
        auto place = [&](float ahead, float side) {
            const Vec3 at = tee + way * ahead + Vec3(way.z, 0, -way.x) * side;
            return Vec3(at.x, heights.at({at.x, at.z}), at.z);
        };
        // Before the ball, as far as the ground is level there: on a cliff one tees up at its very edge.
        float ahead = furthest;
        // Reads `ahead` anew on each call, so the loop below tests the place it has just moved to.
        // Only ground that falls away counts against it; higher ground passes.
        const auto isLevel = [&](float side) { return place(ahead + border, side).y > tee.y - lower; };
        while (ahead > 0 && !(isLevel(-beside) && isLevel(beside))) ahead -= 0.5f;
        for (const float side : {-beside, beside}) add(stone, place(ahead, side), 0, 1);
    }
}

// To be called once, before the first draw, as the mesh is gone afterwards. The parts stay,
// because draw goes on choosing among them.
void LandmarkRenderer::upload(Scenery& scenery) {
    if (!count) return;
    GraphicsDevice& device = scenery.device();
    program = device.program("landmark", sceneShader(landmarkVertex), sceneShader(landmarkFragment));
    // The same shaders, with `left` as a uniform in place of the constant 1.
    fading = device.program("landmark", sceneShader(landmarkVertex), sceneShader(landmarkFragment), {"FADING"});
    depth = device.program("landmark shade", sceneShader(landmarkVertex), sceneShader(sunDepthFragment));
    geometry = device.geometry(
        {{device.buffer(GpuBuffer::Use::Vertices, vertices), sizeof(Vertex), {{0, 3, 0}, {1, 3, 12}, {2, 4, 24}}}},
        device.buffer(GpuBuffer::Use::Indices, indices), Geometry::Index::Long);
    vertices = {};
    indices = {};
}

// At most 1, and 0 or less when nothing is to be seen. A part 40 feet wide vanishes at 14 feet
// from its box, is half there at 28 and whole from 14 + 1.4 * 20 = 42 on. Standing before the ball
// alone never takes it below 0.2.
float LandmarkRenderer::leftOf(const Part& part, const View& view, const std::optional<Vec3>& ball) const {
    constexpr float leastRoom = 14, mostRoom = 32;  // feet
    const Vec3 middle = (part.low + part.high) * 0.5f, size = part.high - part.low;
    const float radius = std::max(size.x, size.z) / 2;
    // Distance to the nearest point of the box, 0 inside it.
    const float away = glm::length(glm::clamp(view.eye, part.low, part.high) - view.eye);
    const float left = (away - leastRoom) / std::min(1.4f * radius, mostRoom);
    const Vec3 foot(middle.x, part.low.y, middle.z);
    return std::min(left, ball ? leftBefore(*ball, view.eye, foot, size.y, radius) : 1.0f);
}

void LandmarkRenderer::draw(const View& view, const std::optional<Vec3>& ball, DrawList& list) {
    if (!count || !view.sees(low, high)) return;
    DrawItem item;
    item.geometry = geometry.get();
    item.program = program.get();
    item.count = count;
    item.distance = glm::length(glm::clamp(view.eye, low, high) - view.eye);
    const bool isPicture = view.purpose == View::Purpose::Picture;
    // Only pictures fade landmarks; other views take them whole and leave by the single draw
    // below.
    auto left = [&](const Part& part) { return isPicture ? leftOf(part, view, ball) : 1; };
    if (std::ranges::all_of(parts, [&](const Part& part) { return left(part) >= 1; })) return list.add(item);
    for (Part& part : parts) {
        const float share = left(part);
        if (share <= 0) continue;
        // The item keeps a pointer to these values, so they live in the part and not in this loop.
        part.values.set("left", share);
        item.first = part.first;
        item.count = part.count;
        item.values[0] = &part.values;
        item.program = share < 1 ? fading.get() : program.get();
        // drawFaint takes its item by value, so the queue and blending it sets don't carry over to
        // the next part.
        if (share < 1)
            drawFaint(item, list);
        else
            list.add(item);
    }
}

// A landmark that fades in the picture still throws its whole shade.
void LandmarkRenderer::drawShade(GraphicsDevice& device) {
    if (count) device.draw(*geometry, *depth, sunDepthState, 0, count);
}

}
