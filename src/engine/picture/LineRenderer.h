#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Palette.h"
#include "engine/picture/Renderer.h"

namespace engine {

// A line through points in the world, as a ribbon that turns to the eye. Its first point is the one that was set first.
// Its material's picture runs along it.
class LineRenderer : public Renderer {
public:
    LineRenderer();

    const std::vector<Vec3>& points() const { return line; }
    void setPoints(std::vector<Vec3> points) { line = std::move(points), isOld = true; }
    void clear() { line.clear(), isOld = true; }

    float width = 0.2f;    // feet, times the curve; positions along the line run from 0 to 1
    float leastWidth = 0;  // units of a canvas 1080 wide
    Curve widths;          // empty: even
    Gradient colors;
    float hem = 0;  // darker border on each side, in units of the canvas
    Color hemColor = Palette::darkBrass;
    float opacity = 1;
    enum class Facing { eye, node };  // node: flat, with the node's y axis as its front
    Facing facing = Facing::eye;
    bool isPlaced = false;  // points are the node's own, not the world's

    void draw(Scenery& scenery, const View& view, DrawList& list) override;
    static void describe(Fields<LineRenderer>& f);

protected:
    std::vector<Vec3> line;
    bool isOld = true;

private:
    void build(Scenery& scenery);
    BufferPointer buffer;
    GeometryPointer geometry;
    struct Point {
        Vec3 point;
        Vec4 way;
        std::uint8_t color[4];
        Vec2 along;
    };
    std::vector<Point> ribbon;
    Curve builtWidths;
    Gradient builtColors;
};

// A line behind a node that moves. What is older than `time` is gone.
class TrailRenderer final : public LineRenderer {
public:
    float time = 2;       // seconds of the game
    float leastStep = 1;  // feet between two points
    bool emits = true;

    static void describe(Fields<TrailRenderer>& f);

private:
    void lateUpdate() override;
    std::vector<double> born;  // one for each point but the first, which is where the node is
};

}
