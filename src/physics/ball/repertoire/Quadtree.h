#pragma once
#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Palette.h"
#include "engine/math/Vector.h"

namespace Game {

using namespace engine;

// Outlines that the debug tools want to see. The class that draws them decides for how long.
struct DebugShapes {
    struct Line {
        Vec3 from, to;
        Color color;
    };
    // Of wire.
    struct Sphere {
        Vec3 centre;
        float radius;
        Color color;
    };
    std::vector<Line> lines;
    std::vector<Sphere> spheres;
};

// An area on the ground: x and z of the world as x and y. Its far edges do not belong to it.
struct GroundRect {
    float x = 0, y = 0, width = 0, height = 0;

    float xMax() const { return x + width; }
    float yMax() const { return y + height; }
    Vec2 center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(const Vec2& point) const {
        return point.x >= x && point.x < xMax() && point.y >= y && point.y < yMax();
    }
    bool Overlaps(const GroundRect& other) const {
        return other.xMax() > x && other.x < xMax() && other.yMax() > y && other.y < yMax();
    }
    friend bool operator==(const GroundRect&, const GroundRect&) = default;
};

struct QuadItem {
    std::shared_ptr<void> Data;  // may be missing
    GroundRect Bounds;
    friend bool operator==(const QuadItem&, const QuadItem&) = default;
};

// Finds items by place. Each node holds what fits into none of its four quarters.
class Quadtree {
public:
    Quadtree(const GroundRect& boundary, int nodeCapacity) : Quadtree(boundary, nodeCapacity, 0) {}

    const GroundRect Bounds;
    const int NodeCapacity;  // a node that holds more is split
    int Count = 0;           // items put in through this node
    std::vector<QuadItem> Items;
    std::unique_ptr<std::array<std::unique_ptr<Quadtree>, 4>> Quadrants;  // none until it is split

    void Insert(const Vec2& point) { Insert(nullptr, point); }
    void Insert(std::shared_ptr<void> data, const Vec2& point) {
        Insert(QuadItem{std::move(data), {point.x, point.y, 0, 0}});
    }
    void Insert(const Vec2& point, float radius) { Insert(nullptr, point, radius); }
    void Insert(std::shared_ptr<void> data, const Vec2& center, float radius) {
        Insert(QuadItem{std::move(data), CircleToRect(center, radius)});
    }
    void Insert(const QuadItem& item);

    static GroundRect CircleToRect(const Vec2& point, float radius) {
        return {point.x - radius, point.y - radius, 2 * radius, 2 * radius};
    }
    static bool TotallyContains(const GroundRect& container, const GroundRect& rect) {
        return container.Contains({rect.x, rect.y}) && container.Contains({rect.xMax(), rect.yMax()});
    }
    Quadtree* WhichQuadrantFits(const GroundRect& rect) const;  // or none
    Quadtree* WhichQuadrantFits(const Vec2& point) const;
    void Subdivide();

    std::vector<QuadItem> GetAllObjects() const;
    std::vector<QuadItem> QueryRange(const GroundRect& range) const;
    // Compares the centres of the items. Of two that are equally near, it returns the one it met first.
    std::optional<QuadItem> NearestNeighbor(const Vec2& point) const;
    void CleanMemory();
    // The outline and a cross in each split node; a sphere around the centre of each item. Either may be left out.
    void DrawTree(DebugShapes& shapes, std::optional<Color> quadColor, std::optional<Color> itemColor) const;
    static Vec3 ToVector3(const Vec2& vector) { return {vector.x, 0, vector.y}; }

private:
    Quadtree(const GroundRect& boundary, int nodeCapacity, int depth)
        : Bounds(boundary), NodeCapacity(nodeCapacity), depth(depth) {}

    struct NNRecord {
        std::optional<QuadItem> Item;
        float Distance = std::numeric_limits<float>::infinity();  // squared
    };
    void collect(std::vector<QuadItem>& found) const;
    void collect(const GroundRect& range, std::vector<QuadItem>& found) const;
    void nearest(const Vec2& point, NNRecord& best) const;

    const int depth;
};

}
