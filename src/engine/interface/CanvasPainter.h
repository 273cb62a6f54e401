#pragma once
#include "engine/interface/Placement.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/text/GlyphAtlas.h"

namespace engine {

class World;

// The glyphs as the graphics system has them (`world.part<GlyphTexture>()`).
class GlyphTexture {
public:
    explicit GlyphTexture(World& world);
    const TexturePointer& get(GraphicsDevice& device);  // with everything that was drawn so far

private:
    GlyphAtlas& atlas;
    TexturePointer texture;
};

struct CanvasVertex {
    Vec2 position, uv;
    Vec4 shape;
    std::uint32_t color, secondColor;
    std::uint8_t kind, style, clip, unused;
    Vec2 extra;
};
struct CanvasClip {
    Rect outer, inner;
    float corners = 0;
    Vec3 fade{0};  // from where to where something shows, and over how many units it comes and goes; 0: at once
};
struct CanvasBatch {  // quads that are drawn in one call
    TexturePointer texture;
    int clipGroup = -1, first = 0, count = 0;
};

// Draws the quads of a canvas, straight away or by way of a picture that is kept from frame to frame.
class CanvasPainter {
public:
    static constexpr int clipsAtOnce = 24;
    struct Run {
        int first, end;
    };  // quads
    struct View {
        Vec2 pixels{1}, middle{0};
        float pixelsPerUnit = 1;
    };

    explicit CanvasPainter(GraphicsDevice& device);
    View view;
    TexturePointer glyphs;

    void upload(const std::vector<CanvasVertex>& vertices, int quads, int from, int to, bool isAll);
    // Each gives the number of calls that it took.
    int draw(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips);
    int keep(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips);
    int mend(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips, const Rect& area,
             const std::vector<Run>& runs);
    void drawKept();

private:
    void setClips(const std::vector<CanvasClip>& clips, int group);
    int drawRuns(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips,
                 const std::vector<Run>* runs, const std::optional<ScissorBox>& scissor);
    GeometryPointer geometryOf(const BufferPointer& corners);

    GraphicsDevice& device;
    BufferPointer corners, indices;
    GeometryPointer geometry, wholeGeometry;
    ProgramPointer program;
    TexturePointer none;
    RenderTargetPointer kept;
    int indexedQuads = 0;
};

}
