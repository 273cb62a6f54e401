/*
 * Builds all files of one hole in memory and returns them by name; writing them is left to the
 * caller. Solid ground and plants are worked out once from the survey, and places, wildlife,
 * blueprints and meshes are derived from these same results, so that they agree. The drawn ground
 * goes into one mesh file together with the plants, the solid ground into another. Two pictures of
 * the ground, one with half the points on a side, hold distances, slopes and the green's height as
 * 16-bit numbers.
 */
#include "Files.h"

#include <algorithm>
#include <cmath>

#include "Blueprint.h"
#include "DrawnGround.h"
#include "Glb.h"
#include "Places.h"
#include "SolidGround.h"
#include "Woods.h"
#include "engine/describe/Json.h"
#include "physics/course/GroundPicture.h"

namespace Game::coursemaker {

namespace {

// All tiles use the same three accessors for their points; each adds only its own stretch of the
// corner list, which becomes one primitive.
void addGround(Glb& glb, const DrawnGround& ground) {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> ways;
    for (const GroundPoint& p : ground.points)
        positions.push_back(p.position), normals.push_back(p.normal), ways.push_back(p.way);
    int position = glb.positions(positions), normal = glb.directions(normals), way = glb.pairs(ways);
    std::vector<int> tiles;
    for (const GroundTile& tile : ground.tiles)
        tiles.push_back(glb.triangles(std::span(ground.corners).subspan(tile.first, tile.count)));
    // The second texture coordinate, as the first would be a place in a picture.
    glb.mesh("Ground", {{"POSITION", position}, {"NORMAL", normal}, {"TEXCOORD_0", way}, {"TEXCOORD_1", way}}, tiles);
}

void addPlants(Glb& glb, const std::vector<Plant>& plants) {
    // Parallel lists: entry i of each belongs to plant i, so every list must get exactly one value
    // per plant.
    std::vector<Vec3> feet;
    std::vector<float> kinds, turns, scales, tints, lights;
    for (const Plant& plant : plants) {
        feet.push_back(plant.foot);
        // A golden plant keeps its kind, moved up by 100: kind 3 becomes 103. This needs kinds
        // below 100 to stay unambiguous.
        kinds.push_back(float(plant.isGolden ? 100 + int(plant.kind) : int(plant.kind)));
        turns.push_back(plant.turn);
        scales.push_back(plant.scale);
        tints.push_back(plant.tint);
        lights.push_back(plant.light);
    }
    std::vector<Glb::Attribute> values{{"POSITION", glb.positions(feet)},
                                       {"_KIND", glb.numbers(kinds)},
                                       {"_TURN", glb.numbers(turns)},
                                       {"_SCALE", glb.numbers(scales)},
                                       {"_TINT", glb.numbers(tints)}};
    // Lights are left out when all of them are exactly 1, so a file may lack this attribute.
    if (std::ranges::any_of(lights, [](float light) { return light != 1; }))
        values.push_back({"_LIGHT", glb.numbers(lights)});
    // Without indices the mesh is written as single points, one for each plant.
    glb.mesh("Plants", values, {});
}

std::string solidMesh(const SolidGround& ground) {
    Glb glb;
    constexpr std::uint32_t unknown = ~0u;
    // Maps a point of the whole ground to its number in the current mesh. Corners 7, 9, 7 give the
    // points 7 and 9 and the corners 0, 1, 0.
    std::vector<std::uint32_t> places(ground.points.size(), unknown);
    for (const auto& mesh : ground.meshes) {
        if (mesh.corners.empty()) continue;
        // Each mesh gets its own points: they are loaded one by one.
        std::vector<Vec3> points, normals;
        std::vector<std::uint32_t> corners;
        for (std::uint32_t corner : mesh.corners) {
            if (places[corner] == unknown) {
                places[corner] = std::uint32_t(points.size());
                points.push_back(ground.points[corner]);
                normals.push_back(ground.normals[corner]);
            }
            corners.push_back(places[corner]);
        }
        // Only the entries this mesh has touched are reset, which spares clearing the whole list;
        // without it the next mesh would take over numbers from this one.
        for (std::uint32_t corner : mesh.corners) places[corner] = unknown;
        glb.mesh(mesh.name, {{"POSITION", glb.positions(points)}, {"NORMAL", glb.directions(normals)}},
                 {glb.triangles(corners)});
    }
    return glb.file();
}

// Every `stride`th point of the survey; the slope of a coarser picture is that of its wider cells.
GroundPicture groundPicture(const Survey& survey, int stride) {
    GroundPicture picture;
    // The survey has points at `cells` too, but the picture ends one stride before them.
    picture.size = Survey::cells / stride;
    picture.cornerX = survey.corner.x;
    picture.cornerZ = survey.corner.y;
    picture.cell = survey.cell * float(stride);
    // Stored as a rounded multiple of the unit. Clamping comes first, so `most / unit` has to fit
    // into 16 bits.
    auto fixed = [](float value, float unit, float most) {
        return std::int16_t(std::lround(std::clamp(value, -most, most) / unit));
    };
    for (auto& layer : picture.values) layer.resize(std::size_t(picture.size) * std::size_t(picture.size));
    onAllCores(picture.size, [&](int row) {
        for (int column = 0; column < picture.size; ++column) {
            int x = column * stride, z = row * stride;
            std::size_t at = std::size_t(row) * std::size_t(picture.size) + std::size_t(column);
            // Beyond the picture its last points go on for ever: nothing may lie on them.
            const bool isBorder = row == 0 || column == 0 || row == picture.size - 1 || column == picture.size - 1;
            const Site& site = survey.site(x, z);
            // The order must be that of the picture's first six layers, as the same index picks
            // both.
            const float distances[] = {site.fairway, site.green, site.bunker, site.water, site.tee, site.path};
            for (std::size_t i = 0; i < 6; ++i)
                picture.values[i][at] =
                    fixed(isBorder ? Site::reach : distances[i], GroundPicture::distanceUnit, Site::reach);
            // At the survey's edge the difference becomes one-sided: with stride 2, x = 10 looks
            // from 8 to 12, but x = 0 from 0 to 2. Dividing by the true width keeps the slope
            // right in both cases.
            int low = std::max(x - stride, 0), high = std::min(x + stride, Survey::cells);
            int below = std::max(z - stride, 0), above = std::min(z + stride, Survey::cells);
            float slopeX = (survey.height(high, z) - survey.height(low, z)) / (float(high - low) * survey.cell);
            float slopeZ = (survey.height(x, above) - survey.height(x, below)) / (float(above - below) * survey.cell);
            picture.values[GroundPicture::SlopeX][at] = fixed(slopeX, GroundPicture::slopeUnit, 7);
            picture.values[GroundPicture::SlopeZ][at] = fixed(slopeZ, GroundPicture::slopeUnit, 7);
            constexpr float border = 12;  // feet around the green; further away zeros, which take no room
            // Heights count from the design's green height, not from 0, which keeps the numbers
            // small.
            const float overGreen = site.green < border ? survey.height(x, z) - survey.land.design.greenHeight : 0;
            picture.values[GroundPicture::Height][at] = fixed(overGreen, GroundPicture::heightUnit, 30);
        }
    });
    return picture;
}

}

std::map<std::string, std::string> makeFiles(const std::string& course, int hole, const Survey& survey) {
    // Holes below 10 get a leading zero, so hole 7 ends in "07".
    const std::string number = (hole < 10 ? "0" : "") + std::to_string(hole),
                      name = "courses/" + course + "/hole-" + number,
                      blueprint = "blueprints/Blueprints/Courses/" + course + "/Hole" + number;
    std::map<std::string, std::string> files;
    const SolidGround ground(survey);
    const std::vector<Plant> plants = plant(survey);
    const HolePlaces places = findPlaces(survey, ground, plants);
    // Follows the order of `terrainNames`. Empty meshes are passed over here as in solidMesh(), so
    // the blueprint names only terrains that the solid file contains.
    std::vector<std::string> terrains;
    for (const char* terrain : terrainNames)
        for (const auto& mesh : ground.meshes)
            if (mesh.name == terrain && !mesh.corners.empty()) terrains.push_back(terrain);
    files[blueprint + ".blueprint"] =
        holeBlueprint(name, places, findWildlife(survey, plants), terrains, survey.land.design.thrownBack);
    // A board's turn is relative to the hole's direction, so it can be placed only after
    // findPlaces(). Without boards there is no blueprint for them at all.
    std::vector<PlacedBoard> boards;
    for (const auto& board : survey.land.design.boards)
        boards.push_back({survey.land.ground(board.place), places.direction + board.turn, board.scale});
    if (!boards.empty()) files[blueprint + "Boards.blueprint"] = boardsBlueprint(name, boards);
    files[name + ".json"] = engine::writeJson(places);
    files[name + "-day.json"] = engine::writeJson(survey.land.design.day);
    Glb drawn;
    addGround(drawn, DrawnGround(survey));
    addPlants(drawn, plants);
    files["meshes/" + name + ".glb"] = drawn.file();
    // From the same `ground` that the places and the terrain list were made from.
    files["meshes/" + name + "-solid.glb"] = solidMesh(ground);
    files["pictures/" + name + "-1024.ground"] = pack(groundPicture(survey, 1));
    files["pictures/" + name + "-512.ground"] = pack(groundPicture(survey, 2));
    return files;
}

}
