#pragma once
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/WindowLoop.h"

struct SDL_Window;

namespace engine {

// Of a window, in points. Some systems add it above the window, others push that down by as much.
inline constexpr int titleBarHeight = 32;

// Window, GL context, and what is bound in it, so that nothing is set twice. For the layer's own files only.
class GraphicsContext {
public:
    explicit GraphicsContext(const GraphicsDevice::Settings& settings);
    ~GraphicsContext();
    GraphicsContext& operator=(GraphicsContext&&) = delete;

    void activate();  // several devices may live in one process

    SDL_Window* window = nullptr;
    void* handle = nullptr;
    int width = 0, height = 0;
    WindowDrawnBy drawnBy = WindowDrawnBy::nobody;

    // Names for what is made next. Each answer of a driver with a thread of its own waits until all that was drawn
    // before is done, so many are asked for at once.
    class Names {
    public:
        explicit Names(void (*make)(int count, unsigned* names)) : make(make) {}
        unsigned take();

    private:
        void (*make)(int, unsigned*);
        std::vector<unsigned> waiting;
    };
    Names newTextures, newBuffers, newGeometries;

    static constexpr int textureUnits = 16;
    std::array<unsigned, textureUnits> textures{};
    unsigned program = 0, geometry = 0, target = 0;
    DrawState state;                  // of the last drawing
    RenderTarget* drawnTo = nullptr;  // none is the window
    // Drawn to with many points, which have not become its picture yet.
    const RenderTarget* roughTarget = nullptr;
    unsigned framesShown = 0;

    void bindTexture(int unit, unsigned id);
    void editTexture(unsigned id);  // what is written next goes to it
    void bindGeometry(unsigned id);
    void bindTarget(unsigned id);
    void useProgram(unsigned id);

    // To the bound buffer. A driver with a thread of its own takes small pieces along; for a large one it would let us
    // wait until all that was drawn before is done.
    void writeBuffer(unsigned target, std::size_t offset, const void* data, std::size_t size);
    static constexpr std::size_t mostAtOnce = 8000, mostInPieces = 4 << 20;  // bytes
    unsigned pixelBuffer = 0;  // through which textures get their points, for the same reason

    Image readTarget(int width, int height);  // what is bound, with its top row first

private:
    int activeUnit = 0;
};

}
