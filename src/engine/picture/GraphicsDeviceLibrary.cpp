/*
 * Makes the GPU's textures, buffers, targets and programs and draws with them, all through one
 * shared GraphicsContext. drawTo chooses the target and notes its height; setViewport and apply
 * need that height to turn boxes counted from the top into OpenGL's, counted from the bottom. Each
 * draw passes through apply, which compares the wanted state with the one remembered in the
 * context and changes what differs. show ends the frame: it ages the lent targets, lets go of
 * textures that only programs still hold, and swaps the window's buffers.
 */
#include "engine/picture/GraphicsDevice.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include "engine/object/LoadedThing.h"
#include "engine/picture/GraphicsContext.h"

namespace engine {

GraphicsDevice::GraphicsDevice(const Settings& settings) : context(std::make_shared<GraphicsContext>(settings)) {
    // Boxes can be converted before the first drawTo, when the window is the target.
    targetHeight = height();
}
GraphicsDevice::~GraphicsDevice() = default;

TexturePointer GraphicsDevice::texture(const Texture::Settings& settings, const void* pixels) {
    auto made = std::make_shared<Texture>(context, settings);
    if (pixels) made->write(pixels);
    // The smaller levels are computed from the pixels just written, so a texture made without
    // pixels gets none here.
    if (pixels && settings.filter == Filter::Mipmaps) made->buildMipmaps();
    return made;
}

TexturePointer GraphicsDevice::texture(const Image& image, Filter filter, Wrap wrap) {
    return texture(Texture::Settings{image.width, image.height, PixelFormat::Rgba8, filter, wrap}, image.pixels.data());
}

RenderTargetPointer GraphicsDevice::target(int width, int height, bool withDepth) {
    Texture::Settings settings{width, height};
    TexturePointer color = texture(settings);
    // The colour texture is already made, so the same settings can serve for a depth texture of
    // equal size.
    settings.format = PixelFormat::Depth;
    return target(std::move(color), withDepth ? texture(settings) : nullptr);
}

RenderTargetPointer GraphicsDevice::target(TexturePointer color, TexturePointer depth) {
    return std::make_shared<RenderTarget>(context, std::move(color), std::move(depth));
}

// Nobody gives a target back by a call: the pool holds one reference, and a use count of 1 means
// that the borrower has dropped his. Holding on to the pointer keeps the target out of others'
// hands. Its old contents are not cleared here.
RenderTargetPointer GraphicsDevice::borrow(const Texture::Settings& color, With with) {
    for (Lent& one : lent)
        if (one.target.use_count() == 1 && one.with == with && one.target->color()->settings() == color) {
            one.unusedFrames = 0;
            return one.target;
        }
    const Texture::Settings depth{color.width, color.height, PixelFormat::Depth};
    lent.push_back({with == With::smoothEdges ? std::make_shared<RenderTarget>(context, texture(color))
                                              : target(texture(color), with == With::depth ? texture(depth) : nullptr),
                    with, 0});
    LoadedThing::isCalled(lent.back().target->color().get(), "lent for a step of drawing");
    return lent.back().target;
}

// Finds out by trying: a texture and a target of this format are made and dropped again, and a
// std::runtime_error on the way means no.
bool GraphicsDevice::canDrawTo(PixelFormat format) {
    try {
        TexturePointer one = texture(Texture::Settings{.format = format});
        // A depth texture can't stand in the colour's place, so it is tried as a target without
        // colour.
        format == PixelFormat::Depth ? target(nullptr, one) : target(one);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

RenderTargetPointer GraphicsDevice::smoothTarget(int width, int height) {
    return std::make_shared<RenderTarget>(context, texture(Texture::Settings{width, height}));
}

BufferPointer GraphicsDevice::buffer(GpuBuffer::Use use) { return std::make_shared<GpuBuffer>(context, use); }

GeometryPointer GraphicsDevice::geometry(std::vector<VertexStream> streams, BufferPointer indices,
                                         Geometry::Index kind) {
    return std::make_shared<Geometry>(context, std::move(streams), std::move(indices), kind);
}

ProgramPointer GraphicsDevice::program(std::string_view name, std::string_view vertex, std::string_view fragment,
                                       std::vector<std::string> keywords) {
    // The name and keywords alone identify a program, as in "line fog soft". The sources are not
    // compared: a known key returns the earlier program even with other sources, and the same
    // keywords in another order make a second one.
    std::string key(name);
    for (const auto& keyword : keywords) key += ' ' + keyword;
    for (const auto& [known, program] : programs)
        if (known == key) return program;
    programs.emplace_back(key, std::make_shared<ShaderProgram>(context, key, vertex, fragment, keywords));
    return programs.back().second;
}

int GraphicsDevice::width() const {
    // The drawable size is in pixels, which on dense displays differs from the window's own size.
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(context->window, &width, &height);
    return width;
}

int GraphicsDevice::height() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(context->window, &width, &height);
    return height;
}

SDL_Window* GraphicsDevice::window() const { return context->window; }

RenderTarget* GraphicsDevice::target() const { return context->drawnTo; }

void GraphicsDevice::drawTo(RenderTarget* target) {
    context->drawnTo = target;
    context->activate();
    // Leaving a target with many points per pixel is the moment to smooth it, before anything
    // reads its picture. Drawing on to the same one must not do so yet.
    if (context->roughTarget && context->roughTarget != target) context->roughTarget->smooth();
    if (target && target->manyPoints) context->roughTarget = target;
    // Bound only after the smoothing, so that no binding made there can remain. Null means the
    // window, framebuffer 0.
    context->bindTarget(!target ? 0 : target->manyPoints ? target->manyPoints : target->id);
    targetHeight = target ? target->height() : height();
    glViewport(0, 0, target ? target->width() : width(), targetHeight);
}

void GraphicsDevice::setViewport(const ScissorBox& box) {
    context->activate();
    // In a target 600 high, a box at y 100 with height 200 starts at 600 - 100 - 200 = 300 from
    // the bottom.
    glViewport(box.x, targetHeight - box.y - box.height, box.width, box.height);
}

void GraphicsDevice::clear(const Color& color, const std::optional<ScissorBox>& part) {
    // glClear obeys the scissor and the write masks, so these are set first. Without a part the
    // scissor is switched off and the whole target is cleared.
    apply({.writesDepth = true, .scissor = part});
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void GraphicsDevice::clearDepth() {
    apply({.writesDepth = true});
    glClear(GL_DEPTH_BUFFER_BIT);
}

void GraphicsDevice::bindBlock(int binding, const GpuBuffer& buffer) {
    context->activate();
    glBindBufferBase(GL_UNIFORM_BUFFER, GLuint(binding), buffer.id);
}

// Only what differs from the last drawing.
void GraphicsDevice::apply(const DrawState& state) {
    context->activate();
    DrawState& old = context->state;
    if (const auto& box = state.scissor) {  // counted from the bottom, which depends on the target
        if (!old.scissor) glEnable(GL_SCISSOR_TEST);
        // Set even when the state is unchanged, because the same box lies elsewhere in a target of
        // another height. A negative size would be an OpenGL error and leave the old box in force;
        // 0 lets nothing through.
        glScissor(box->x, targetHeight - box->y - box->height, std::max(box->width, 0), std::max(box->height, 0));
    }
    if (old == state) return;
    auto set = [](GLenum what, bool wasOn, bool isOn) {
        if (wasOn != isOn) isOn ? glEnable(what) : glDisable(what);
    };
    // Switching on was done above, together with the box.
    if (old.scissor && !state.scissor) glDisable(GL_SCISSOR_TEST);
    set(GL_BLEND, old.blend != Blend::None, state.blend != Blend::None);
    if (state.blend != old.blend) switch (state.blend) {
            case Blend::None: break;
            case Blend::Normal:
                // Alpha has its own factors so that coverage adds up in the target: 0.5 over 0.5
                // gives 0.5 + 0.5 * 0.5 = 0.75.
                glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
                break;
            case Blend::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
            // Adding and multiplying leave the target's alpha as it was.
            case Blend::Add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
            case Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
        }
    // Depth is written only while it is tested.
    set(GL_DEPTH_TEST, old.testsDepth || old.writesDepth, state.testsDepth || state.writesDepth);
    // OpenGL writes no depth while the test is off. To write without testing, the test stays on
    // and lets everything pass.
    if (state.testsDepth != old.testsDepth) glDepthFunc(state.testsDepth ? GL_LEQUAL : GL_ALWAYS);
    if (state.writesDepth != old.writesDepth) glDepthMask(state.writesDepth);
    if (const GLboolean color = state.writesColor; state.writesColor != old.writesColor)
        glColorMask(color, color, color, color);
    set(GL_CULL_FACE, old.cull != Cull::None, state.cull != Cull::None);
    // The face is not touched when culling ends; the next state that culls differs from None and
    // sets it again.
    if (state.cull != old.cull && state.cull != Cull::None) glCullFace(state.cull == Cull::Back ? GL_BACK : GL_FRONT);
    set(GL_POLYGON_OFFSET_FILL, old.depthOffset != 0, state.depthOffset != 0);
    if (state.depthOffset != old.depthOffset) glPolygonOffset(state.depthOffset, state.depthOffset);
    // From here on this counts as what OpenGL has. A change to these settings that bypasses apply
    // would make later comparisons wrong.
    old = state;
}

void GraphicsDevice::draw(const Geometry& geometry, ShaderProgram& program, const DrawState& state, int first,
                          int count, int instances, Primitive primitive) {
    if (count <= 0 || instances <= 0) return;
    apply(state);
    context->useProgram(program.id);
    // An empty slot binds 0, or the program would read what an earlier one left in that unit.
    for (std::size_t unit = 0; unit < program.textures.size(); ++unit)
        context->bindTexture(int(unit), program.textures[unit] ? program.textures[unit]->id : 0);
    context->bindGeometry(geometry.id);
    const GLenum mode = primitive == Primitive::Triangles       ? GL_TRIANGLES
                        : primitive == Primitive::TriangleStrip ? GL_TRIANGLE_STRIP
                                                                : GL_LINES;
    if (geometry.kind == Geometry::Index::None) {
        glDrawArraysInstanced(mode, first, count, instances);
    } else {
        const bool isShort = geometry.kind == Geometry::Index::Short;
        // OpenGL wants bytes where first counts indices: 6 becomes 12 with short indices and 24
        // with long ones.
        auto offset = reinterpret_cast<const void*>(std::intptr_t(first) * (isShort ? 2 : 4));
        glDrawElementsInstanced(mode, count, isShort ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT, offset, instances);
    }
    ++drawn.draws;
    // Widened before multiplying, so that many instances don't overflow an int: 36 points in 10
    // instances are 120 triangles.
    if (primitive == Primitive::Triangles) drawn.triangles += std::int64_t(count / 3) * instances;
    // After its first two points, each point of a strip adds a triangle: 6 points make 4.
    if (primitive == Primitive::TriangleStrip) drawn.triangles += std::int64_t(count - 2) * instances;
}

// Reads the window, whichever target was drawn to last. Call it before show, since the contents of
// the back buffer are undefined after a swap.
Image GraphicsDevice::read() {
    context->activate();
    context->bindTarget(0);
    return context->readTarget(width(), height());
}

void GraphicsDevice::show() {
    constexpr int longest = 120;     // frames that a borrowed picture is kept for the next borrower
    constexpr std::size_t most = 4;  // that nobody asked for in this frame: a window that is being resized leaves many
    std::size_t idle = 0;
    for (Lent& one : lent)
        if (one.target.use_count() == 1) idle += ++one.unusedFrames > 1;
    std::erase_if(lent, [&](const Lent& one) {  // the oldest first
        if (one.target.use_count() > 1 || one.unusedFrames <= 1) return false;
        // With 6 idle targets the first two are dropped, which brings the count to 4; the others
        // stay until they have been unused for more than 120 frames.
        return idle > most ? --idle, true : one.unusedFrames > longest;
    });
    // A program keeps the pictures of its last drawing, and would keep those of a hole that was left long ago. Each
    // drawing sets them anew.
    if (++context->framesShown % longest == 0) {
        // Counts how many program slots hold each texture. When that equals the use count, nobody
        // else owns it.
        std::unordered_map<const Texture*, long> kept;
        for (const auto& [name, program] : programs)
            for (const auto& texture : program->textures) ++kept[texture.get()];
        for (const auto& [name, program] : programs)
            for (auto& texture : program->textures) {
                // Each reset lowers the use count by one, so the tally goes down with it;
                // otherwise a texture in three slots would be released from the first only.
                long& byPrograms = kept[texture.get()];
                if (texture && texture.use_count() == byPrograms) --byPrograms, texture.reset();
            }
    }
    context->activate();
    SDL_GL_SwapWindow(context->window);
}

GraphicsDevice& Graphics::device() {
    // The device is made at the first request, with default settings, and shared from then on.
    if (!used) used = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{});
    return *used;
}

}
