/*
 * Turns the quads of a canvas into draw calls, either straight onto the current target or into a
 * kept picture that later frames show again. The caller sets `view` and `glyphs`, then brings
 * vertices over with upload(), and only then draws. The draw paths meet in drawRuns(), which walks
 * the batches and sets clips and textures as they change. mend() and drawKept() work on the target
 * that keep() creates, so keep() has to come first. The paths share one program and overwrite its
 * values, so each sets what it needs anew.
 */
#include "engine/interface/CanvasPainter.h"

#include "engine/interface/InterfaceShader.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/WindowLoop.h"
#include "engine/world/World.h"

namespace engine {

GlyphTexture::GlyphTexture(World& world) : atlas(world.part<GlyphAtlas>()) {}

const TexturePointer& GlyphTexture::get(GraphicsDevice& device) {
    constexpr int side = GlyphAtlas::side;
    // Taking the changes also resets them for the first call, which then sends every row because
    // the new texture holds nothing yet.
    GlyphAtlas::Rows rows = atlas.takeChanges();
    if (!texture) {
        texture = device.texture(Texture::Settings{.width = side, .height = side, .format = PixelFormat::R8}, nullptr);
        LoadedThing::isCalled(texture.get(), "letters");
        rows = {0, side};
    }
    // Whole rows lie one after the other in memory, one byte for each pixel, so a single write
    // from the start of row `first` is enough.
    if (rows.first < rows.end)
        texture->write(0, rows.first, side, rows.end - rows.first, &atlas.pixels()[std::size_t(rows.first) * side]);
    return texture;
}

CanvasPainter::CanvasPainter(GraphicsDevice& device) : device(device) {
    corners = device.buffer(GpuBuffer::Use::Vertices);
    indices = device.buffer(GpuBuffer::Use::Indices);
    const std::string smooth = windowDrawnBy() == WindowDrawnBy::card ? "#define SMOOTH\n" : "";
    program = device.program("interface", interfaceVertexShader, smooth + std::string(interfaceFragmentShader));
    std::uint32_t white = 0xFFFFFFFF;
    none = device.texture(Texture::Settings{}, &white);
    // Needs `indices` to exist already, because geometryOf() ties that buffer into every geometry.
    geometry = geometryOf(corners);

    // One quad in pixels that covers the whole picture.
    std::vector<CanvasVertex> whole(4);
    // The corners run (0,0), (1,0), (1,1), (0,1) in uv, which gives positions from -1 to 1. They
    // fill the picture when "view" is (1, 1, 0, 0).
    for (int i = 0; i < 4; ++i) {
        whole[std::size_t(i)].uv = Vec2(i == 1 || i == 2, i >= 2);
        whole[std::size_t(i)].position = whole[std::size_t(i)].uv * 2.0f - Vec2(1);
        whole[std::size_t(i)].color = white;
        whole[std::size_t(i)].clip = 255;
    }
    // Shares the index buffer, so this quad can be drawn only after an upload() has filled the
    // indices.
    wholeGeometry = geometryOf(device.buffer(GpuBuffer::Use::Vertices, whole));
}

GeometryPointer CanvasPainter::geometryOf(const BufferPointer& buffer) {
    auto at = [](std::size_t offset) { return int(offset); };
    constexpr auto bytes = VertexInput::UnsignedByte;
    // Offsets come from the struct itself. `kind`, `style`, `clip` and `unused` travel as one
    // attribute of four bytes, so their order in CanvasVertex matters. Long indices are needed
    // because 16 bits would end at 16384 quads.
    return device.geometry({{buffer,
                             sizeof(CanvasVertex),
                             {{0, 2, at(offsetof(CanvasVertex, position))},
                              {1, 2, at(offsetof(CanvasVertex, uv))},
                              {2, 4, at(offsetof(CanvasVertex, shape))},
                              {3, 4, at(offsetof(CanvasVertex, color)), bytes},
                              {4, 4, at(offsetof(CanvasVertex, secondColor)), bytes},
                              {5, 4, at(offsetof(CanvasVertex, kind)), bytes, true},
                              {6, 2, at(offsetof(CanvasVertex, extra))}}}},
                           indices, Geometry::Index::Long);
}

// `from` and `to` count quads, `to` being one past the last, and are ignored with `isAll`. A part
// can only be written into a buffer that a full write has already made large enough.
void CanvasPainter::upload(const std::vector<CanvasVertex>& vertices, int quads, int from, int to, bool isAll) {
    constexpr std::size_t quadSize = 4 * sizeof(CanvasVertex);
    // The indices follow the same pattern whatever the quads show, so they are written again only
    // to grow: 1000 quads make room for 1500, 100 for 1024. Quad 2 gets 8, 9, 10 and 8, 10, 11.
    if (indexedQuads < quads) {
        indexedQuads = std::max(quads * 3 / 2, 1024);
        std::vector<std::uint32_t> all;
        all.reserve(std::size_t(indexedQuads) * 6);
        for (std::uint32_t quad = 0; quad < std::uint32_t(indexedQuads); ++quad)
            for (std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) all.push_back(quad * 4 + corner);
        indices->write(all);
    }
    if (isAll)
        corners->write(vertices.data(), std::size_t(quads) * quadSize);
    else if (from < to)
        corners->writePart(std::size_t(from) * quadSize, &vertices[std::size_t(from) * 4],
                           std::size_t(to - from) * quadSize);
}

int CanvasPainter::draw(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips) {
    return drawRuns(batches, clips, nullptr, std::nullopt);
}

int CanvasPainter::keep(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips) {
    int width = int(view.pixels.x), height = int(view.pixels.y);
    if (!kept || kept->width() != width || kept->height() != height) {
        kept = device.target(width, height, false);
        LoadedThing::isCalled(kept->color().get(), "canvas at rest");
    }
    // The caller's target is put back afterwards, since drawKept() must land there and not in the
    // picture itself.
    RenderTarget* before = device.target();
    device.drawTo(kept.get());
    device.clear({0, 0, 0, 0});
    int calls = draw(batches, clips);
    device.drawTo(before);
    return calls;
}

int CanvasPainter::mend(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips, const Rect& area,
                        const std::vector<Run>& runs) {
    // Units count up from the middle, pixels down from the top left. With 1080 x 1920 pixels, one
    // pixel per unit and the middle at 0, the unit (100, 200) becomes the pixel (640, 760).
    auto pixel = [&](Vec2 units) {
        Vec2 way = (units - view.middle) * view.pixelsPerUnit;
        return Vec2(view.pixels.x / 2 + way.x, view.pixels.y / 2 - way.y);
    };
    // One more pixel on each side takes in edges that reach across a pixel border.
    Vec2 from = glm::floor(glm::max(pixel({area.min.x, area.max.y}) - Vec2(1), Vec2(0)));
    Vec2 to = glm::ceil(glm::min(pixel({area.max.x, area.min.y}) + Vec2(1), view.pixels));
    if (to.x <= from.x || to.y <= from.y) return 0;
    ScissorBox box{int(from.x), int(from.y), int(to.x - from.x), int(to.y - from.y)};

    RenderTarget* before = device.target();
    device.drawTo(kept.get());
    // Without blending this quad replaces what the box held. `runs` must therefore name all quads
    // that touch the box, also unchanged ones.
    program->set("view", Vec4(1, 1, 0, 0));
    program->set("fade", 0.0f);
    program->set("picture", none);
    device.draw(*wholeGeometry, *program, {.blend = Blend::None, .scissor = box}, 0, 6);
    int calls = 1 + drawRuns(batches, clips, &runs, box);
    device.drawTo(before);
    return calls;
}

void CanvasPainter::drawKept() {
    program->set("view", Vec4(1, 1, 0, 0));
    program->set("fade", 1.0f);
    program->set("picture", kept->color());
    device.draw(*wholeGeometry, *program, {.blend = Blend::Premultiplied}, 0, 6);
}

void CanvasPainter::setClips(const std::vector<CanvasClip>& clips, int group) {
    std::array<Vec4, std::size_t(clipsAtOnce) * 3> values;
    // Clip 30 is slot 6 of group 1. The last group may be shorter, and a group must begin inside
    // the list.
    std::size_t first = std::size_t(group * clipsAtOnce),
                count = std::min(clips.size() - first, std::size_t(clipsAtOnce));
    for (std::size_t i = 0; i < count; ++i) {
        const CanvasClip& clip = clips[first + i];
        Vec2 half = clip.inner.size() * 0.5f;
        values[i * 3] = Vec4(clip.outer.min, clip.outer.max);
        values[i * 3 + 1] = Vec4(clip.inner.center(), half);
        // Corners never exceed half the shorter side: 30 in a window of 100 x 40 becomes 20.
        values[i * 3 + 2] = Vec4(std::max(0.0f, std::min({clip.corners, half.x, half.y})), clip.fade);
    }
    program->set("clips", std::span<const Vec4>(values.data(), count * 3));
}

int CanvasPainter::drawRuns(const std::vector<CanvasBatch>& batches, const std::vector<CanvasClip>& clips,
                            const std::vector<Run>* runs, const std::optional<ScissorBox>& scissor) {
    // Maps units to -1..1 across the picture, with `view.middle` at 0.
    Vec2 scale = Vec2(2 * view.pixelsPerUnit) / view.pixels;
    program->set("view", Vec4(scale, -view.middle * scale));
    program->set("fade", 1.0f);
    program->set("glyphs", glyphs);
    DrawState state{.blend = Blend::Premultiplied, .scissor = scissor};
    int clipGroup = -1, calls = 0;
    for (auto& batch : batches) {
        int end = batch.first + batch.count;
        // Texture and clips wait for the first quads really drawn, so a batch outside all runs
        // costs nothing.
        bool isSet = false;
        auto drawQuads = [&](int from, int to) {
            if (from >= to) return;
            if (!isSet) {
                isSet = true;
                if (batch.clipGroup >= 0 && std::exchange(clipGroup, batch.clipGroup) != batch.clipGroup)
                    setClips(clips, clipGroup);
                program->set("picture", batch.texture ? batch.texture : none);
            }
            device.draw(*geometry, *program, state, from * 6, (to - from) * 6);
            ++calls;
        };
        // Each run is cut to the batch: quads 10 to 30 with a run from 25 to 40 draw 25 to 30.
        // Overlapping runs would blend quads twice.
        if (!runs)
            drawQuads(batch.first, end);
        else
            for (auto& run : *runs) drawQuads(std::max(run.first, batch.first), std::min(run.end, end));
    }
    return calls;
}

}
