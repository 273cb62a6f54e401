/*
 * Reads a hole's files into one plain HoleScene and works out ground heights from its triangles.
 * The load takes ground and plants from the mesh file, outlines from the ground picture, and
 * places, sun and landmarks from JSON, and throws if a needed part is lacking, so callers get a
 * whole scene or none. GroundHeights then turns the ground into a lattice of 1024 by 1024 heights
 * once, so that asking for a height later reads four numbers and searches no triangles.
 */
#include "presentation/course/HoleScene.h"

#include "engine/describe/Json.h"
#include "engine/files/Content.h"

namespace Game {

static HoleScene::Plant plantAt(const engine::Mesh& plants, std::size_t i) {
    // A list that is missing or too short gives 0 for this plant.
    auto number = [&](const char* name) {
        auto found = plants.numbers.find(name);
        return found != plants.numbers.end() && i < found->second.size() ? found->second[i] : 0.0f;
    };
    constexpr int golden = 100;  // added to the kind
    int kind = int(number("_KIND"));
    HoleScene::Plant plant;
    // 103 is a golden Bush: 103 % 100 = 3. Kinds out of range become the nearest one, so 7 is a
    // Grove.
    plant.isGolden = kind >= golden;
    plant.kind = HoleScene::Plant::Kind(std::clamp(kind % golden, 0, int(HoleScene::Plant::Kind::Grove)));
    plant.foot = plants.points[i];
    plant.turn = number("_TURN");
    plant.scale = number("_SCALE");
    plant.tint = number("_TINT");
    // Files without this list give 0, which would make plants black; they keep the brightness 1.
    if (const float light = number("_LIGHT"); light > 0) plant.light = light;
    return plant;
}

HoleScene HoleScene::load(const engine::Content& content, const std::string& path, int points) {
    auto read = [&](const std::string& file) {
        auto data = content.read(file);
        if (!data) throw std::runtime_error(file + " is missing");
        return std::move(*data);
    };
    HoleScene scene;
    for (engine::Mesh& mesh : engine::readMeshes(read("meshes/" + path + ".glb"))) {
        if (mesh.name == "Ground")
            scene.ground = std::move(mesh);
        else if (mesh.name == "Plants")
            for (std::size_t i = 0; i < mesh.points.size(); ++i) scene.plants.push_back(plantAt(mesh, i));
    }
    const std::size_t count = scene.ground.points.size();
    // Coordinates and normals are looked up with the index of a point, so each list must be as
    // long as the points.
    if (scene.ground.corners.empty() || scene.ground.secondCoordinates.size() != count ||
        scene.ground.normals.size() != count)
        throw std::runtime_error("meshes/" + path + ".glb holds no whole ground");
    scene.picture = unpackGroundPicture(read("pictures/" + path + "-" + std::to_string(points) + ".ground"));
    const auto places = engine::readJson<HolePlaces>(read(path + ".json"));
    // The one file that may be missing: the hole then has the day's default values.
    if (const auto day = content.read(path + "-day.json")) scene.day = engine::readJson<HoleDay>(*day);
    scene.sun = places.sun;
    scene.morning = places.morning;
    scene.landmarks = places.landmarks;
    scene.tees = places.tees;
    scene.pins = places.pins;
    scene.route = places.aimerLocators;
    if (scene.tees.empty() || scene.pins.empty() || scene.route.empty() || scene.sun.y < 0.1f)
        throw std::runtime_error(path + ".json lacks tees, pins, places to aim at or the sun");
    return scene;
}

// Every triangle gives its height to the lattice points below it.
GroundHeights::GroundHeights(const HoleScene& scene)
    : corner(scene.picture.cornerX, scene.picture.cornerZ),
      cell(scene.picture.cell * float(scene.picture.size) / cells),
      heights(std::size_t(cells) * cells, 0.0f) {
    const auto& mesh = scene.ground;
    for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3) {
        Vec3 p[3];
        for (std::size_t j = 0; j < 3; ++j) {
            p[j] = mesh.points[mesh.corners[i + j]];
            p[j].x = (p[j].x - corner.x) / cell;
            p[j].z = (p[j].z - corner.y) / cell;
        }
        // Twice the area seen from above, with a sign for the winding; b and c are divided by it,
        // so either winding works. Upright triangles have none and would divide by zero.
        const float area = (p[1].x - p[0].x) * (p[2].z - p[0].z) - (p[2].x - p[0].x) * (p[1].z - p[0].z);
        if (std::abs(area) < 1e-9f) continue;
        const Vec3 low = glm::min(glm::min(p[0], p[1]), p[2]), high = glm::max(glm::max(p[0], p[1]), p[2]);
        const int fromX = std::max(int(std::ceil(low.x)), 0), toX = std::min(int(std::floor(high.x)), cells - 1);
        const int fromZ = std::max(int(std::ceil(low.z)), 0), toZ = std::min(int(std::floor(high.z)), cells - 1);
        for (int z = fromZ; z <= toZ; ++z)
            for (int x = fromX; x <= toX; ++x) {
                const float dx = float(x) - p[0].x, dz = float(z) - p[0].z;
                // Shares of the second and third corner in this point. With corners (0,0), (4,0),
                // (0,4) and the point (1,2) the area is 16, b = 4 / 16 = 0.25, c = 8 / 16 = 0.5,
                // and the first corner has the other 0.25.
                const float b = (dx * (p[2].z - p[0].z) - (p[2].x - p[0].x) * dz) / area;
                const float c = ((p[1].x - p[0].x) * dz - dx * (p[1].z - p[0].z)) / area;
                constexpr float slack = -1e-4f;  // points right on an edge belong to both
                if (b < slack || c < slack || b + c > 1 - slack) continue;
                // Where triangles overlap, the later one in the mesh counts.
                heights[std::size_t(z) * cells + std::size_t(x)] =
                    p[0].y + b * (p[1].y - p[0].y) + c * (p[2].y - p[0].y);
            }
    }
}

float GroundHeights::at(Vec2 place) const {
    // Places outside take the height at the border. The limit of 1022.999 keeps x + 1 and z + 1 at
    // 1023 or less, the last row.
    const Vec2 on = glm::clamp((place - corner) / cell, Vec2(0), Vec2(float(cells) - 1.001f));
    const int x = int(on.x), z = int(on.y);
    auto height = [&](int i, int j) { return heights[std::size_t(z + j) * cells + std::size_t(x + i)]; };
    const Vec2 t = on - Vec2(float(x), float(z));
    return glm::mix(glm::mix(height(0, 0), height(1, 0), t.x), glm::mix(height(0, 1), height(1, 1), t.x), t.y);
}

}
