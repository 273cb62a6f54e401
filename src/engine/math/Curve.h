#pragma once
#include <initializer_list>

#include "engine/math/Palette.h"

namespace engine {

// A value over time given by a few keys, with a smooth way between them; before the first and after the last key it
// stays.
class Curve {
public:
    struct Key {
        float time = 0, value = 0, slope = 0;
    };

    Curve() = default;  // always 0
    static Curve linear(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
    static Curve easeInOut(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);  // flat ends
    // Passes through the points without a corner; the ends go straight at their neighbours.
    static Curve through(std::vector<std::pair<float, float>> points);
    explicit Curve(std::vector<Key> keys) : keys(std::move(keys)) {}

    float at(float time) const;
    bool isEmpty() const { return keys.empty(); }
    friend bool operator==(const Curve&, const Curve&) = default;

private:
    std::vector<Key> keys;  // by time
};
constexpr bool operator==(const Curve::Key& a, const Curve::Key& b) {
    return a.time == b.time && a.value == b.value && a.slope == b.slope;
}

// Colours over time, in straight steps between the keys.
class Gradient {
public:
    struct Key {
        float time = 0;
        Color color;
        friend bool operator==(const Key&, const Key&) = default;
    };

    Gradient() = default;  // white
    explicit Gradient(std::vector<Key> keys) : keys(std::move(keys)) {}
    Color at(float time) const;
    friend bool operator==(const Gradient&, const Gradient&) = default;

private:
    std::vector<Key> keys;
};

}
