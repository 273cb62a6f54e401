#pragma once
#include <bit>

#include "engine/math/Float4.h"
#include "engine/math/Vector.h"

namespace engine {

struct Box {
    Vec3 min{std::numeric_limits<float>::infinity()}, max{-std::numeric_limits<float>::infinity()};  // empty

    void add(const Vec3& point) { min = glm::min(min, point), max = glm::max(max, point); }
    void add(const Box& other) { min = glm::min(min, other.min), max = glm::max(max, other.max); }
    Box grown(float by) const { return {min - by, max + by}; }
    bool contains(const Box& other) const {
        return glm::all(glm::lessThanEqual(min, other.min)) && glm::all(glm::greaterThanEqual(max, other.max));
    }
    bool overlaps(const Box& other) const {
        return glm::all(glm::lessThanEqual(min, other.max)) && glm::all(glm::greaterThanEqual(max, other.min));
    }
};

// A sphere that moves along a line. With radius 0 it is a ray.
struct Sweep {
    Vec3 origin, direction;  // the direction has length 1
    float length, radius = 0;

    Box box(float reach) const {
        Vec3 end = origin + direction * reach;
        return Box{glm::min(origin, end), glm::max(origin, end)}.grown(radius);
    }
};

// Finds the few of many boxes that a sweep or a box touches. Each node holds four boxes side by side; a leaf names up
// to four items. Never changes once built, so any number of threads may ask.
class BoxTree {
public:
    static constexpr int noItem = -1;
    using Leaf = std::array<std::int32_t, 4>;

    BoxTree() = default;
    // `layers`: one bit mask for each box; none stands for all layers.
    explicit BoxTree(const std::vector<Box>& boxes, const std::vector<std::uint32_t>& layers = {});

    const std::vector<Leaf>& leaves() const { return allLeaves; }

    // Calls visit(leaf) for the leaves along the way, nearest first, as long as they begin within `reach`, which visit
    // may shorten.
    template <class Visit>
    void along(const Sweep& sweep, std::uint32_t layers, const float& reach, Visit&& visit) const;
    // Calls visit(leaf) for the leaves that touch the box until it returns true; returns whether it did.
    template <class Visit>
    bool within(const Box& box, std::uint32_t layers, Visit&& visit) const;

private:
    struct alignas(16) Node {
        Float4 min[3], max[3];
        Int4 layers{};  // of everything below
        Int4 child{};   // an inner node, or ~leaf
    };
    class Builder;
    static constexpr int deepest = 192;  // entries of the walk's stack: three for each level, and no tree has 64

    std::vector<Node> nodes;  // the first is the root
    std::vector<Leaf> allLeaves;
};

template <class Visit>
void BoxTree::along(const Sweep& sweep, std::uint32_t layers, const float& reach, Visit&& visit) const {
    if (nodes.empty()) return;
    // Rounding must never hide a box, also for a ray that starts thousands of feet up.
    Vec3 size = glm::abs(sweep.origin);
    float grow = sweep.radius + 1e-6f * (size.x + size.y + size.z) + 1e-5f;
    Float4 origin[3], inverse[3];
    for (int axis = 0; axis < 3; ++axis) {
        float way = sweep.direction[axis];
        if (std::abs(way) < 1e-18f) way = std::signbit(way) ? -1e-18f : 1e-18f;  // no division by zero below
        origin[axis] = all(sweep.origin[axis]);
        inverse[axis] = all(1 / way);
    }
    Int4 wanted = all(std::int32_t(layers));
    struct Entry {
        float distance;
        std::int32_t child;
    };
    std::array<Entry, deepest> stack;
    int count = 0;
    std::int32_t at = 0;
    for (;;) {
        if (at < 0) {
            visit(~at);
        } else {
            const Node& node = nodes[at];
            Float4 enter = all(0.0f), leave = all(reach);
            for (int axis = 0; axis < 3; ++axis) {
                Float4 one = (node.min[axis] - grow - origin[axis]) * inverse[axis];
                Float4 other = (node.max[axis] + grow - origin[axis]) * inverse[axis];
                enter = larger(smaller(one, other), enter);
                leave = smaller(larger(one, other), leave);
            }
            int touched = bits((enter <= leave) & ((node.layers & wanted) != 0));
            int first = count;
            for (; touched; touched &= touched - 1) {
                int i = std::countr_zero(unsigned(touched));
                Entry entry{enter[i], node.child[i]};
                int place = count++;
                for (; place > first && stack[place - 1].distance < entry.distance; --place)
                    stack[place] = stack[place - 1];
                stack[place] = entry;
            }
        }
        do {
            if (!count) return;
            --count;
        } while (stack[count].distance > reach);
        at = stack[count].child;
    }
}

template <class Visit>
bool BoxTree::within(const Box& box, std::uint32_t layers, Visit&& visit) const {
    if (nodes.empty()) return false;
    Int4 wanted = all(std::int32_t(layers));
    std::array<std::int32_t, deepest> stack;
    int count = 0;
    std::int32_t at = 0;
    for (;;) {
        if (at < 0) {
            if (visit(~at)) return true;
        } else {
            const Node& node = nodes[at];
            Int4 touches = (node.layers & wanted) != 0;
            for (int axis = 0; axis < 3; ++axis)
                touches &= (node.min[axis] <= all(box.max[axis])) & (node.max[axis] >= all(box.min[axis]));
            for (int touched = bits(touches); touched; touched &= touched - 1)
                stack[count++] = node.child[std::countr_zero(unsigned(touched))];
        }
        if (!count) return false;
        at = stack[--count];
    }
}

}
