#include "SolidGround.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <unordered_map>

#include "Lattice.h"
#include "engine/math/Functions.h"
#include "physics/ground/Cup.h"

namespace Game::coursemaker {

namespace {

constexpr int fine = 2;              // lattice cells to a cell of the survey
constexpr int solidOuter = 4;        // as wide as the drawn ground
constexpr int farCells = 128;        // between the points outside the survey
constexpr float cupClearing = 1.6f;  // feet around a pin whose triangles are made anew

// The longest leg of a triangle, in feet.
float wantedSize(const Site& site) {
    if (site.green < 5) return 1;
    if (site.fairway < 1 || site.tee < 1 || site.bunker < 1) return 3;
    return site.off < 300 ? 8 : 16;  // nothing is played from out there
}

// The borders in the order in which one terrain lies over the next.
constexpr Terrain terrainOrder[] = {Terrain::Bunker, Terrain::Green,   Terrain::Fringe,      Terrain::Concrete,
                                    Terrain::Tee,    Terrain::Fairway, Terrain::RoughShallow};
float border(const Site& site, int which) {
    const float distances[] = {site.bunker, site.green,   site.green - 4.5f, site.path,
                               site.tee,    site.fairway, site.rough()};
    return distances[which];
}

class Cutter {
public:
    Cutter(SolidGround& ground, std::vector<std::array<float, 7>> borders)
        : ground(ground), borders(std::move(borders)) {
        for (int i = 0; i < 8; ++i) ground.meshes.push_back({terrainNames[i], {}});
    }

    // Cuts the triangle along each border that runs through it.
    void cut(std::uint32_t a, std::uint32_t b, std::uint32_t c, int which = 0) {
        for (; which < 7; ++which) {
            float da = at(a, which), db = at(b, which), dc = at(c, which);
            if (da <= 0 && db <= 0 && dc <= 0) return put(a, b, c, terrainOrder[which]);
            if (da >= 0 && db >= 0 && dc >= 0) continue;
            // One corner alone on its side, or on the border itself: turn the triangle so that it comes first.
            for (int turn = 0; turn < 3; ++turn) {
                if (da == 0) {
                    std::uint32_t m = between(b, c, which);
                    cut(a, b, m, which);
                    return cut(a, m, c, which);
                }
                if (da * db < 0 && da * dc < 0 && db != 0 && dc != 0) {
                    std::uint32_t m = between(a, b, which), n = between(a, c, which);
                    cut(a, m, n, which);
                    cut(m, b, c, which);
                    return cut(m, c, n, which);
                }
                std::uint32_t first = a;
                float distance = da;
                a = b, b = c, c = first;
                da = db, db = dc, dc = distance;
            }
        }
        put(a, b, c, Terrain::RoughDeep);
    }

private:
    float at(std::uint32_t point, int which) const { return borders[point][std::size_t(which)]; }
    void put(std::uint32_t a, std::uint32_t b, std::uint32_t c, Terrain terrain) {
        auto& corners = ground.meshes[std::size_t(terrain)].corners;
        corners.insert(corners.end(), {a, b, c});
    }

    // The point of an edge where the border crosses it; both triangles of the edge get the same one.
    std::uint32_t between(std::uint32_t a, std::uint32_t b, int which) {
        if (a > b) std::swap(a, b);
        auto [found, isNew] =
            known.try_emplace((std::uint64_t(a) << 35) | (std::uint64_t(b) << 3) | std::uint64_t(which),
                              std::uint32_t(ground.points.size()));
        if (!isNew) return found->second;
        float t = at(a, which) / (at(a, which) - at(b, which));
        ground.points.push_back(ground.points[a] + (ground.points[b] - ground.points[a]) * t);
        ground.normals.push_back(glm::normalize(ground.normals[a] + (ground.normals[b] - ground.normals[a]) * t));
        std::array<float, 7> all;
        for (std::size_t i = 0; i < 7; ++i) all[i] = borders[a][i] + (borders[b][i] - borders[a][i]) * t;
        all[std::size_t(which)] = 0;
        borders.push_back(all);
        return found->second;
    }

    SolidGround& ground;
    std::vector<std::array<float, 7>> borders;  // of each point, to each terrain
    std::unordered_map<std::uint64_t, std::uint32_t> known;
};

}

SolidGround::SolidGround(const Survey& survey) {
    constexpr int cells = Survey::cells * fine, size = cells * solidOuter, start = (size - cells) / 2;
    Lattice lattice(size);
    const float cell = survey.cell / fine;
    std::vector<std::vector<Lattice::Point>> wanted(std::size_t(cells) + 1);
    onAllCores(cells + 1, [&](int y) {
        for (int x = 0; x <= cells; ++x) {
            Lattice::Point p{x + start, y + start};
            auto [a, b] = lattice.halved(p);
            float dx = float(b.x - a.x), dy = float(b.y - a.y);
            float legs = std::sqrt((dx * dx + dy * dy) * 0.5f) * cell;
            if (legs > 1.1f * wantedSize(survey.site(x / fine, y / fine))) wanted[std::size_t(y)].push_back(p);
        }
    });
    for (const auto& row : wanted)
        for (Lattice::Point p : row) lattice.want(p);
    for (int y = farCells; y < size; y += farCells)
        for (int x = farCells; x < size; x += farCells) lattice.want({x, y});

    std::unordered_map<int, std::uint32_t> known;
    std::vector<Lattice::Point> found;
    std::vector<std::uint32_t> corners;
    lattice.each([&](const Lattice::Triangle& triangle) {
        for (Lattice::Point p : triangle) {
            auto [at, isNew] = known.try_emplace(p.y * (size + 1) + p.x, std::uint32_t(found.size()));
            if (isNew) found.push_back(p);
            corners.push_back(at->second);
        }
    });
    points.resize(found.size());
    normals.resize(found.size());
    std::vector<std::array<float, 7>> borders(found.size());
    onAllCores(int(found.size() + 255) / 256, [&](int block) {
        for (std::size_t i = std::size_t(block) * 256; i < std::min(found.size(), std::size_t(block + 1) * 256); ++i) {
            Vec2 at = survey.corner + Vec2(float(found[i].x - start), float(found[i].y - start)) * cell;
            Site site = survey.land.site(at);
            points[i] = {at.x, survey.land.height(at, site), at.y};
            normals[i] = survey.land.normal(at);
            for (int which = 0; which < 7; ++which) {
                // A border right beside a point is moved onto it, or slivers would come off.
                float distance = border(site, which);
                borders[i][std::size_t(which)] = std::abs(distance) < 0.04f ? 0 : distance;
            }
        }
    });
    Cutter cutter(*this, std::move(borders));
    for (std::size_t i = 0; i < corners.size(); i += 3) cutter.cut(corners[i], corners[i + 1], corners[i + 2]);
    int number = 0;
    for (Vec2 pin : survey.land.design.pins) openCup(++number, pin, survey.land);
    addWater();
}

// One level sheet below the whole land: it shows where a lake is dug.
void SolidGround::addWater() {
    constexpr float side = 5000;  // feet from the middle of the world
    const auto first = std::uint32_t(points.size());
    points.insert(points.end(), {{-side, 0, -side}, {-side, 0, side}, {side, 0, side}, {side, 0, -side}});
    normals.insert(normals.end(), 4, {0, 1, 0});
    meshes.push_back({"Water", {first, first + 1, first + 2, first, first + 2, first + 3}});
}

// Takes out the triangles close to the pin and joins the gap's edge to the round rim of the cup. Seen from the pin both
// run once around, so one walk around joins them.
void SolidGround::openCup(int number, Vec2 pin, const Land& land) {
    auto& corners = meshes[std::size_t(Terrain::Green)].corners;
    std::vector<std::uint32_t> kept;
    std::set<std::pair<std::uint32_t, std::uint32_t>> edges;  // of the gap; edges between two taken triangles fall out
    auto flat = [&](std::uint32_t p) { return Vec2(points[p].x, points[p].z) - pin; };
    for (std::size_t i = 0; i < corners.size(); i += 3) {
        bool isNear = false;
        for (std::size_t k = 0; k < 3; ++k) isNear |= glm::length(flat(corners[i + k])) < cupClearing;
        if (!isNear) {
            kept.insert(kept.end(), corners.begin() + std::ptrdiff_t(i), corners.begin() + std::ptrdiff_t(i) + 3);
            continue;
        }
        for (std::size_t k = 0; k < 3; ++k) {
            std::uint32_t a = corners[i + k], b = corners[i + (k + 1) % 3];
            if (!edges.erase({b, a})) edges.insert({a, b});
        }
    }
    corners = std::move(kept);

    std::vector<std::uint32_t> outside, rim;
    const std::uint32_t first = edges.begin()->first;
    for (std::uint32_t p = first; outside.empty() || p != first; p = edges.lower_bound({p, 0})->second)
        outside.push_back(p);
    constexpr int sides = 24;
    auto angle = [&](std::uint32_t p) { return engine::arcTangent2(flat(p).y, flat(p).x); };
    float start = angle(first);
    bool isLeft = flat(outside[0]).x * flat(outside[1]).y - flat(outside[0]).y * flat(outside[1]).x > 0;
    for (int i = 0; i < sides; ++i) {
        float turn = start + (isLeft ? 1.0f : -1.0f) * 2 * engine::pi * float(i) / sides;
        Vec2 at = pin + Vec2(engine::cosine(turn), engine::sine(turn)) * Cup::radius;
        rim.push_back(std::uint32_t(points.size()));
        points.push_back(land.ground(at));
        normals.push_back(land.normal(at));
    }
    // How far around a point lies from the start, 0..1.
    auto around = [&](std::uint32_t p) {
        float turn = (angle(p) - start) / (2 * engine::pi) * (isLeft ? 1.0f : -1.0f);
        return turn - std::floor(turn + 1e-4f);
    };
    for (std::size_t i = 0, k = 0; i < outside.size() || k < rim.size();) {
        std::uint32_t a = outside[i % outside.size()], b = rim[k % rim.size()];
        std::uint32_t nextA = outside[(i + 1) % outside.size()], nextB = rim[(k + 1) % rim.size()];
        float toA = i + 1 >= outside.size() ? 1 : around(nextA), toB = k + 1 >= rim.size() ? 1 : around(nextB);
        if (i < outside.size() && (k >= rim.size() || toA <= toB)) {
            corners.insert(corners.end(), {a, nextA, b});
            ++i;
        } else {
            corners.insert(corners.end(), {a, nextB, b});
            ++k;
        }
    }
    buildCup(number, rim, land.ground(pin));
}

// The lid continues the ground over a cup that is not played to: wall and lid end in the rim's own points.
void SolidGround::buildCup(int number, const std::vector<std::uint32_t>& rim, Vec3 middle) {
    const std::string ending = std::to_string(number);
    Mesh lid{"CupLid" + ending, {}}, side{"CupSide" + ending, {}}, bottom{"CupBottom" + ending, {}};
    auto add = [&](Vec3 point, Vec3 normal) {
        points.push_back(point);
        normals.push_back(normal);
        return std::uint32_t(points.size()) - 1;
    };
    const Vec3 up(0, 1, 0);
    const std::uint32_t top = add(middle, normals[rim[0]]), floor = add(middle - up * Cup::depth, up);
    std::vector<std::uint32_t> wall, foot;  // rim and foot of the wall with normals of its own
    for (std::uint32_t p : rim) {
        Vec3 inwards = middle - points[p];
        inwards.y = 0;
        wall.push_back(add(points[p], glm::normalize(inwards)));
        foot.push_back(add({points[p].x, middle.y - Cup::depth, points[p].z}, glm::normalize(inwards)));
    }
    for (std::size_t i = 0; i < rim.size(); ++i) {
        std::size_t next = (i + 1) % rim.size();
        lid.corners.insert(lid.corners.end(), {top, rim[i], rim[next]});
        bottom.corners.insert(bottom.corners.end(), {floor, foot[i], foot[next]});
        side.corners.insert(side.corners.end(), {wall[i], foot[i], wall[next], wall[next], foot[i], foot[next]});
    }
    meshes.insert(meshes.end(), {std::move(lid), std::move(side), std::move(bottom)});
}

}
