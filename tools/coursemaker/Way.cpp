/*
 * Turns a few corners into a smooth flat way with heights along it, and converts between points on
 * the ground and places along and beside that way. The constructor has to fill the points and
 * their running lengths first, because it then calls nearest() to find where each corner's height
 * belongs and at() to place the samples. Heights are read from those samples alone.
 */
#include "Way.h"

#include <algorithm>
#include <cmath>

#include "Shape.h"

namespace Game::coursemaker {

using engine::Vec2;
using engine::Vec3;

Way::Way(const std::vector<Vec3>& corners) {
    for (const Vec3& p : smoothWay(corners)) {
        Vec2 point{p.x, p.z};
        lengths.push_back(points.empty() ? 0 : lengths.back() + glm::length(point - points.back()));
        points.push_back(point);
    }
    // A corner's height stands at the place of the smooth way that is nearest to it.
    std::vector<Vec2> marks;  // along, height
    for (const Vec3& corner : corners) marks.push_back({nearest({corner.x, corner.z}).along, corner.y});
    for (float along = 0; along <= length(); along += 25) {
        std::size_t i = 1;
        while (i + 1 < marks.size() && marks[i].x < along) ++i;
        float height = marks[i - 1].y + (marks[i].y - marks[i - 1].y) * step(marks[i - 1].x, marks[i].x, along);
        Vec2 point = at({along, 0});
        samples.push_back({point.x, height, point.y});
    }
}

Vec2 Way::direction(float along) const {
    std::size_t i = 1;
    while (i + 1 < points.size() && lengths[i] < along) ++i;
    return engine::normalized(points[i] - points[i - 1]);
}

Vec2 Way::at(Place place) const {
    std::size_t i = 1;
    while (i + 1 < points.size() && lengths[i] < place.along) ++i;
    Vec2 ahead = engine::normalized(points[i] - points[i - 1]);
    return points[i - 1] + ahead * (place.along - lengths[i - 1]) + Vec2(ahead.y, -ahead.x) * place.side;
}

Way::Place Way::nearest(Vec2 point) const {
    float best = 1e18f;
    Place place{0, 0};
    for (std::size_t i = 1; i < points.size(); ++i) {
        Vec2 ahead = points[i] - points[i - 1], to = point - points[i - 1];
        float length = lengths[i] - lengths[i - 1];
        ahead /= length;
        float along = to.x * ahead.x + to.y * ahead.y;
        // The first piece is open backwards and the last one forwards, so a point beyond an end
        // gets an along below 0 or above the length, as at() expects.
        float low = i == 1 ? -1e9f : 0, high = i + 1 == points.size() ? 1e9f : length;
        float inside = std::clamp(along, low, high);
        Vec2 off = to - ahead * inside;
        float distance = off.x * off.x + off.y * off.y;
        if (distance >= best) continue;
        best = distance;
        float side = to.x * ahead.y - to.y * ahead.x;
        place = {lengths[i - 1] + inside, std::copysign(std::sqrt(distance), side)};
    }
    // Here the ends do count: 30 feet past the end and 40 beside it give side 40, beyond 30 and
    // off 50.
    float beyond = std::max({0.0f, -place.along, place.along - length()});
    place.off = std::sqrt(place.side * place.side + beyond * beyond);
    return place;
}

float Way::height(float along) const {
    // On a way of 410 feet the last sample stands at 400: index 16.4 is cut to 16, i becomes 15,
    // and the fraction 1 yields that last sample.
    float index = std::clamp(along / 25, 0.0f, float(samples.size() - 1));
    std::size_t i = std::min(std::size_t(index), samples.size() - 2);
    return samples[i].y + (samples[i + 1].y - samples[i].y) * (index - float(i));
}

float Way::landHeight(Vec2 point) const {
    constexpr float softness = 70;
    float sum = 0, weights = 0;
    for (const Vec3& s : samples) {
        float x = point.x - s.x, z = point.y - s.z, d = x * x + z * z + softness * softness;
        // A sample 70 feet away weighs a quarter of one underfoot. The softness also keeps the
        // divisor above zero right on a sample.
        float weight = 1 / (d * d);
        sum += s.y * weight;
        weights += weight;
    }
    return sum / weights;
}

}
