/*
 * Reads the window back from OpenGL without stalling, through a ring of three pixel buffers.
 * WindowPictures::take copies the window to `whole`, shrinks that into `small`, starts a read into
 * a free buffer and sets a fence behind it. WindowPictures::next looks whether the oldest fence
 * has passed and only then maps its buffer. `oldest` and `count` tell which buffers are in use,
 * and pictures come out in the order in which they were taken.
 */
#include <GLES3/gl3.h>

#include "engine/film/ScreenRecorder.h"

namespace engine {

static void makeTarget(unsigned (&target)[2], int width, int height) {
    // Names are made once; a later call gives the same renderbuffer new storage of another size.
    if (!target[0]) glGenFramebuffers(1, &target[0]), glGenRenderbuffers(1, &target[1]);
    glBindRenderbuffer(GL_RENDERBUFFER, target[1]);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, target[0]);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target[1]);
}

static void copy(unsigned from, int fromWidth, int fromHeight, unsigned to, int width, int height) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    const bool isSame = fromWidth == width && fromHeight == height;
    // At exactly half the size, the linear filter reads between four points and so gives their
    // mean.
    glBlitFramebuffer(0, 0, fromWidth, fromHeight, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      isSame ? GL_NEAREST : GL_LINEAR);
}

WindowPictures::WindowPictures(GraphicsDevice& device, int width, int height)
    : device(device), width(width), height(height) {
    device.drawTo(nullptr);
    makeTarget(small, width, height);
    for (Fetch& fetch : fetches) {
        glGenBuffers(1, &fetch.buffer);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, fetch.buffer);
        glBufferData(GL_PIXEL_PACK_BUFFER, GLsizeiptr(width) * height * 4, nullptr, GL_STREAM_READ);
    }
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

WindowPictures::~WindowPictures() {
    device.drawTo(nullptr);
    for (Fetch& fetch : fetches) {
        if (fetch.arrival) glDeleteSync(static_cast<GLsync>(fetch.arrival));
        glDeleteBuffers(1, &fetch.buffer);
    }
    // `whole` may still be zero when nothing was ever taken; OpenGL ignores deletes of 0.
    for (auto* target : {&whole, &small}) {
        glDeleteFramebuffers(1, &(*target)[0]);
        glDeleteRenderbuffers(1, &(*target)[1]);
    }
}

// The window may have smooth edges: its points become one each before the picture can be made smaller.
void WindowPictures::makeWhole() {
    // Checked at each take, as the window's size may change during a film. The small picture keeps
    // its size, so the window is then stretched to fit.
    if (wholeWidth == device.width() && wholeHeight == device.height()) return;
    wholeWidth = device.width(), wholeHeight = device.height();
    makeTarget(whole, wholeWidth, wholeHeight);
}

void WindowPictures::take(double seconds) {
    if (count == int(std::size(fetches))) return;
    // With `oldest` 2 and one on its way, this is slot (2 + 1) % 3 = 0.
    Fetch& fetch = fetches[(oldest + count++) % int(std::size(fetches))];
    RenderTarget* before = device.target();
    device.drawTo(nullptr);
    device.clearDepth();  // of the whole window: what was drawn last may have been a part of it
    makeWhole();
    // Smooth edges can only be resolved between areas of equal size, so this step does not scale;
    // the next one does.
    copy(0, wholeWidth, wholeHeight, whole[0], wholeWidth, wholeHeight);
    copy(whole[0], wholeWidth, wholeHeight, small[0], width, height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, small[0]);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, fetch.buffer);
    // With a pack buffer bound, the last argument is an offset into it, and the call need not wait
    // for the points.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    // Must come after the read: once this fence has passed, the buffer is filled.
    fetch.arrival = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    fetch.seconds = seconds;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    device.drawTo(before);
}

std::optional<FilmPicture> WindowPictures::next() {
    if (count == 0) return std::nullopt;
    Fetch& fetch = fetches[oldest];
    device.drawTo(device.target());
    // A timeout of 0 only asks. The flush makes sure that the fence is sent off and can pass at
    // some time.
    const GLenum state = glClientWaitSync(static_cast<GLsync>(fetch.arrival), GL_SYNC_FLUSH_COMMANDS_BIT, 0);
    if (state == GL_TIMEOUT_EXPIRED) return std::nullopt;
    // The slot is free from here on, but its buffer is not written again before the next take, so
    // it can still be read below.
    glDeleteSync(static_cast<GLsync>(std::exchange(fetch.arrival, nullptr)));
    oldest = (oldest + 1) % int(std::size(fetches));
    --count;

    FilmPicture picture{std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4), fetch.seconds};
    glBindBuffer(GL_PIXEL_PACK_BUFFER, fetch.buffer);
    const auto size = GLsizeiptr(picture.points.size());
    if (const void* points = glMapBufferRange(GL_PIXEL_PACK_BUFFER, 0, size, GL_MAP_READ_BIT)) {
        std::memcpy(picture.points.data(), points, picture.points.size());
        glUnmapBuffer(GL_PIXEL_PACK_BUFFER);
    }
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    return picture;
}

}
