#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include "engine/picture/GraphicsContext.h"

namespace engine {

namespace {
thread_local GraphicsContext* activeContext = nullptr;

[[noreturn]] void missing(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

// SDL keeps one video driver for the whole process: without a display it is the one that draws off screen.
void startVideo(GraphicsDevice::Settings::Window window) {
    using Window = GraphicsDevice::Settings::Window;
    if (SDL_WasInit(SDL_INIT_VIDEO)) return;
    // Mesa's drawing in software would take much of the game's thread: it has one of its own for that, which must be
    // asked for before it starts. Its remark about this is not for players.
    setenv("mesa_glthread", "true", 0);
    setenv("MESA_DEBUG", "silent", 0);
    const bool isForWindow = window == Window::Shown && GraphicsDevice::hasDisplay();
    if (!GraphicsDevice::hasDisplay()) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // SDL would make an event of Ctrl+C, and only a window's loop reads events.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, isForWindow ? "0" : "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // until Device::keepAwake
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) missing("no picture can be drawn here");
    if (isForWindow && !GraphicsDevice::hasDisplay()) {  // $DISPLAY leads nowhere
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        startVideo(Window::Hidden);
    }
}

bool isSet(const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
}

// Of the current context. For developers without a card, GOLF_CARD=1 says that there is one: the same picture, but slowly,
// also where it is drawn for nobody, as `./render` does.
bool hasNoCard() {
    if (isSet("GOLF_CARD")) return false;
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name && std::string_view(name).find("llvmpipe") != std::string_view::npos;
}
}

WindowDrawnBy windowDrawnBy() { return activeContext ? activeContext->drawnBy : WindowDrawnBy::nobody; }

bool hasWindowLostCard() {
    using Ask = GLenum(GL_APIENTRY*)();
    static const auto ask = [] {
        for (const char* name : {"glGetGraphicsResetStatusEXT", "glGetGraphicsResetStatusKHR"})
            if (void* found = SDL_GL_GetProcAddress(name)) return reinterpret_cast<Ask>(found);
        return Ask();
    }();
    return ask && ask() != GL_NO_ERROR;
}

bool GraphicsDevice::hasDisplay() {
    const char* chosen = SDL_GetCurrentVideoDriver();  // none before the first device
    const std::string_view driver = chosen ? chosen : isSet("SDL_VIDEODRIVER") ? std::getenv("SDL_VIDEODRIVER") : "";
    if (!driver.empty()) return driver != "offscreen" && driver != "dummy";
#if defined(__linux__) && !defined(__ANDROID__)
    return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
#else
    return true;
#endif
}

// A window keeps its shape, and there is room for it: laptops are 768 high. It opens in the middle of the screen.
static void fitOnScreen(int& width, int& height) {
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0 || room.w <= 0 || room.h <= 2 * titleBarHeight) return;
    const float share =
        std::min({1.0f, float(room.w) / float(width), float(room.h - 2 * titleBarHeight) / float(height)});
    width = int(float(width) * share), height = int(float(height) * share);
}

GraphicsContext::GraphicsContext(const GraphicsDevice::Settings& settings)
    : width(settings.width),
      height(settings.height),
      newTextures(glGenTextures),
      newBuffers(glGenBuffers),
      newGeometries(glGenVertexArrays) {
    startVideo(settings.window);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_RED_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    const bool isShown = settings.window == GraphicsDevice::Settings::Window::Shown && GraphicsDevice::hasDisplay();
    // Hidden until there is a picture: see runInWindow.
    unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | SDL_WINDOW_ALLOW_HIGHDPI;
    if (settings.isResizable) flags |= SDL_WINDOW_RESIZABLE;
    if (isShown) fitOnScreen(width, height);
    // One sample for each point: the interface smooths its own edges, and the world has a picture of its own.
    window =
        SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (window) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_LOSE_CONTEXT);
        handle = SDL_GL_CreateContext(window);
        if (!handle) {  // a driver that can't say when the card has failed
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_NO_NOTIFICATION);
            handle = SDL_GL_CreateContext(window);
        }
    }
    if (!handle) missing("no window with OpenGL ES 3.0 can be opened");
    if (isShown || isSet("GOLF_CARD")) drawnBy = hasNoCard() ? WindowDrawnBy::processor : WindowDrawnBy::card;
    activeContext = this;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    pixelBuffer = newBuffers.take();
    glFrontFace(GL_CW);
    glDepthFunc(GL_ALWAYS), glDepthMask(GL_FALSE);  // as in `state`
}

GraphicsContext::~GraphicsContext() {
    if (activeContext == this) activeContext = nullptr;
    SDL_GL_DeleteContext(handle);
    SDL_DestroyWindow(window);
}

void GraphicsContext::activate() {
    if (activeContext == this) return;
    SDL_GL_MakeCurrent(window, handle);
    activeContext = this;
}

void GraphicsContext::bindTexture(int unit, unsigned id) {
    auto& bound = textures[std::size_t(unit)];
    if (bound == id) return;
    if (activeUnit != unit) glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    activeUnit = unit;
    glBindTexture(GL_TEXTURE_2D, id);
    bound = id;
}

// Writing goes to the active unit, and that may be another one although the texture is bound already.
void GraphicsContext::editTexture(unsigned id) {
    bindTexture(0, id);
    if (std::exchange(activeUnit, 0) != 0) glActiveTexture(GL_TEXTURE0);
}

void GraphicsContext::bindGeometry(unsigned id) {
    if (geometry != id) glBindVertexArray(geometry = id);
}

void GraphicsContext::bindTarget(unsigned id) {
    if (target != id) glBindFramebuffer(GL_FRAMEBUFFER, target = id);
}

void GraphicsContext::useProgram(unsigned id) {
    if (program != id) glUseProgram(program = id);
}

unsigned GraphicsContext::Names::take() {
    if (waiting.empty()) {
        waiting.resize(256);
        make(int(waiting.size()), waiting.data());
    }
    const unsigned name = waiting.back();
    waiting.pop_back();
    return name;
}

void GraphicsContext::writeBuffer(unsigned target, std::size_t offset, const void* data, std::size_t size) {
    const std::size_t piece = size > mostInPieces ? size : mostAtOnce;
    for (std::size_t from = 0; from < size; from += piece)
        glBufferSubData(target, GLintptr(offset + from), GLsizeiptr(std::min(piece, size - from)),
                        static_cast<const std::byte*>(data) + from);
}

Image GraphicsContext::readTarget(int width, int height) {
    Image image(width, height);
    std::vector<std::uint8_t> rows(image.pixels.size());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    const std::size_t row = std::size_t(width) * 4, count = std::size_t(height);
    for (std::size_t y = 0; y < count; ++y) std::memcpy(&image.pixels[y * row], &rows[(count - 1 - y) * row], row);
    return image;
}

}
