#include "engine/picture/Scenery.h"

#include "engine/picture/Noise.h"
#include "engine/picture/Sky.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// As the shaders' block "Frame" has it.
struct FrameBlock {
    Mat4 toClip;
    Vec4 eye, sun, eyeRight, eyeUp, eyeAhead, canvas, air, water;
};

constexpr float canvasWidth = 1080;  // sizes that hold on the screen are given for a picture this wide

// Feet: where the haze begins, where it is complete, its most, and the most of the ground mist. Seen from above there is less.
struct Air { float from, to, haze, mist; };
constexpr Air levelAir{300, 5200, 0.88f, 0.42f}, airFromAbove{1200, 9000, 0.60f, 0.10f};

}

Scenery::Scenery(World& world) : world(world) {}
Scenery::~Scenery() = default;

GraphicsDevice& Scenery::device() { return world.part<Graphics>().device(); }

const TexturePointer& Scenery::noise() {
    if (!noiseTile) {
        auto pixels = engine::noiseTile();
        noiseTile = device().texture(Texture::Settings{256, 256, PixelFormat::Rgba8, Filter::Mipmaps, Wrap::Repeat}, pixels.data());
    }
    return noiseTile;
}

const Geometry& Scenery::wholePicture() {
    if (!corners) corners = device().geometry({});
    return *corners;
}

void Scenery::writeFrame(const View& view) {
    FrameBlock block;
    block.toClip = view.toClip;
    block.eye = Vec4(view.eye, view.pixelAngle);
    constexpr double hour = 3600;  // floats stay exact enough
    block.sun = Vec4(atmosphere.sun, float(std::fmod(seconds, hour)));
    block.eyeRight = Vec4(view.right, view.pixelWidth);
    block.eyeUp = Vec4(view.up, float(view.width) / canvasWidth);
    block.eyeAhead = Vec4(view.ahead, view.purpose == View::Purpose::Mirror);
    block.canvas = Vec4(view.width, view.height, 1 / float(view.width), 1 / float(view.height));
    float down = view.purpose == View::Purpose::Mirror ? view.ahead.y : -view.ahead.y;
    float above = glm::smoothstep(0.35f, 0.6f, down);
    auto mixed = [&](float Air::*part) { return glm::mix(levelAir.*part, airFromAbove.*part, above); };
    float much = atmosphere.hasHaze ? 1 : 0;
    float from = mixed(&Air::from);
    block.air = Vec4(from, 1 / (mixed(&Air::to) - from), mixed(&Air::haze) * much, mixed(&Air::mist) * much);
    block.water = Vec4(atmosphere.waterHeight, above, 0, 0);
    if (!frameBlock) frameBlock = device().buffer(GpuBuffer::Use::Block);
    frameBlock->write(&block, sizeof block);
    device().bindBlock(0, *frameBlock);
}

void Scenery::draw(const View& view, RenderTarget* target, Background background, const Color& color) {
    shared.set("noise", noise());
    for (Drawable* drawable : drawables)
        if (drawable->layers() & view.layers) drawable->prepare(*this, view);

    DrawList list;
    if (background == Background::Sky) {
        if (!sky) sky = std::make_unique<Sky>();
        sky->draw(*this, view, list);
    }
    for (Drawable* drawable : drawables)
        if (drawable->layers() & view.layers) drawable->draw(*this, view, list);

    writeFrame(view);
    device().drawTo(target);
    if (background == Background::Color) device().clear(color);
    else device().clearDepth();
    list.draw(device(), view.purpose, shared);
}

}
