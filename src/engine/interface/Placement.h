#pragma once
#include "engine/describe/Fields.h"
#include "engine/math/Vector.h"

// The words by which blueprints say where an element stands and how large it is. Units are those of a canvas 1080 wide;
// y points up.
namespace engine {

struct Rect {
    Vec2 min{0}, max{0};
    Vec2 size() const { return max - min; }
    float width() const { return max.x - min.x; }
    float height() const { return max.y - min.y; }
    Vec2 center() const { return (min + max) * 0.5f; }
    bool contains(const Vec2& p) const { return p.x >= min.x && p.y >= min.y && p.x <= max.x && p.y <= max.y; }
    friend bool operator==(const Rect&, const Rect&) = default;
};

enum class Place { topLeft, top, topRight, left, center, right, bottomLeft, bottom, bottomRight, fill };
Vec2 fractionOf(Place place);  // bottom left is 0,0; fill counts as the centre

// One side of `size=w,h`: a number, `fill` or `fit`.
struct Extent {
    enum class Kind { Auto, Fixed, Fill, Fit } kind = Kind::Auto;
    float value = 0;
    static Extent fixed(float value) { return {Kind::Fixed, value}; }
    friend bool operator==(const Extent&, const Extent&) = default;
};
struct Extents {
    Extent width, height;
    friend bool operator==(const Extents&, const Extents&) = default;
};

// "12" for all, "12,24" for sides and ends, "1,2,3,4" for left, top, right, bottom.
struct Edges {
    float left = 0, top = 0, right = 0, bottom = 0;
    float before(int axis) const { return axis == 0 ? left : bottom; }  // at the lower end of the axis
    float after(int axis) const { return axis == 0 ? right : top; }
    float sum(int axis) const { return before(axis) + after(axis); }
    friend bool operator==(const Edges&, const Edges&) = default;
};

template <>
struct TextForm<Extents> {
    static std::string write(const Extents& extents);
    static std::optional<Extents> read(std::string_view text);
};
template <>
struct TextForm<Edges> {
    static std::string write(const Edges& edges);
    static std::optional<Edges> read(std::string_view text);
};

}
