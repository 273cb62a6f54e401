#include "Borders.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

namespace Game::coursemaker {

namespace {

constexpr int stride = 2;  // cells of the survey between the points that are looked at

float distanceToSegment(Vec2 p, Vec2 a, Vec2 b) {
    Vec2 along = b - a, to = p - a;
    float length = glm::dot(along, along);
    float t = length > 0 ? std::clamp(glm::dot(to, along) / length, 0.0f, 1.0f) : 0;
    return glm::length(to - along * t);
}

// Keeps the corner that lies furthest from the line between two kept ones, as long as it matters.
void simplify(const Polygon& all, std::size_t first, std::size_t last, float tolerance, std::vector<bool>& kept) {
    float worst = tolerance;
    std::size_t at = 0;
    for (std::size_t i = first + 1; i < last; ++i) {
        float distance = distanceToSegment(all[i], all[first], all[last % all.size()]);
        if (distance > worst) worst = distance, at = i;
    }
    if (!at) return;
    kept[at] = true;
    simplify(all, first, at, tolerance, kept);
    simplify(all, at, last, tolerance, kept);
}

Polygon simplified(const Polygon& all, float tolerance) {
    std::vector<bool> kept(all.size(), false);
    kept[0] = kept[all.size() / 2] = true;
    simplify(all, 0, all.size() / 2, tolerance, kept);
    simplify(all, all.size() / 2, all.size(), tolerance, kept);
    Polygon few;
    for (std::size_t i = 0; i < all.size(); ++i)
        if (kept[i]) few.push_back(all[i]);
    return few;
}

float area(const Polygon& all) {
    float sum = 0;
    for (std::size_t i = 0; i < all.size(); ++i) {
        Vec2 a = all[i], b = all[(i + 1) % all.size()];
        sum += a.x * b.y - a.y * b.x;
    }
    return sum * 0.5f;
}

// Pieces of outline, each from one edge of a mesh or grid to another, joined end to end.
class Pieces {
public:
    using Edge = std::pair<std::uint32_t, std::uint32_t>;

    void add(Edge from, Vec2 start, Edge to, Vec2 end) {
        next[from] = to;
        places[from] = start;
        places[to] = end;
    }
    // With as few corners as keep within `tolerance` feet.
    std::vector<Polygon> join(float tolerance) {
        std::vector<Polygon> all;
        while (!next.empty()) {
            Polygon loop;
            for (Edge edge = next.begin()->first; next.count(edge);) {
                loop.push_back(places[edge]);
                Edge following = next[edge];
                next.erase(edge);
                edge = following;
            }
            if (loop.size() > 3) all.push_back(simplified(loop, tolerance));
        }
        return all;
    }

private:
    std::map<Edge, Edge> next;
    std::map<Edge, Vec2> places;
};

// The outlines around all places where the value is below 0. `value` is asked at the points of the survey.
// Each square of four points gives up to two pieces, the inside to their left.
std::vector<Polygon> outlines(const Survey& survey, const std::function<float(int x, int y)>& value) {
    constexpr int count = Survey::cells / stride;
    // The survey's own border counts as outside, so that every outline closes.
    auto at = [&](int x, int y) {
        if (x <= 0 || y <= 0 || x >= count || y >= count) return std::max(value(x * stride, y * stride), 0.01f);
        float v = value(x * stride, y * stride);
        return v == 0 ? 0.001f : v;
    };
    Pieces pieces;
    std::vector<float> row(count + 1), above(count + 1);
    for (int x = 0; x <= count; ++x) above[std::size_t(x)] = at(x, 0);
    for (int y = 0; y < count; ++y) {
        std::swap(row, above);
        for (int x = 0; x <= count; ++x) above[std::size_t(x)] = at(x, y + 1);
        for (int x = 0; x < count; ++x) {
            const float corner[4] = {row[std::size_t(x)], row[std::size_t(x) + 1], above[std::size_t(x) + 1],
                                     above[std::size_t(x)]};
            const int px[4] = {x, x + 1, x + 1, x}, py[4] = {y, y, y + 1, y + 1};
            const auto number = std::uint32_t(y * (count + 1) + x);
            // By the number of a point: 0 runs to its right, 1 upwards.
            const Pieces::Edge edges[4] = {{number, 0}, {number + 1, 1}, {number + count + 1, 0}, {number, 1}};
            Vec2 places[4];
            std::vector<std::size_t> in, out;  // edges where a walk around the square enters and leaves the inside
            for (std::size_t i = 0; i < 4; ++i) {
                std::size_t j = (i + 1) % 4;
                if ((corner[i] < 0) == (corner[j] < 0)) continue;
                float t = corner[i] / (corner[i] - corner[j]);
                Vec2 a = survey.place(px[i] * stride, py[i] * stride), b = survey.place(px[j] * stride, py[j] * stride);
                places[i] = a + (b - a) * t;
                (corner[j] < 0 ? in : out).push_back(i);
            }
            // From where the inside is left to where it was entered: the inside stays to the left.
            for (std::size_t i = 0; i < out.size(); ++i) {
                std::size_t partner = i;
                if (out.size() == 2) partner = (in[i] < out[i]) == (in[0] < out[0]) ? i : 1 - i;
                pieces.add(edges[out[i]], places[out[i]], edges[in[partner]], places[in[partner]]);
            }
        }
    }
    return pieces.join(1);
}

// A ball that stops on water must lie inside, one that stops beside it must not: the outline follows the very triangles
// that both meet.
std::vector<Polygon> waterlines(const SolidGround& ground) {
    constexpr float tolerance = 0.2f;  // feet
    Pieces pieces;
    for (std::size_t terrain = 0; terrain < std::size(terrainNames); ++terrain) {
        const auto& corners = ground.meshes[terrain].corners;
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            std::uint32_t triangle[] = {corners[i], corners[i + 1], corners[i + 2]};
            auto point = [&](std::size_t k) -> const Vec3& { return ground.points[triangle[k % 3]]; };
            auto isWet = [&](std::size_t k) { return point(k).y < 0; };
            if (isWet(0) == isWet(1) && isWet(1) == isWet(2)) continue;
            const Vec3 a = point(1) - point(0), b = point(2) - point(0);
            if (a.x * b.z < a.z * b.x) std::swap(triangle[1], triangle[2]);
            Pieces::Edge in, out;
            Vec2 inPlace, outPlace;
            for (std::size_t k = 0; k < 3; ++k) {
                if (isWet(k) == isWet(k + 1)) continue;
                // Both triangles of an edge must find the same place.
                const auto edge = std::minmax(triangle[k], triangle[(k + 1) % 3]);
                const Vec3 &p = ground.points[edge.first], &q = ground.points[edge.second];
                const Vec3 place = p + (q - p) * (p.y / (p.y - q.y));
                (isWet(k) ? out : in) = edge;
                (isWet(k) ? outPlace : inPlace) = {place.x, place.z};
            }
            pieces.add(out, outPlace, in, inPlace);
        }
    }
    return pieces.join(tolerance);
}
}

Borders::Borders(const Survey& survey, const SolidGround& ground) {
    // Out of bounds begins behind the first rows of trees and beyond the lakes; cameras may stand a little further out.
    auto around = [&](float distance) {
        auto found = outlines(survey, [&](int x, int y) {
            const Site& site = survey.site(x, y);
            float land = pour(site.off - distance, site.play() - distance * 0.75f, 20);
            return site.off < 480 ? pour(land, site.water - 14, 60) : land;
        });
        return *std::max_element(found.begin(), found.end(),
                                 [](const Polygon& a, const Polygon& b) { return area(a) < area(b); });
    };
    outer = around(180);
    camera = around(240);
    constexpr float smallest = 30;  // square feet: the tip of a stone, or a puddle at the shore
    for (Polygon& loop : waterlines(ground)) {
        if (std::abs(area(loop)) < smallest) continue;
        if (area(loop) < 0) throw std::runtime_error("an island must reach the shore: a hazard's outline has no holes");
        hazards.push_back(std::move(loop));
    }
}
}
