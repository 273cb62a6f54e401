/*
 * Finds the two keys around a time by binary search and blends between them, so the keys must
 * ascend in time. Only `through` sorts its input.
 */
#include "engine/math/Curve.h"

namespace engine {

Curve Curve::linear(float fromTime, float fromValue, float toTime, float toValue) {
    return through({{fromTime, fromValue}, {toTime, toValue}});
}

Curve Curve::easeInOut(float fromTime, float fromValue, float toTime, float toValue) {
    return Curve(std::vector<Key>{{fromTime, fromValue, 0}, {toTime, toValue, 0}});
}

Curve Curve::through(std::vector<std::pair<float, float>> points) {
    std::ranges::sort(points);
    // A point gets the slope of the line between its neighbours, an end that towards its only
    // neighbour: (0,0), (1,2), (3,2) give the middle one 2/3. Without time between them it is 0,
    // also for a lone point.
    auto slope = [&](std::size_t from, std::size_t to) {
        float time = points[to].first - points[from].first;
        return time > 0 ? (points[to].second - points[from].second) / time : 0;
    };
    std::vector<Key> keys;
    for (std::size_t i = 0; i < points.size(); ++i)
        keys.push_back({points[i].first, points[i].second, slope(i ? i - 1 : 0, std::min(i + 1, points.size() - 1))});
    return Curve(std::move(keys));
}

float Curve::at(float time) const {
    if (keys.empty()) return 0;
    auto after = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (after == keys.begin()) return keys.front().value;
    if (after == keys.end()) return keys.back().value;
    const Key &a = after[-1], &b = *after;
    // Here a.time <= time < b.time, so span is above 0. In this cubic Hermite form the slopes are
    // per unit of time, hence the factor span. Flat keys from 0 to 1 give 0.15625 at a quarter.
    float span = b.time - a.time, t = (time - a.time) / span, u = 1 - t;
    return u * u * (1 + 2 * t) * a.value + t * t * (1 + 2 * u) * b.value + span * t * u * (u * a.slope - t * b.slope);
}

Color Gradient::at(float time) const {
    if (keys.empty()) return {};
    auto after = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (after == keys.begin()) return keys.front().color;
    if (after == keys.end()) return keys.back().color;
    return lerp(after[-1].color, after->color, (time - after[-1].time) / (after->time - after[-1].time));
}

}
