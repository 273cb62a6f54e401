// The ground, the woods and the ground's picture of a lawn.
#include <algorithm>

#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "presentation/course/Lawn.h"
#include "presentation/course/TreeMeshes.h"

namespace Game {

namespace {

constexpr float pictureSide = 128;  // feet: as fine as rails need it
constexpr float flatBeside = 14;    // feet around the lawn, then the land rises
constexpr float pathHalf = 1.7f;    // feet
constexpr float far = 300;          // from outlines that there are none of
constexpr float exactUntil = 3;     // feet beside a lane

// Level at both ends, so the land begins to rise without a crease. A quarter of the way gives
// 0.0625 * 2.5 = 0.16, half gives 0.5.
float smooth(float from, float to, float value) {
    const float t = glm::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

float toPiece(Vec2 place, Vec2 a, Vec2 b) {
    const Vec2 way = b - a, from = place - a;
    // Held to 0 to 1, so beyond an end the distance is that to the end itself. The least divisor
    // covers a piece whose ends coincide: the share is then 0.
    const float share = glm::clamp(glm::dot(from, way) / std::max(glm::dot(way, way), 1e-6f), 0.0f, 1.0f);
    return glm::length(from - way * share);
}

// Signed feet to an outline, negative inside. Exact only near it.
struct Outline {
    // Not owned: the points must outlive the outline.
    const std::vector<Vec2>& points;
    Vec2 low{1e9f}, high{-1e9f};

    explicit Outline(const std::vector<Vec2>& points) : points(points) {
        for (Vec2 point : points) low = glm::min(low, point), high = glm::max(high, point);
    }
    float operator()(Vec2 place) const {
        // The distance to the box around the outline is never more than the true one. Farther off
        // than exactUntil it is good enough and saves the walk round all edges, and any result up
        // to exactUntil is still exact.
        const float beside = glm::length(place - glm::clamp(place, low, high));
        if (beside > exactUntil) return beside;
        float nearest = 1e9f;
        bool isInside = false;
        for (std::size_t i = 0; i < points.size(); ++i) {
            const Vec2 a = points[i], b = points[(i + 1) % points.size()];
            nearest = std::min(nearest, toPiece(place, a, b));
            // Counts the edges that a line from the place towards greater x crosses; an odd number
            // means inside. An edge of constant y fails the first test, so there is no division by
            // 0, and a corner right on the line is not counted twice in passing.
            if ((a.y > place.y) != (b.y > place.y) && place.x < a.x + (b.x - a.x) * (place.y - a.y) / (b.y - a.y))
                isInside = !isInside;
        }
        return isInside ? -nearest : nearest;
    }
};

}

// Low hills, a little uneven, that hide where the land ends.
float LawnScene::heightAt(Vec2 place) const {
    const Vec2 from = place - Vec2(middle.x, middle.z);
    // With a radius of 30 all is level up to 44 feet from the middle, so lawn and lanes lie flat.
    const float away = glm::length(from) - plan.radius - flatBeside;
    if (away <= 0) return middle.y;
    // The waves stay between 0.24 and 1, so the land never sinks below the lawn and rises by 17
    // feet at most. At 190 feet beyond the level part it is 8.5 feet times the waves.
    const float rise = 17 * smooth(0, 380, away),
                waves = 0.62f + 0.38f * sine(from.x * 0.0113f + 1.3f) * cosine(from.y * 0.0097f);
    return middle.y + rise * waves;
}

// Rings of triangles, wider and wider, in eight tiles; then the felt, in one.
void LawnScene::addGround(Mesh& ground) const {
    constexpr std::uint32_t tiles = 8, perTile = 8, sides = tiles * perTile;
    const float radii[] = {10, 20, 30, 38, 46, 54, 64, 78, 96, 120, 150, 190, 240, 300, 380, 480, 610, 780, 1000};
    constexpr float beside = 1;
    auto add = [&](Vec2 place) {
        // The difference in height between a foot ahead and a foot behind, over those two feet.
        auto slope = [&](Vec2 way) { return (heightAt(place + way) - heightAt(place - way)) / (2 * beside); };
        ground.points.push_back({place.x, heightAt(place), place.y});
        ground.normals.push_back(normalized(Vec3(-slope({beside, 0}), 1, -slope({0, beside}))));
        // Along z first, then x, in the same order as the ways of a lane.
        ground.secondCoordinates.push_back({place.y - middle.z, place.x - middle.x});
    };
    const Vec2 centre(middle.x, middle.z);
    // The middle is point 0, so ring r, counted from 0, begins at 1 + r * sides. The corners below
    // rely on this order.
    add(centre);
    for (float radius : radii)
        for (std::uint32_t side = 0; side < sides; ++side) {
            const float angle = 2 * pi * float(side) / float(sides);
            add(centre + Vec2(sine(angle), cosine(angle)) * radius);
        }
    for (std::uint32_t tile = 0; tile < tiles; ++tile) {
        const auto first = std::uint32_t(ground.corners.size());
        for (std::uint32_t side = tile * perTile; side < (tile + 1) * perTile; ++side) {
            // The last side joins on to the first, across the end of the last tile.
            const std::uint32_t next = (side + 1) % sides;
            ground.corners.insert(ground.corners.end(), {0, 1 + side, 1 + next});
            for (std::uint32_t ring = 1; ring < std::size(radii); ++ring) {
                const std::uint32_t in = 1 + (ring - 1) * sides, out = in + sides;
                ground.corners.insert(ground.corners.end(),
                                      {in + side, out + side, out + next, in + side, out + next, in + next});
            }
        }
        ground.parts.push_back({first, std::uint32_t(ground.corners.size()) - first});
    }
    for (const Lane& lane : lanes) {
        // Each lane becomes a part of its own after the eight tiles. Its corners count from its
        // own first point, so `base` must be taken before the points go in.
        const auto first = std::uint32_t(ground.corners.size()), base = std::uint32_t(ground.points.size());
        ground.points.insert(ground.points.end(), lane.points.begin(), lane.points.end());
        ground.normals.insert(ground.normals.end(), lane.normals.begin(), lane.normals.end());
        ground.secondCoordinates.insert(ground.secondCoordinates.end(), lane.ways.begin(), lane.ways.end());
        for (std::uint32_t corner : lane.corners) ground.corners.push_back(base + corner);
        ground.parts.push_back({first, std::uint32_t(ground.corners.size()) - first});
    }
    ground.measure();
}

void LawnScene::addPlants(HoleScene& scene) const {
    constexpr int tries = 12;
    // The same seed gives the same woods. Each try draws its numbers in a fixed order, so one more
    // draw, or a change to an early grove, moves the plants that come after it.
    Random random{std::uint64_t(plan.seed)};
    for (const auto& grove : plan.groves)
        for (int i = 0; i < grove.number * tries && grove.number > 0; ++i) {
            const float angle = random.between(grove.from, grove.to) * degrees;
            // Drawn between the squares and then rooted, so that plants stand equally dense near
            // and far. From 60 to 120 feet the middle draw, 9000, gives 95 feet, not 90. The small
            // addition keeps the range from being empty when both are equal.
            const float inner = grove.near * grove.near, outer = grove.far * grove.far;
            const Vec2 place = Vec2(middle.x, middle.z) +
                               Vec2(sine(angle), cosine(angle)) * std::sqrt(random.between(inner, outer + 0.01f));
            const float scale = grove.scale * random.between(0.85f, 1.2f), turn = random.between(0.0f, 360.0f),
                        tint = glm::clamp(grove.tint + random.between(-0.3f, 0.3f), -1.0f, 1.0f);
            const float room = treeRadius(grove.kind) * scale;
            const bool isFree = std::ranges::none_of(scene.plants, [&](const HoleScene::Plant& other) {
                // Crowns may overlap by a quarter: two of 10 feet need 15 feet between them.
                // Plants of earlier groves count too, so those have the first choice of room.
                const float apart = 0.75f * (room + treeRadius(other.kind) * other.scale);
                return glm::distance(place, Vec2(other.foot.x, other.foot.z)) < apart;
            });
            if (!isFree) continue;
            scene.plants.push_back(
                {grove.kind, {place.x, heightAt(place) - 0.1f, place.y}, turn, scale, tint, grove.isGolden});
            // `i` counts tries, twelve for each plant. A success at try 3 adds 8, and the loop's
            // own step then leads to 12, the first try of the next plant. A plant that finds no
            // room in its twelve tries is left out.
            i += tries - i % tries - 1;  // on to the next one
        }
}

GroundPicture LawnScene::picture(int points) const {
    GroundPicture picture;
    picture.size = points;
    // With 512 points a cell is a quarter of a foot. The picture is centred on the lawn.
    picture.cell = pictureSide / float(points);
    picture.cornerX = middle.x - pictureSide / 2, picture.cornerZ = middle.z - pictureSide / 2;
    for (auto& layer : picture.values) layer.resize(std::size_t(points) * std::size_t(points));
    std::vector<Outline> felt;
    for (const Lane& lane : lanes) felt.emplace_back(lane.outline);
    for (int z = 0; z < points; ++z)
        for (int x = 0; x < points; ++x) {
            const Vec2 place = Vec2(picture.cornerX, picture.cornerZ) + Vec2(float(x), float(z)) * picture.cell;
            auto put = [&](GroundPicture::Layer layer, float value, float unit) {
                // Row by row along z, in whole units: anything finer than one unit is rounded
                // away.
                picture.values[layer][std::size_t(z) * std::size_t(points) + std::size_t(x)] =
                    std::int16_t(std::lround(value / unit));
            };
            float green = far, path = far;
            // Begins at `far`, which stays if there are no lanes. The nearest felt counts,
            // negative inside it.
            for (const Outline& outline : felt) green = std::min(green, outline(place));
            // A path needs two places at least; with fewer, the layer stays at `far`. Taking off
            // half the width makes the distance negative on the path.
            for (std::size_t i = 0; i + 1 < plan.path.size(); ++i)
                path = std::min(
                    path, toPiece(place, {plan.path[i].x, plan.path[i].z}, {plan.path[i + 1].x, plan.path[i + 1].z}) -
                              pathHalf);
            put(GroundPicture::Green, green, GroundPicture::distanceUnit);
            put(GroundPicture::Path, path, GroundPicture::distanceUnit);
            // The mown circle is told as a tee, negative inside.
            put(GroundPicture::Tee, glm::distance(place, Vec2(middle.x, middle.z)) - plan.radius,
                GroundPicture::distanceUnit);
            for (auto layer : {GroundPicture::Fairway, GroundPicture::Bunker, GroundPicture::Water})
                put(layer, far, GroundPicture::distanceUnit);
        }
    return picture;
}

HoleScene LawnScene::make(int points) const {
    HoleScene scene;
    addGround(scene.ground);
    scene.picture = picture(points);
    addPlants(scene);
    scene.sun = sun;
    // The land never goes below middle.y, so this level stays hidden under it.
    scene.waterHeight = middle.y - 40;  // there is none
    scene.morning = plan.morning;
    scene.landmarks = plan.landmarks;
    // The plan gives a landmark's height over the ground. Only the scene's copy is raised, so
    // `make` can be called again.
    for (Landmark& landmark : scene.landmarks) landmark.place.y += heightAt({landmark.place.x, landmark.place.z});
    scene.rails = Vec3(MiniGolfLane::railWidth, MiniGolfLane::railHeight, MiniGolfLane::overLawn);
    return scene;
}

}
