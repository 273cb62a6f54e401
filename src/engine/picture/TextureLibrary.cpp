/*
 * Makes textures and the framebuffers that draw to them, fills them, and reads pictures back. GL
 * works on whatever is bound, so the methods activate the context and bind their texture or target
 * first, and the context's record of what is bound has to follow each change made here. A target
 * for smooth edges has two framebuffers: drawing goes to one with several points for each pixel,
 * and smooth() brings these together in the texture before it is read. LoadedThing is told when a
 * thing begins and ends, and how to work out its bytes.
 */
#include <GLES3/gl3.h>

#include <bit>

#include "engine/object/LoadedThing.h"
#include "engine/picture/GraphicsContext.h"

namespace engine {

namespace {

struct PixelLayout {
    GLenum stored, parts, type;
    // Must fit parts and type, as write() takes the size of its data from it: four half floats are
    // 4 * 2 = 8.
    std::size_t bytes;  // of a point
};
PixelLayout layoutOf(PixelFormat format) {
    switch (format) {
        case PixelFormat::R8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
        case PixelFormat::Rg8: return {GL_RG8, GL_RG, GL_UNSIGNED_BYTE, 2};
        case PixelFormat::Rgba16F: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 8};
        // Stored with 24 bits, but handed over as whole unsigned ints, hence 4 bytes.
        case PixelFormat::Depth: return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, 4};
        case PixelFormat::Rgba8: break;
    }
    return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
}

void setParameters(const Texture::Settings& setup) {
    const bool isDepth = setup.format == PixelFormat::Depth;
    // GLES can't blend plain depth values: a linear filter would make such a texture incomplete.
    // With comparison it blends the results instead, which softens the edge.
    GLint near = setup.filter == Filter::Nearest || (isDepth && !setup.comparesDepth) ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    setup.filter == Filter::Mipmaps ? GL_LINEAR_MIPMAP_LINEAR : near);
    GLint wrap = setup.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    if (setup.comparesDepth) {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    }
}

}

Texture::Texture(std::shared_ptr<GraphicsContext> owner, const Settings& settings)
    : context(std::move(owner)), setup(settings) {
    context->activate();
    id = context->newTextures.take();
    context->editTexture(id);
    // Unlike glTexImage2D this leaves the memory to the driver's own thread, which may have to clear much of it.
    const int levels =
        setup.filter == Filter::Mipmaps ? int(std::bit_width(unsigned(std::max(setup.width, setup.height)))) : 1;
    // A longer side of 64 gives bit_width(64) = 7 levels, from 64 down to 1. Size, format and
    // number of levels are fixed from here on; only the contents can change.
    glTexStorage2D(GL_TEXTURE_2D, levels, layoutOf(setup.format).stored, setup.width, setup.height);
    // It begins at once: what lies waiting, this thread would have to do itself at the next call that wants an answer.
    constexpr int large = 1 << 20;  // points
    if (setup.width * setup.height >= large) glFlush();
    setParameters(setup);
    LoadedThing::begins(this, LoadedThing::Kind::Texture, [](const void* thing) {
        const Settings& setup = static_cast<const Texture*>(thing)->setup;
        // Taken to 64 bits before multiplying, so that large textures don't overflow an int.
        const auto whole = std::int64_t(setup.width) * setup.height * std::int64_t(layoutOf(setup.format).bytes);
        // The smaller levels add 1/4 + 1/16 and so on, nearly a third in all: 256 x 256 points of
        // 4 bytes are 262144, with mipmaps about 349525.
        return setup.filter == Filter::Mipmaps ? whole * 4 / 3 : whole;
    });
}

Texture::~Texture() {
    LoadedThing::ends(this);
    context->activate();
    // Without this, a new texture with the same number would seem to be bound already.
    for (auto& bound : context->textures)
        if (bound == id) bound = 0;  // the number may be given again
    glDeleteTextures(1, &id);
}

// Data up to mostInPieces goes through the pixel buffer, larger data straight from memory. The
// size counts rows with no gap between them, and the box must lie within the texture.
void Texture::write(int x, int y, int width, int height, const void* pixels) {
    context->activate();
    context->editTexture(id);
    PixelLayout layout = layoutOf(setup.format);
    const std::size_t size = std::size_t(width) * std::size_t(height) * layout.bytes;
    const bool isInPieces = size <= GraphicsContext::mostInPieces;
    if (isInPieces) {
        glBindBuffer(GL_PIXEL_UNPACK_BUFFER, context->pixelBuffer);
        // Asking for new storage without data lets the driver keep the old one for an upload still
        // under way, instead of waiting for it.
        glBufferData(GL_PIXEL_UNPACK_BUFFER, GLsizeiptr(size), nullptr, GL_STREAM_DRAW);
        context->writeBuffer(GL_PIXEL_UNPACK_BUFFER, 0, pixels, size);
    }
    // While a pixel buffer is bound the last argument is an offset into it, so nullptr means its
    // start. Only level 0 is written: with mipmaps, buildMipmaps() has to follow.
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, layout.parts, layout.type, isInPieces ? nullptr : pixels);
    // Left bound, it would make the next direct upload take its pointer for an offset.
    if (isInPieces) glBindBuffer(GL_PIXEL_UNPACK_BUFFER, 0);
}

void Texture::buildMipmaps() {
    context->activate();
    context->editTexture(id);
    glGenerateMipmap(GL_TEXTURE_2D);
}

RenderTarget::RenderTarget(std::shared_ptr<GraphicsContext> owner, TexturePointer color, TexturePointer depth)
    : context(std::move(owner)), colorTexture(std::move(color)), depthTexture(std::move(depth)) {
    context->activate();
    const unsigned before = context->target;
    glGenFramebuffers(1, &id);
    context->bindTarget(id);
    if (colorTexture) {
        colorTexture->drawnTo = true;
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colorTexture->id, 0);
    } else {
        // With depth alone there is no colour to draw or read. The framebuffer remembers this
        // itself, so it is set just once.
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    }
    if (depthTexture) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depthTexture->id, 0);
    const bool isComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    // Put back before the check is acted on, so that a failure too leaves the context as it was.
    context->bindTarget(before);
    if (isComplete) return;
    // A constructor that throws gets no destructor call, so the number is given back here.
    glDeleteFramebuffers(1, &id);
    throw std::runtime_error("this device can't draw to textures of that kind");
}

// The other constructor makes the framebuffer around the texture; this one adds the one with 4
// points for each pixel. The texture has to be Rgba8, because GL brings points together only
// between equal formats.
RenderTarget::RenderTarget(std::shared_ptr<GraphicsContext> owner, TexturePointer smoothed)
    : RenderTarget(std::move(owner), std::move(smoothed), nullptr) {
    constexpr int points = 4, bytesOfPoint = 4 + 4;  // colour and depth
    const unsigned before = context->target;
    glGenFramebuffers(1, &manyPoints);
    glGenRenderbuffers(2, buffers);
    context->bindTarget(manyPoints);
    for (int i = 0; i < 2; ++i) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffers[i]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, points, i ? GL_DEPTH_COMPONENT24 : GL_RGBA8, width(),
                                         height());
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, i ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER,
                                  buffers[i]);
    }
    context->bindTarget(before);
    LoadedThing::begins(
        this, LoadedThing::Kind::Texture,
        [](const void* thing) {
            const auto& target = *static_cast<const RenderTarget*>(thing);
            // Counts the two buffers alone, as the texture reports itself: 4 points of 8 bytes
            // make 32 bytes a pixel.
            return std::int64_t(target.width()) * target.height() * points * bytesOfPoint;
        },
        "points for smooth edges");
}

// The context names in roughTarget the target whose points are not yet brought together, so a call
// for another one, or a second call, does nothing. The context must be active already.
void RenderTarget::smooth() const {
    if (context->roughTarget != this) return;
    context->roughTarget = nullptr;
    const unsigned before = context->target;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, manyPoints);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, id);
    // The scissor test would cut the copy too. Clearing the record along with it keeps the two in
    // step.
    if (context->state.scissor) glDisable(GL_SCISSOR_TEST);
    context->state.scissor.reset();
    glBlitFramebuffer(0, 0, width(), height(), 0, 0, width(), height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // Binds reading and drawing to one framebuffer again, as the single number in the context
    // assumes.
    glBindFramebuffer(GL_FRAMEBUFFER, context->target = before);
}

RenderTarget::~RenderTarget() {
    if (manyPoints) LoadedThing::ends(this);
    context->activate();
    // The context holds plain pointers to targets, which must not outlive this one.
    if (context->roughTarget == this) context->roughTarget = nullptr;
    if (context->drawnTo == this) context->drawnTo = nullptr;
    if (manyPoints) {
        if (context->target == manyPoints) context->target = 0;
        glDeleteFramebuffers(1, &manyPoints);
        glDeleteRenderbuffers(2, buffers);
    }
    if (context->target == id) context->target = 0;  // as GL itself does
    glDeleteFramebuffers(1, &id);
}

Image RenderTarget::read() const {
    context->activate();
    smooth();
    const unsigned before = context->target;
    // GL refuses to read pixels from a framebuffer with several points for each, so the smoothed
    // one is bound.
    context->bindTarget(id);
    Image image = context->readTarget(width(), height());
    context->bindTarget(before);
    return image;
}

}
