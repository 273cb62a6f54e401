#pragma once
#include "engine/picture/Scenery.h"
#include "presentation/course/HoleScene.h"

namespace Game {

// Draws the ground of a hole, tile by tile.
class GroundRenderer {
public:
    GroundRenderer(engine::Scenery& scenery, const HoleScene& scene);

    void draw(const engine::View& view, engine::DrawList& list);
    // The tiles that touch the box, with another shader: shades, rings and lines that lie on the ground. `decal` says
    // everything but the triangles. Its shader must place points as the ground's does.
    void drawAgain(const engine::View& view, const Vec3& low, const Vec3& high, engine::DrawItem decal, engine::DrawList& list);

    const engine::Geometry& geometry() const { return *mesh; }
    int cornerCount() const { return corners; }
    engine::Properties values;  // "outlines", "slopes", "square"; and "shade", which HoleShade makes

private:
    struct Tile { Vec3 low, high; int first, count; };
    template <class F> void visit(const engine::View& view, F&& call) const;
    std::vector<Tile> tiles;
    engine::GeometryPointer mesh;
    int corners = 0;
    engine::ProgramPointer program, mirrored;
};

}
