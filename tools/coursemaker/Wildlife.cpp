/*
 * Picks places for birds and for the sounds of birds and water from the surveyed land and the
 * planted trees. Spots along the hole, such as the tee, the landing of a drive and the green, are
 * tried with two searches, one for the nearest crown and one for the nearest water. A search that
 * finds nothing within reach adds nothing, so a hole may have no shore or no songbird.
 */
#include "Wildlife.h"

#include "engine/math/Functions.h"
#include "presentation/course/TreeMeshes.h"

namespace Game::coursemaker {

namespace {

// The middle of the nearest tall tree's crown, if one is near enough.
std::optional<Vec3> crownNear(const std::vector<Plant>& plants, Vec2 place, float furthest) {
    constexpr float crown = 0.65f;  // of the height
    std::optional<Vec3> found;
    for (const Plant& plant : plants) {
        const float far = glm::length(Vec2(plant.foot.x, plant.foot.z) - place);
        if (plant.kind == Plant::Kind::Bush || plant.kind == Plant::Kind::Grove || far > furthest) continue;
        // The reach shrinks to the nearest tree so far, so the last one found is the nearest.
        furthest = far;
        // Cast by number: both enums must list the kinds in the same order.
        const float height = treeHeight(HoleScene::Plant::Kind(plant.kind)) * plant.scale;
        found = plant.foot + Vec3(0, crown * height, 0);
    }
    return found;
}

std::optional<Vec3> shoreNear(const Survey& survey, Vec2 place, float furthest) {
    // With cells of 1.3 feet this looks at one point in each 10.4 feet.
    constexpr int stride = 8;
    std::optional<Vec3> found;
    for (int y = 0; y <= Survey::cells; y += stride)
        for (int x = 0; x <= Survey::cells; x += stride) {
            const Vec2 at = survey.place(x, y);
            if (survey.site(x, y).water > 0 || glm::length(at - place) > furthest) continue;
            furthest = glm::length(at - place);
            found = Vec3(at.x, survey.height(x, y), at.y);
        }
    return found;
}

}

Wildlife findWildlife(const Survey& survey, const std::vector<Plant>& plants) {
    constexpr float drive = 780, flockAhead = 420, flockAbove = 62, flockAside = 95;  // feet
    constexpr float heard = 260, seen = 140, sameShore = 200;
    const Design& hole = survey.land.design;
    const Vec2 tee = hole.tees.back(), landing = hole.way.at({std::min(drive, hole.way.length()), 0});
    const Vec2 green = hole.green.centre(), ahead = hole.way.direction(0), right(ahead.y, -ahead.x);

    Wildlife life;
    const Vec2 start = tee + ahead * flockAhead - right * flockAside;
    life.flock = {Vec3(start.x, survey.land.height(tee) + flockAbove, start.y),
                  engine::arcTangent2(right.x, right.y) * engine::toDegrees};
    // Each holds along, side and above: the first circle is 468 feet out, 130 to the right and 78
    // up.
    for (const auto& [along, side, above] : {Vec3(drive * 0.6f, 130, 78), Vec3(hole.way.length(), -70, 60)}) {
        const Vec2 middle = hole.way.at({along, side});
        life.circling.push_back(survey.land.ground(middle) + Vec3(0, above, 0));
    }
    // In order of preference: the first place with a crown within 140 feet wins.
    for (Vec2 place : {landing, hole.way.at({hole.way.length() * 0.75f, 0}), green, tee})
        if (!life.treeFlock) life.treeFlock = crownNear(plants, place, seen);
    for (Vec2 place : {tee, landing, green}) {
        if (auto crown = crownNear(plants, place, heard)) life.songbirds.push_back(*crown);
        auto shore = shoreNear(survey, place, heard);
        // Reads shore without a check, so it may run only behind the test for shore in the
        // condition below.
        auto isNear = [&](const Vec3& other) { return glm::distance(other, *shore) < sameShore; };
        if (shore && std::ranges::none_of(life.shores, isNear)) life.shores.push_back(*shore);
    }
    return life;
}

}
