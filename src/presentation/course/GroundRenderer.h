#pragma once
#include <string_view>

#include "engine/async/Routine.h"
#include "engine/picture/Scenery.h"
#include "presentation/course/GroundLookups.h"

namespace Game {

// Draws the ground of a hole, tile by tile. Made on any thread; `upload` gives it to the device, a little in each
// frame.
class GroundRenderer {
public:
    explicit GroundRenderer(const HoleScene& scene);
    engine::Routine upload(engine::Scenery& scenery);

    void draw(const engine::View& view, engine::DrawList& list);
    // Draws the tiles that touch the box once more, with another shader: shades, rings and lines that lie on the
    // ground. `decal` says everything but the triangles. Its shader must place points as the ground's does.
    void drawAgain(const engine::View& view, const Vec3& low, const Vec3& high, engine::DrawItem decal,
                   engine::DrawList& list);

    // Draws the tiles that the view sees, at once and with any shader.
    void drawNow(engine::GraphicsDevice& device, const engine::View& view, engine::ShaderProgram& with,
                 const engine::DrawState& state) const;
    // The smallest box around all tiles that touch the square.
    std::pair<Vec3, Vec3> boxAround(Vec2 low, Vec2 high) const;

    // "outlines", "slopes", "square"; "greenHeights" in "greenSquare"; "groves", their shade, in "land"; and "shade",
    // which HoleShade makes.
    engine::Properties values;

private:
    struct Tile {
        Vec3 low, high;
        int first, count;
        enum class Kind { outer, wild, mown, laid } kind = Kind::laid;  // see GroundShader
        bool touches(Vec2 from, Vec2 to) const {                        // seen from above
            return high.x >= from.x && high.z >= from.y && low.x <= to.x && low.z <= to.y;
        }
    };
    static Tile::Kind kindOf(const Tile& tile, const HoleScene& scene);
    template <class F>
    void visit(const engine::View& view, F&& call) const;
    void makePrograms(engine::GraphicsDevice& device);

    struct Vertex {
        Vec3 point;
        std::int8_t normal[4];
        Vec2 way;
    };
    std::vector<Tile> tiles;
    engine::GeometryPointer mesh;
    engine::ProgramPointer mirrored;
    std::array<std::array<engine::ProgramPointer, 2>, 4> programs;  // by the kind of tile; the second ones have blades
    bool isUsualDay;
    // Until they are uploaded.
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    int layerSize;
    GroveShade groves;
    GreenHeights green;
    std::vector<std::uint16_t> outlines, slopes;  // half floats
};

// The ground of a hole: grass mown in steps that can be counted, sand, paths, rock and shore, laid over each other
// along their outlines. What a tile has none of would cost time all the same, so each kind of tile has its own shader:
// OUTER has woods, straw and rock, MOWN adds fairway, tee and green, LAID paths, sand and rock. NEAR adds the blades that
// only an eye near to them can tell apart, MIRROR leaves out what is below the water.
extern const std::string_view groundVertex, groundFragment;

}
