/*
 * Measures signed distances to shapes made of circles or bent lines, and offers the soft steps and
 * noise that go with them. Outline and Strip build a bounding box once, and a query gives up at
 * that box when it is out of reach, before it walks circles or segments. Circles melt together
 * through pour, while segments take the plain minimum.
 */
#include "Shape.h"

#include <algorithm>
#include <cmath>

#include "engine/random/Random.h"

namespace Game::coursemaker {

float step(float from, float to, float value) {
    // With a larger `from` both differences change sign, so the ramp runs downwards; the two
    // bounds must differ, as their difference divides.
    float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

float pour(float a, float b, float blend) {
    // h is 1 where both are equal and 0 from `blend` apart: a = b = 2 with a blend of 4 gives 2 -
    // 1 = 1.
    float h = std::max(blend - std::abs(a - b), 0.0f) / blend;
    return std::min(a, b) - h * h * blend * 0.25f;
}

float noise(Vec2 point, unsigned seed) {
    Vec2 cell{std::floor(point.x), std::floor(point.y)};
    Vec2 t = point - cell;
    // These weights have a level slope at both ends, so neighbouring cells join without a crease.
    t = t * t * t * (t * (t * 6.0f - 15.0f) + 10.0f);
    int x = int(cell.x), y = int(cell.y);
    float a = engine::randomAt(x, y, seed), b = engine::randomAt(x + 1, y, seed), c = engine::randomAt(x, y + 1, seed),
          d = engine::randomAt(x + 1, y + 1, seed);
    return (a + (b - a) * t.x) * (1 - t.y) + (c + (d - c) * t.x) * t.y;
}

static float outsideBox(Vec2 point, Vec2 low, Vec2 high) {
    Vec2 d{std::max({low.x - point.x, point.x - high.x, 0.0f}), std::max({low.y - point.y, point.y - high.y, 0.0f})};
    return std::sqrt(d.x * d.x + d.y * d.y);
}

Outline::Outline(std::vector<Circle> all, float blend) : circles(std::move(all)), blend(blend) {
    if (circles.empty()) return;
    low = high = circles[0].centre;
    for (const Circle& c : circles) {
        // Pouring two circles together can push the border outwards by a quarter of the blend, so
        // the box leaves room for it.
        float reach = c.radius + blend * 0.25f;
        low = {std::min(low.x, c.centre.x - reach), std::min(low.y, c.centre.y - reach)};
        high = {std::max(high.x, c.centre.x + reach), std::max(high.y, c.centre.y + reach)};
    }
}

float Outline::distance(Vec2 point, float reach) const {
    if (circles.empty() || outsideBox(point, low, high) >= reach) return reach;
    // So far off that the first circle comes through unblended.
    float nearest = 1e9f;
    for (const Circle& c : circles) {
        Vec2 d = point - c.centre;
        nearest = pour(nearest, std::sqrt(d.x * d.x + d.y * d.y) - c.radius, blend);
    }
    return std::min(nearest, reach);
}

Strip::Strip(std::vector<Vec2> way, float width) : points(std::move(way)), width(width) {
    if (points.empty()) return;
    low = high = points[0];
    for (Vec2 p : points) {
        low = {std::min(low.x, p.x - width * 0.5f), std::min(low.y, p.y - width * 0.5f)};
        high = {std::max(high.x, p.x + width * 0.5f), std::max(high.y, p.y + width * 0.5f)};
    }
}

float Strip::distance(Vec2 point, float reach) const {
    if (isEmpty() || outsideBox(point, low, high) >= reach) return reach;
    float nearest = 1e18f;
    for (std::size_t i = 1; i < points.size(); ++i) {
        Vec2 along = points[i] - points[i - 1], to = point - points[i - 1];
        float t = std::clamp((to.x * along.x + to.y * along.y) / (along.x * along.x + along.y * along.y), 0.0f, 1.0f);
        Vec2 d = to - along * t;
        nearest = std::min(nearest, d.x * d.x + d.y * d.y);
    }
    return std::min(std::sqrt(nearest) - width * 0.5f, reach);
}

std::vector<Vec3> smoothWay(std::vector<Vec3> points) {
    for (int round = 0; round < 3 && points.size() > 2; ++round) {
        std::vector<Vec3> cut{points.front()};
        for (std::size_t i = 0; i + 1 < points.size(); ++i) {
            Vec3 a = points[i], b = points[i + 1];
            if (i > 0) cut.push_back(a * 0.75f + b * 0.25f);
            // The first and last stretches are cut at their inner end only, so 3 points become 4,
            // then 6, then 10.
            if (i + 2 < points.size()) cut.push_back(a * 0.25f + b * 0.75f);
        }
        cut.push_back(points.back());
        points = std::move(cut);
    }
    return points;
}

}
