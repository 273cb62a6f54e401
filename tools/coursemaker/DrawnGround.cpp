/*
 * Turns the survey into triangles for drawing, small where an error would show and large
 * elsewhere. Each candidate point of the lattice is compared with the middle of the edge it would
 * split, and those that differ too much are asked for. The lattice then yields triangles, whose
 * corners become numbered points without doubles and whose middles decide the tile they belong to.
 * Choosing and measuring points run on all cores; the steps that share the lattice or the lists
 * run one after another.
 */
#include "DrawnGround.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>

#include "Lattice.h"

namespace Game::coursemaker {

namespace {
constexpr int outer = 4;       // the ground is this many times as wide as the survey
constexpr int farStep = 16;    // cells between the points that are looked at outside the survey
constexpr int tileCells = 86;  // some 137 feet

// How far the drawn ground may lie from the true one, in feet.
float allowedError(const Site& site) {
    // The first match counts, so the order matters: a bunker's edge beside a green gets 0.05 feet,
    // not 0.14, and ground well under water may be 2 feet off whatever lies near.
    if (site.water < -12) return 2;
    if (site.green < 6 || site.tee < 3) return 0.05f;
    if (std::abs(site.bunker) < 10) return 0.14f;
    return site.play() < 50 || site.water < 8 ? 0.35f : 1.1f;
}
}

DrawnGround::DrawnGround(const Survey& survey) {
    constexpr int cells = Survey::cells, border = cells * (outer - 1) / 2;
    Lattice lattice(cells * outer);
    auto place = [&](Lattice::Point p) { return survey.place(p.x - border, p.y - border); };
    auto inside = [&](Lattice::Point p) {
        return p.x >= border && p.y >= border && p.x <= border + cells && p.y <= border + cells;
    };
    auto site = [&](Lattice::Point p) {
        return inside(p) ? survey.site(p.x - border, p.y - border) : survey.land.site(place(p));
    };
    auto height = [&](Lattice::Point p) {
        return inside(p) ? survey.height(p.x - border, p.y - border) : survey.land.height(place(p));
    };
    auto isWanted = [&](Lattice::Point p) {
        auto [a, b] = lattice.halved(p);
        Site here = site(p);
        // What is hundreds of feet away may be coarser still.
        float allowed = allowedError(here) + std::max(here.off - 420, 0.0f) * 0.005f;
        // With `off` at 620 the excess of 200 adds a foot, so open land may be 2.1 feet wrong
        // instead of 1.1.
        if (std::abs(height(p) - (height(a) + height(b)) * 0.5f) > allowed) return true;
        if (here.play() > 2) return false;
        // The height lines of a putt must not show the triangles.
        constexpr float longestOnGreen = 9.5f;
        if (here.green < 0 && glm::length(place(a) - place(b)) > longestOnGreen) return true;
        // Stripes must bend with the hole.
        constexpr float allowedBend = 1.5f;
        // Along and side are blended linearly over a triangle, so their error in the middle of the
        // edge is limited just like that of the height.
        Site from = site(a), to = site(b);
        return std::abs(here.along - (from.along + to.along) * 0.5f) +
                   std::abs(here.side - (from.side + to.side) * 0.5f) >
               allowedBend;
    };
    // Each row has a list of its own, so the threads need no lock; the shared lattice gets the
    // points afterwards, in row order.
    std::vector<std::vector<Lattice::Point>> wanted(std::size_t(lattice.size()) + 1);
    onAllCores(lattice.size() + 1, [&](int y) {
        for (int x = 0; x <= lattice.size(); ++x) {
            Lattice::Point p{x, y};
            // The lattice's four corners are the middle of no edge, so there is nothing to compare
            // them with.
            bool corner = x % lattice.size() == 0 && y % lattice.size() == 0;
            if (corner || (!inside(p) && (x % farStep || y % farStep))) continue;
            if (isWanted(p)) wanted[std::size_t(y)].push_back(p);
        }
    });
    for (const auto& row : wanted)
        for (Lattice::Point p : row) lattice.want(p);

    std::unordered_map<int, std::uint32_t> known;
    std::vector<Lattice::Point> found;
    std::map<std::pair<int, int>, std::vector<std::uint32_t>> sorted;
    lattice.each([&](const Lattice::Triangle& triangle) {
        // Outside the survey tiles are eight times as wide.
        Lattice::Point middle{(triangle[0].x + triangle[1].x + triangle[2].x) / 3,
                              (triangle[0].y + triangle[1].y + triangle[2].y) / 3};
        // Rounded down to the tile's first cell: a middle at 1000 belongs to the tile at 946
        // inside the survey, and to the one at 688 outside.
        int size = inside(middle) ? tileCells : tileCells * 8;
        auto& tile = sorted[{(middle.y / size) * size, (middle.x / size) * size}];
        for (int i : {0, 1, 2}) {
            Lattice::Point p = triangle[std::size_t(i)];
            // Row times row length plus column is unique for each point, so triangles that meet
            // share one index into `found`, and later into `points`.
            auto [at, isNew] = known.try_emplace(p.y * (lattice.size() + 1) + p.x, std::uint32_t(found.size()));
            if (isNew) found.push_back(p);
            tile.push_back(at->second);
        }
    });
    points.resize(found.size());
    onAllCores(int(found.size() + 255) / 256, [&](int block) {
        // Blocks of 256 points, the last one cut short: 600 points make 3 blocks. Each writes only
        // its own places in `points`, which has its full size by now.
        for (std::size_t i = std::size_t(block) * 256; i < std::min(found.size(), std::size_t(block + 1) * 256); ++i) {
            Lattice::Point p = found[i];
            Site here = site(p);
            Vec2 at = place(p);
            points[i] = {{at.x, height(p), at.y},
                         survey.land.normal(at, survey.cell),
                         {survey.land.design.way.length() - here.along, here.side}};
        }
    });
    for (const auto& [where, list] : sorted) {
        // A triangle may reach beyond its tile's square, so the box is taken from the corners
        // themselves. A list is never empty, as it is created together with its first triangle.
        GroundTile tile{points[list[0]].position, points[list[0]].position, std::uint32_t(corners.size()),
                        std::uint32_t(list.size())};
        for (std::uint32_t corner : list) {
            tile.low = glm::min(tile.low, points[corner].position);
            tile.high = glm::max(tile.high, points[corner].position);
        }
        corners.insert(corners.end(), list.begin(), list.end());
        tiles.push_back(tile);
    }
}

}
