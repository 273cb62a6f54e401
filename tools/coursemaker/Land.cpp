#include "Land.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Functions.h"

namespace Game::coursemaker {

namespace {
// Around the green lies the fringe, then the fairway.
constexpr float fringeWidth = 4.5f, collarWidth = 13;
constexpr Vec2 teeHalf{11, 17};  // half of a tee's width and length

// Signed distance to a rectangle with round corners, its middle at 0.
float roundedBox(Vec2 point, Vec2 half, float corner) {
    Vec2 d{std::abs(point.x) - half.x + corner, std::abs(point.y) - half.y + corner};
    Vec2 outside{std::max(d.x, 0.0f), std::max(d.y, 0.0f)};
    return std::sqrt(outside.x * outside.x + outside.y * outside.y) + std::min(std::max(d.x, d.y), 0.0f) - corner;
}

float fairwayDistance(const std::vector<Design::Width>& widths, Way::Place place, unsigned seed) {
    std::size_t i = 1;
    while (i + 1 < widths.size() && widths[i].along < place.along) ++i;
    const auto &a = widths[i - 1], &b = widths[i];
    float t = step(a.along, b.along, place.along);
    float side = place.side - (a.side + (b.side - a.side) * t);
    float half = (a.width + (b.width - a.width) * t) * 0.5f;
    half += 7 * (noise({place.along / 70, side > 0 ? 0.5f : 9.5f}, seed) - 0.5f);
    float from = widths.front().along, to = widths.back().along;
    return roundedBox({side, place.along - (from + to) * 0.5f}, {half, (to - from) * 0.5f}, std::min(half, 26.0f));
}
}

// How a tee ends before the player, who looks over the ball at the hole. Steeply down they only see it when the ball
// lies right at the edge, and the ground breaks off there.
struct Land::TeeEdge {
    float middle;     // feet from the ball back to the tee's middle
    float rim;        // feet of level ground before the tee
    float steepness;  // feet of slope for a foot of height
    float bank;       // feet before the tee in which its own ground ends
};

float Site::rough() const { return std::min({fairway - 34, tee - 14, path - 16}); }
float Site::play() const { return std::min({fairway, green, tee}); }

Terrain Site::terrain() const {
    if (bunker < 0) return Terrain::Bunker;
    if (green < 0) return Terrain::Green;
    if (green < fringeWidth) return Terrain::Fringe;
    if (path < 0) return Terrain::Concrete;
    if (tee < 0) return Terrain::Tee;
    if (fairway < 0) return Terrain::Fairway;
    return rough() < 0 ? Terrain::RoughShallow : Terrain::RoughDeep;
}

Land::Land(const Design& design) : design(design) {
    static constexpr TeeEdge slope{12, 3, 1.75f, 14}, cliff{16.4f, 0.6f, 0.5f, 3};
    constexpr float steep = 0.15f;  // feet down to the green for a foot of way
    greenLift = design.greenHeight - greenHeight(design.greenMark);
    for (std::size_t i = 0; i < design.tees.size(); ++i) {
        const float way = glm::length(design.green.centre() - design.tees[i]);
        edges[i] = design.teeHeights[i] - design.greenHeight > steep * way ? &cliff : &slope;
    }
}

// Feet to the right of a tee's middle and ahead of it.
Vec2 Land::fromTee(Vec2 point, std::size_t tee) const {
    const Vec2 ahead = design.way.direction(0), to = point - design.tees[tee];
    return {to.x * ahead.y - to.y * ahead.x, to.x * ahead.x + to.y * ahead.y + edges[tee]->middle};
}

Site Land::site(Vec2 point) const {
    constexpr float reach = Site::reach, waterReach = Site::waterReach;
    Site site{reach, reach, reach, reach, reach, reach, 0, 0, 0, 3};
    site.water = waterReach;
    Way::Place place = design.way.nearest(point);
    site.along = place.along;
    site.side = place.side;
    site.off = place.off;
    site.green = design.green.distance(point, reach);
    for (const auto& widths : design.fairways)
        site.fairway = std::min(site.fairway, fairwayDistance(widths, place, design.seed));
    constexpr float funnel = 44;  // the fairway opens into the collar
    site.fairway = pour(site.fairway, site.green - collarWidth, funnel);
    for (const auto& bunker : design.bunkers) {
        float distance = bunker.outline.distance(point, reach);
        if (distance < site.bunker) site.bunker = distance, site.depth = bunker.depth;
    }
    site.bunker = -pour(-site.bunker, site.green - collarWidth - 2, 8);  // sand leaves the collar free
    for (const auto& water : design.water) site.water = std::min(site.water, water.distance(point, waterReach));
    // Shores are never quite round.
    if (site.water < waterReach) site.water += 22 * (noise(point / 110.0f, design.seed + 7) - 0.5f);
    for (const auto& island : design.islands) site.water = std::max(site.water, -island.distance(point, reach));
    for (std::size_t i = 0; i < design.tees.size(); ++i) {
        const Vec2 local = fromTee(point, i);
        if (std::abs(local.x) + std::abs(local.y) < 2 * reach)
            site.tee = std::min(site.tee, roundedBox(local, teeHalf, 5));
    }
    for (const auto& path : design.paths) site.path = std::min(site.path, path.distance(point, reach));
    return site;
}

// A plane with one soft tier and slight waves: flat enough for a putt to be read.
float Land::greenHeight(Vec2 point) const {
    Vec2 middle = design.green.centre();
    Vec2 ahead = design.way.direction(design.way.length());
    float turn = design.tilt * engine::degrees, sine = engine::sine(turn), cosine = engine::cosine(turn);
    Vec2 downhill{ahead.x * cosine + ahead.y * sine, ahead.y * cosine - ahead.x * sine};
    Vec2 to = point - middle;
    float along = to.x * downhill.x + to.y * downhill.y;
    float height = -0.013f * along + 0.4f * step(16, -16, along);
    return height + greenLift + 0.2f * (noise(point / 34.0f, design.seed + 5) - 0.5f) * 2;
}

// Each tee stands on a terrace of its own, right behind whose edge the ground falls into the valley: the player looks
// out over the hole. The back tee's is a headland, with room for those who watch.
float Land::terraces(Vec2 point, float valley) const {
    constexpr float edge = 15;     // feet of level ground around a tee
    constexpr Vec2 room{46, 230};  // beside and behind the back tee
    constexpr float soft = 6;      // feet in which a slope runs out into the valley
    float height = valley;
    for (std::size_t i = 0; i < design.tees.size(); ++i) {
        const float above = design.teeHeights[i] - valley;
        if (above <= 0) continue;
        const auto& [middle, rim, steepness, bank] = *edges[i];
        const Vec2 local = fromTee(point, i), more = i == 2 ? room : Vec2(0);
        const Vec2 outside{std::max(std::abs(local.x) - teeHalf.x - more.x, 0.0f),
                           std::max({local.y - teeHalf.y + edge - rim, -local.y - teeHalf.y - more.y, 0.0f})};
        const float far = std::sqrt(outside.x * outside.x + outside.y * outside.y) - edge, fall = above * steepness;
        if (far >= fall) continue;
        const float wild = 14 * (noise(point / 38.0f, design.seed + 8) - 0.5f) * step(0, 20, far);
        height = -pour(-height, -(valley - soft + (above + soft) * step(fall, 0, far + wild)), soft);
    }
    return height;
}

float Land::natural(Vec2 point, const Site& site) const {
    const unsigned seed = design.seed;
    float height = design.way.landHeight(point);
    float wild = step(60, 460, site.off);
    height += 2.4f * (noise(point / 120.0f, seed + 1) - 0.5f) + 0.9f * (noise(point / 47.0f, seed + 2) - 0.5f);
    height += wild * (30 * (noise(point / 520.0f, seed + 3) - 0.35f) + 9 * (noise(point / 170.0f, seed + 4) - 0.5f));
    for (const auto& hill : design.hills) {
        Vec2 d = point - hill.top;
        float t = (d.x * d.x + d.y * d.y) / (hill.radius * hill.radius);
        if (t < 1) height += hill.height * (1 - t) * (1 - t) * (1 - t);
    }
    // The land leans towards its lakes, but for where a green stands,
    float lean = 4 + site.water * (0.06f + 0.0005f * site.water) + 80 * step(110, 15, site.green);
    if (site.water < Site::waterReach) height = pour(height, std::max(lean, 4.0f), 8);
    // and only they go below the water.
    constexpr float lowest = 3.2f, soft = 6;
    return terraces(point, -pour(-height, -lowest, soft));
}

float Land::height(Vec2 point, const Site& site) const {
    float height = natural(point, site);

    for (std::size_t i = 0; i < design.tees.size(); ++i) {
        if (site.tee > 24) break;
        Vec2 d = point - design.tees[i];
        float near = std::sqrt(d.x * d.x + d.y * d.y);
        bool nearest = true;
        for (Vec2 other : design.tees) nearest &= glm::length(point - other) >= near - 0.001f;
        if (!nearest) continue;
        constexpr float bankBeside = 14;
        const float before = step(7, teeHalf.y, fromTee(point, i).y),
                    bank = bankBeside + (edges[i]->bank - bankBeside) * before;
        height += (design.teeHeights[i] + 0.6f - height) * step(bank, 1, site.tee);
    }

    if (site.green < 46) height += (greenHeight(point) - height) * step(46, 2, site.green);
    const float dry = height;

    // Banks sink to the water within 40 feet, or within what is left between the shore and a green or tee.
    if (site.water < 60) {
        constexpr float bank = 40, shelf = 4.9f;  // the shelf puts height 0 right on the outline
        float free = std::max(std::min(site.green, site.tee) - 3, 0.0f);
        float fromShore = site.water - shelf;
        float width = std::max(std::min(bank, fromShore + free), 1.0f);
        height = 1.1f + (height - 1.1f) * step(0, width, fromShore);
        height += (-5 - height) * step(0, -18, fromShore);
    }
    // Land in a lake is rock: it drops within 5 feet.
    for (const auto& island : design.islands) {
        float distance = island.distance(point, Site::reach);
        if (distance >= 4) continue;
        float edge = distance + 1.8f * (noise(point / 9.0f, design.seed + 6) - 0.5f);
        height += (std::max(dry, 5.5f) - height) * step(2.5f, -2.5f, edge);
    }

    if (site.bunker < 16) {
        height -= site.depth * step(0.6f, -8.5f, site.bunker);
        float lip = (site.bunker - 2.2f) / 4.2f;
        height += 0.95f * engine::exponential(-lip * lip) * step(-1, 7, site.green);
        constexpr float driest = 0.8f;  // sand never lies below the water's level
        if (site.bunker < 0) height = std::max(height, driest);
    }
    return height;
}

Vec3 Land::normal(Vec2 point, float apart) const {
    float x = height(point - Vec2(apart, 0)) - height(point + Vec2(apart, 0));
    float z = height(point - Vec2(0, apart)) - height(point + Vec2(0, apart));
    return glm::normalize(Vec3(x, 2 * apart, z));
}

}
