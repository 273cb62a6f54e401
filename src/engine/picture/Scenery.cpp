/*
 * Draws each camera's view of the world, first those that fill textures, then those for the
 * screen, each group by rising depth. `drawCamera` chooses whether a view goes straight onto its
 * target or into a borrowed picture, which `copy` or the camera's `develop` then lays over the
 * target. `draw` lets the drawables prepare, collects their items in one list, writes the frame's
 * block and only then turns to the target. The list, `brightness` and the block are shared by all
 * views, so a picture drawn during `prepare` has to be finished before the outer one begins to
 * fill them.
 */
#include "engine/picture/Scenery.h"

#include "engine/device/Device.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Material.h"
#include "engine/picture/Noise.h"
#include "engine/picture/SceneShader.h"
#include "engine/picture/View.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// As the shaders' block "Frame" has it.
struct FrameBlock {
    // `writeFrame` copies these bytes as they are, so order and sizes must match the shaders'
    // block. With nothing but a Mat4 and Vec4s there is no padding to think of; a lone float or
    // Vec3 would bring some.
    Mat4 toClip;
    Vec4 eye, sun, eyeRight, eyeUp, eyeAhead, canvas, air, water, day, farAir, farGlow;
};

// Materials may outlive a scenery, and must not take its programs for those of the next.
std::atomic<int> lastRevision = 0;

constexpr std::string_view pictureFragment =
    "in vec2 at; out vec4 color_; void main() { color_ = texture(_MainTex, at); }";
const ShaderKind pictureShader("picture", pictureVertex, pictureFragment);

// Finds the edges of a finished picture and draws along them what frays, at a quarter of the price of several looks at
// each point. Across an edge nothing gets softer.
constexpr std::string_view smoothedFragment = R"(
in vec2 at;
out vec4 color_;
vec3 seen(vec2 place) { return texture(_MainTex, place).rgb; }
void main() {
    vec2 point = 1.0 / vec2(textureSize(_MainTex, 0));
    vec4 around = vec4(bright(seen(at - 0.5 * point)), bright(seen(at + vec2(0.5, -0.5) * point)),
                       bright(seen(at + vec2(-0.5, 0.5) * point)), bright(seen(at + 0.5 * point)));
    vec2 along = vec2(around.z + around.w - around.x - around.y, around.x + around.z - around.y - around.w);
    float calm = max(dot(around, vec4(0.03)), 0.008);  // where nothing is an edge
    along = clamp(along / (min(abs(along.x), abs(along.y)) + calm), -5.0, 5.0) * 0.28 * point;
    color_ = vec4(0.5 * (seen(at - along) + seen(at + along)), 1.0);
})";
const ShaderKind smoothedShader("smoothed", pictureVertex, smoothedFragment);

struct Smoothed {
    Smoothed() { material.shader = "smoothed"; }
    Material material;
};

// Feet: where the haze begins, where it is complete, its most, and the most of the ground mist. Seen from above there
// is less.
struct Air {
    float from, to, haze, mist;
};
constexpr Air levelAir{300, 5200, 0.88f, 0.42f}, airFromAbove{1200, 9000, 0.60f, 0.10f};

}

// The revision comes from the counter that all sceneries share, so even a new scenery without
// keywords differs from every earlier one.
Scenery::Scenery(World& world) : world(world), revision(++lastRevision) {
    enum class Onto { Textures, Screen };
    auto drawAll = [this](Onto where) {
        if (!this->world.part<Graphics>().hasDevice()) return;
        seconds = this->world.time.game;
        inTurn.clear();
        // `upper_bound` puts a camera behind those of equal depth, so they keep the order of
        // `cameras`: depths 0, -1, 0 become -1, first 0, second 0. A camera qualifies when having
        // a target and wanting textures are both true or both false.
        for (Camera* camera : cameras)
            if ((where == Onto::Textures) == (camera->target() != nullptr))
                inTurn.insert(std::ranges::upper_bound(inTurn, camera->depth, {}, &Camera::depth), camera);
        for (Camera* camera : inTurn) drawCamera(*camera);
    };
    world.offscreenCameras.subscribe(this, [drawAll] { drawAll(Onto::Textures); });
    world.mainCamera.subscribe(this, [drawAll] { drawAll(Onto::Screen); });
}
Scenery::~Scenery() = default;

GraphicsDevice& Scenery::device() {
    GraphicsDevice& device = world.part<Graphics>().device();
    // Filled at the first call and not in the constructor, because the white texture needs a
    // device. Everything here must go through this method, or `standard` might still be empty when
    // a program takes its values.
    if (standard.isEmpty()) {
        standard.set("color", Vec4(1));
        standard.set("_TintColor", Vec4(1));
        standard.set("_Intensity", 1.0f);
        standard.set("_Fade", 1.0f);
        standard.set("_MainTex_ST", Vec4(1, 1, 0, 0));
        // Multiplying by white changes nothing, so a shader that tints its picture also works for
        // a material that has none.
        constexpr std::array<std::uint8_t, 4> white{255, 255, 255, 255};
        standard.set("_MainTex", device.texture(Texture::Settings{}, white.data()));
    }
    return device;
}

const TexturePointer& Scenery::noise() {
    if (!noiseTile) {
        // The namespace has to be named: inside the class, the member `noiseTile` hides the
        // function.
        const auto& pixels = engine::noiseTile();
        noiseTile = device().texture(Texture::Settings{256, 256, PixelFormat::Rgba8, Filter::Mipmaps, Wrap::Repeat},
                                     pixels.data());
        LoadedThing::isCalled(noiseTile.get(), "noise");
    }
    return noiseTile;
}

const Geometry& Scenery::wholePicture() {
    // No vertex buffers at all: the shader makes the corners from gl_VertexID, and whoever draws
    // this asks for 3 points.
    if (!corners) corners = device().geometry({});
    return *corners;
}

void Scenery::enable(const std::string& keyword) {
    // A keyword that is already there leaves the revision alone, so programs made for it stay
    // valid. With two sceneries at 1 and 2, enabling a new one in the first gives it 3.
    if (std::find(keywordList.begin(), keywordList.end(), keyword) != keywordList.end()) return;
    keywordList.push_back(keyword);
    revision = ++lastRevision;
}

void Scenery::disable(const std::string& keyword) {
    if (std::erase(keywordList, keyword)) revision = ++lastRevision;
}

void Scenery::writeFrame(const View& view) {
    FrameBlock block;
    block.toClip = view.toClip;
    block.eye = Vec4(view.eye, view.pixelAngle);
    // After a day of 86,400 seconds a float would move in steps of 1/128 second; below 3600 they
    // are 1/4096 at most. The price is that the shaders' time jumps back to 0 every hour.
    constexpr double hour = 3600;  // floats stay exact enough
    block.sun = Vec4(atmosphere.sun, float(std::fmod(seconds, hour)));
    block.eyeRight = Vec4(view.right, view.pixelWidth);
    block.eyeUp = Vec4(view.up, pixelsInUnit(view));
    block.eyeAhead = Vec4(view.ahead, view.purpose == View::Purpose::Mirror);
    block.canvas = Vec4(view.width, view.height, 1 / float(view.width), 1 / float(view.height));
    // A mirror's view looks up where the eye looks down, hence the other sign.
    float down = view.purpose == View::Purpose::Mirror ? view.ahead.y : -view.ahead.y;
    // Looking down at 0.475, half way between both limits, gives 0.5: the haze then begins at 750
    // feet, is complete at 7100, and is 0.74 at its most.
    float above = glm::smoothstep(0.35f, 0.6f, down);
    auto mixed = [&](float Air::*part) { return glm::mix(levelAir.*part, airFromAbove.*part, above); };
    float much = atmosphere.hasHaze ? 1 : 0;
    // A haze of 2 halves both distances, 300 to 150 and 5200 to 2600. It must be above 0;
    // `hasHaze` is the way to have none.
    const float from = mixed(&Air::from) / atmosphere.haze, to = mixed(&Air::to) / atmosphere.haze;
    // Stored as start and inverse length, so that a shader needs one subtraction and one product:
    // at 2750 feet, (2750 - 300) / 4900 = 0.5.
    block.air = Vec4(from, 1 / (to - from), mixed(&Air::haze) * much, mixed(&Air::mist) * atmosphere.haze * much);
    block.water = Vec4(atmosphere.waterHeight, above, brightness, 0);
    constexpr Vec3 evening(1.08f, 0.93f, 0.70f);
    const Vec2 day = daylight();
    block.day = Vec4(glm::mix(Vec3(1), evening, day.y), day.x);
    const Vec4 closed = inLight(Color::rgb(0xC9D0D4)), clear = inLight(Color::rgb(0xE9E6DF));
    block.farAir = Vec4(Vec3(glm::mix(closed, clear, day.x)), 0);
    block.farAir = Vec4(Vec3(shared.get("horizon", block.farAir)), 0);
    block.farGlow = inLight(Color::rgb(0xFFD8A0, day.x));
    // Fog replaces the start, length and strength of the haze computed above, so this must stay
    // behind them. Seen from above it begins further off, by up to the eye's height over the
    // water: 500 feet up with `above` at 0.5 adds 250. A reach shorter than one foot counts as
    // one, which also avoids dividing by 0.
    if (shared.find(AirNames::fogTint) && atmosphere.hasHaze) {
        constexpr float glowInFog = 0.3f;
        const Vec2 reach = shared.get(AirNames::fogReach, Vec2(0, 1));
        block.farAir = shared.get<Vec4>(AirNames::fogTint);
        block.farGlow.w *= glowInFog;
        block.air.x = reach.x + above * std::max(view.eye.y - atmosphere.waterHeight, 0.0f);
        block.air.y = 1 / std::max(reach.y, 1.0f);
        block.air.z = block.farAir.w;
    }
    if (!frameBlock) frameBlock = device().buffer(GpuBuffer::Use::Block);
    frameBlock->write(&block, sizeof block);
    // Binding 0 is the one that ShaderProgram gives to the block "Frame".
    device().bindBlock(0, *frameBlock);
}

Vec2 Scenery::screenSize() {
    if (screen) return {screen->width(), screen->height()};
    if (world.part<Graphics>().hasDevice()) return {device().width(), device().height()};
    const auto plain = world.settings().device->screen();
    return {plain.width, plain.height};
}

void Scenery::drawCamera(const Camera& camera) {
    RenderTarget* target = camera.target() ? camera.target().get() : screen.get();
    const Vec2 whole = camera.target() ? Vec2(target->width(), target->height()) : screenSize();
    View view = camera.view();
    // `viewFrom.y` counts from the bottom, the box from the top: a view 400 high at 0 on a screen
    // of 1000 starts at row 600.
    const ScissorBox part{int(whole.x * camera.viewFrom.x), int(whole.y * (1 - camera.viewFrom.y)) - view.height,
                          view.width, view.height};
    // What is laid over the world is drawn in full, right onto it.
    const bool isWorld = camera.background == Background::Sky;
    // In the order of PictureQuality, whose value is the index. Medium quality at a resolution of
    // 0.5 gives 0.4 each way, so 1920 points become 768.
    constexpr float scales[] = {0.7f, 0.8f, 1};
    const float scale = isWorld && !camera.target() ? scales[int(quality)] * resolution : 1;
    const PictureEdges drawn = isWorld && quality != PictureQuality::low ? edges : PictureEdges::asDrawn;
    const bool isFinished = scale == 1 && drawn == PictureEdges::asDrawn && !camera.effect && !camera.develop;
    // With no later step, the detour through a borrowed picture is spared. A camera that clears
    // only the depth has to take this way in any case, since what it draws over is in the target
    // and not in a borrowed picture.
    if (isFinished || camera.background == Background::Depth) {
        view.left = part.x;
        view.top = part.y;
        return draw(view, target, camera.background, camera.color, part);
    }
    view.resize(std::max(int(float(view.width) * scale), 1), std::max(int(float(view.height) * scale), 1));
    const Texture::Settings picture{.width = view.width, .height = view.height};
    RenderTargetPointer between = device().borrow(
        picture, drawn == PictureEdges::smooth ? GraphicsDevice::With::smoothEdges : GraphicsDevice::With::depth);
    draw(view, between.get(), camera.background, camera.color);
    // `develop` takes over the whole last step, so neither effect nor softening happens. A
    // camera's own effect likewise takes the place of the softening.
    if (camera.develop) return camera.develop(between->color(), target, part);
    const Material* through = camera.effect.get();
    if (!through && drawn == PictureEdges::softened) through = &world.part<Smoothed>().material;
    copy(between->color(), target, part, through);
}

void Scenery::copy(const TexturePointer& from, RenderTarget* to, const std::optional<ScissorBox>& part,
                   const Material* through, std::string_view pass) {
    if (!unchanged) {
        auto material = std::make_shared<Material>();
        material->shader = "picture";
        unchanged = std::move(material);
    }
    if (!through) through = unchanged.get();
    ShaderProgram& program = through->program(*this, pass);
    program.take(std::array<const Properties*, 3>{&standard, &shared, &through->values});
    // After `take`, or the white picture from `standard` or one of the material's own would be
    // laid over the target.
    program.set("_MainTex", from);
    device().drawTo(to);
    if (part) device().setViewport(*part);
    device().draw(wholePicture(), program, {.blend = through->blend}, 0, 3);
}

// Many drivers finish a program only when something is drawn with it.
void Scenery::makeReady(const Material& material, std::string_view way) {
    // The triangle goes to a borrowed target, so nothing of it shows in the window.
    RenderTargetPointer nowhere = device().borrow({});
    device().drawTo(nowhere.get());
    device().draw(wholePicture(), material.program(*this, way),
                  {.blend = material.blend, .testsDepth = material.testsDepth}, 0, 3);
}

void Scenery::draw(const View& view, RenderTarget* target, Background background, const Color& color,
                   const std::optional<ScissorBox>& part) {
    shared.set("noise", noise());
    // A `prepare` may call `draw` again, as Shade does. That empties the list and changes target
    // and block, so all of them run before any of it is set up here. Neither loop allows `add` or
    // `remove` meanwhile, as they would change the vector being walked.
    for (Drawable* drawable : drawables)
        if (drawable->isSeenBy(view)) drawable->prepare(*this, view);

    list.clear();
    if (background == Background::Sky) {
        if (!sky) sky = std::make_unique<Sky>();
        sky->draw(*this, view, list);
    }
    for (Drawable* drawable : drawables)
        if (drawable->isSeenBy(view)) drawable->draw(*this, view, list);

    // What ends up in another picture is darkened there.
    if (view.purpose == View::Purpose::Picture)
        brightness = 1 - glm::clamp(shared.get<float>("_GlobalDim"), 0.0f, 1.0f);
    // The block is where the shaders get the brightness: a "_GlobalDim" of 0.3 gives 0.7. It
    // returns to 1 afterwards, so that other views and calls of `writeFrame` from outside are not
    // darkened.
    writeFrame(view);
    brightness = 1;
    device().drawTo(target);
    if (part) device().setViewport(*part);
    // Behind a sky the colour needs no clearing, because the sky covers every point.
    if (background == Background::Color)
        device().clear(color, part);
    else
        device().clearDepth();
    list.draw(device(), view.purpose, {&standard, &shared});
}

}
