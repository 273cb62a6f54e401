/*
 * Makes the pictures that the ground's shader looks up: repeating grass tiles, softened heights
 * around a green, and the shade of groves. grassTiles draws on the graphics device through Tile,
 * which clears a target once, lays channels into it and builds mipmaps last; the world keeps the
 * result for later calls. GreenHeights and GroveShade compute in their constructors without a
 * device, and leave their points empty where there is nothing to show. The square beside the
 * points turns a place in feet into a place in the picture.
 */
#include "presentation/course/GroundLookups.h"

#include <glm/gtc/packing.hpp>

#include "engine/math/Functions.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/SceneShader.h"
#include "engine/world/World.h"
#include "presentation/course/TreeMeshes.h"

namespace Game {

using namespace engine;

namespace {

// One triangle with corners (-1, -1), (3, -1) and (-1, 3) covers the whole target, so three
// vertices without any attributes are enough.
constexpr std::string_view tileVertex = R"(
void main() {
    gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0);
})";

// Red and alpha swing both ways around 0.5, which stands for no change; the weights of green and
// of blue add up to 1, so these stay within the range of the noise.
constexpr std::string_view turfFragment = R"(
out vec4 color;
void main() {
    vec2 at = gl_FragCoord.xy * canvas.zw;  // all repeats are whole numbers: the tile fits together at its edges
    vec4 one = textureLod(noise, at, 0.0), two = textureLod(noise, at * 2.0 + 0.37, 0.0), five = textureLod(noise, at * 5.0 + 0.71, 0.0);
    vec4 blades = texture(noise, at * 17.0), others = texture(noise, at * 11.0 + 0.5);
    float fine = (blades.r + others.g - 1.0) * 0.7;
    float patches = 0.35 * one.g + 0.65 * two.r, uneven = 0.5 * two.b + 0.35 * five.g + 0.15 * others.b;
    color = vec4(fine * 0.5 + 0.5, patches, uneven, (five.r + five.b - 1.0) * 0.4 + 0.5);
})";

// One blade from each cell of a net, a triangle from root to tip, and once more beyond the edges of the tile.
constexpr std::string_view bladeVertex = R"(
uniform vec3 grass;  // cells in a row; how long and how wide blades are, in cells
out float tone;
float chance(vec2 cell, float number) { return fract(sin(dot(cell, vec2(12.9898, 78.233)) + number * 37.719) * 43758.5453); }
void main() {
    int corner = gl_VertexID % 3, copy = gl_VertexID / 3 % 4, number = gl_VertexID / 12, row = int(grass.x);
    vec2 cell = vec2(number % row, number / row);
    vec2 root = cell + vec2(chance(cell, 2.0), chance(cell, 3.0));
    root += grass.x * mix(vec2(1.0), vec2(-1.0), step(0.5 * grass.x, root)) * vec2(copy % 2, copy / 2);
    float turn = 6.2832 * chance(cell, 1.0), tip = corner == 2 ? 1.0 : 0.0, side = corner == 0 ? -1.0 : 1.0 - tip;
    vec2 way = vec2(cos(turn), sin(turn)) * grass.y * mix(0.6, 1.0, chance(cell, 4.0));
    vec2 at = root + way * tip + vec2(-sin(turn), cos(turn)) * grass.z * side;
    tone = mix(0.30, 0.86, tip) + 0.25 * (chance(cell, 6.0) - 0.5) + 0.07 * side;
    // Tips lie over roots.
    gl_Position = vec4(at / grass.x * 2.0 - 1.0, 1.0 - 1.2 * (tip + 0.6 * chance(cell, 5.0)), 1.0);
})";
constexpr std::string_view bladeFragment = "in float tone; out vec4 color; void main() { color = vec4(tone); }";

// Lays the drawn blades into the one channel that `channel` names. With alpha 0 the blend adds and
// leaves the other channels as they are.
constexpr std::string_view bladesFragment = R"(
out vec4 color;
uniform sampler2D drawn;
uniform vec4 channel;
void main() {
    vec2 at = gl_FragCoord.xy * canvas.zw;
    float tone = texture(drawn, at).r;
    if (channel.a > 0.5) {
        // Foliage: leaves on boughs that are lit from above.
        float boughs = textureLod(noise, at, 0.0).r - textureLod(noise, at + vec2(0.0, 0.03), 0.0).r;
        tone = 0.5 + 1.3 * boughs + 0.75 * (tone - 0.5);
    }
    color = channel * tone;
})";

class Tile {
public:
    Tile(Scenery& scenery, const char* name, int size) : scenery(scenery), device(scenery.device()), size(size) {
        target = device.target(
            device.texture(Texture::Settings{size, size, PixelFormat::Rgba8, Filter::Mipmaps, Wrap::Repeat}));
        LoadedThing::isCalled(target->color().get(), name);
        // The shaders turn pixels into 0 to 1 with canvas.zw, so the frame has to be as large as
        // the tile before anything is filled.
        scenery.writeFrame(View::flat(Vec3(0), Quat(1, 0, 0, 0), 1, size, size, 0, 1));
        device.drawTo(target.get());
        device.clear({0, 0, 0, 0});
    }
    void fill(ShaderProgram& program) {
        program.set("noise", scenery.noise());
        // Set again here, as fillWithBlades has turned the device to its borrowed target by now.
        device.drawTo(target.get());
        // Without alpha a colour is added.
        device.draw(scenery.wholePicture(), program, {.blend = Blend::Premultiplied}, 0, 3);
    }
    // Draws blades as grey tones into a borrowed target first, then copies that into one channel.
    // Each cell takes 12 vertices: a triangle, and three copies moved by a whole tile along x, y
    // or both. With 84 cells, a blade from 83 to 85 comes again from -1 to 1 and closes the left
    // edge.
    void fillWithBlades(const Vec4& channel, int cells, float length, float width) {
        auto blade = device.program("blade", sceneShader(bladeVertex), sceneShader(bladeFragment));
        auto blades = device.program("blades", sceneShader(tileVertex), sceneShader(bladesFragment));
        const RenderTargetPointer between = device.borrow({.width = size, .height = size});
        device.drawTo(between.get());
        device.clear({0.34f, 0.34f, 0.34f, 1});
        blade->set("grass", Vec3(float(cells), length, width));
        // The depth test lets tips cover roots whatever the order in which the cells are drawn.
        device.draw(scenery.wholePicture(), *blade, {.testsDepth = true, .writesDepth = true}, 0, cells * cells * 12);
        blades->set("drawn", between->color());
        blades->set("channel", channel);
        fill(*blades);
    }
    TexturePointer finished() {
        // Only after the last fill, since the smaller levels are made from what is drawn by then.
        target->color()->buildMipmaps();
        return target->color();
    }

private:
    Scenery& scenery;
    GraphicsDevice& device;
    int size;
    RenderTargetPointer target;
};

}

// The first call draws both tiles and leaves the device drawing to one of them, so a caller has to
// set its own target afterwards. `turf` alone tells whether this has been done.
const GrassTiles& grassTiles(Scenery& scenery) {
    auto& tiles = scenery.world.part<GrassTiles>();
    if (!tiles.turf) {
        Tile turf(scenery, "turf", 1024);
        turf.fill(*scenery.device().program("turf", sceneShader(tileVertex), sceneShader(turfFragment)));
        tiles.turf = turf.finished();
        Tile blades(scenery, "blades", 1024);
        blades.fillWithBlades({0, 0, 0, 1}, 30, 2.1f, 0.8f);  // first, as it is the one that writes alpha
        blades.fillWithBlades({1, 0, 0, 0}, 84, 4.2f, 0.42f);
        blades.fillWithBlades({0, 1, 0, 0}, 120, 3.0f, 0.5f);
        blades.fillWithBlades({0, 0, 1, 0}, 48, 5.0f, 0.34f);
        tiles.blades = blades.finished();
    }
    return tiles;
}

namespace {

constexpr int finer = 4;

struct PartOfPicture {
    int column, row, size;
};

// Finds the points of the green and 8 feet around it, and gives a square from their low corner
// with the longer side. From (10, 20) to (40, 70) that is 51 points. It may reach beyond the
// picture, so readers have to clamp; without any green it is a single point just outside.
PartOfPicture aroundGreen(const GroundPicture& picture) {
    constexpr float border = 8;  // feet
    glm::ivec2 low(picture.size), high(0);
    for (int z = 0; z < picture.size; ++z)
        for (int x = 0; x < picture.size; ++x) {
            if (picture.at(GroundPicture::Green, x, z) > border) continue;
            low = glm::min(low, glm::ivec2(x, z));
            high = glm::max(high, glm::ivec2(x, z));
        }
    return {low.x, low.y, std::max({high.x - low.x, high.y - low.y, 0}) + 1};
}

// How much each of the four points around a place counts there, by a cubic spline.
Vec4 splineShares(int step) {
    // The four shares add up to 1. At step 0 they are 1/6, 4/6, 1/6 and 0, so even a point of the
    // picture itself is softened by its neighbours.
    const float t = float(step % finer) / finer, s = 1 - t;
    return Vec4(s * s * s, 3 * t * t * t - 6 * t * t + 4, 3 * s * s * s - 6 * s * s + 4, t * t * t) / 6.0f;
}

}

GreenHeights::GreenHeights(const GroundPicture& picture) {
    if (std::ranges::all_of(picture.values[GroundPicture::Height], [](auto height) { return height == 0; })) return;
    const auto [column, row, size] = aroundGreen(picture);
    const auto heightAt = [&picture](int x, int z) {
        return picture.at(GroundPicture::Height, std::clamp(x, 0, picture.size - 1),
                          std::clamp(z, 0, picture.size - 1));
    };
    const float middle = heightAt(column + size / 2, row + size / 2);  // half floats are exact near 0
    const int fine = size * finer;
    // A spline needs one row before and two after, hence size + 3; row 0 here is row - 1 of the
    // picture. Going along x first and z second takes four reads each time instead of sixteen at
    // once.
    std::vector<float> rows(std::size_t(fine) * std::size_t(size + 3));  // fine along x only, from the row before it on
    for (int z = 0; z < size + 3; ++z)
        for (int x = 0; x < fine; ++x) {
            const Vec4 shares = splineShares(x);
            float& height = rows[std::size_t(z * fine + x)];
            for (int i = 0; i < 4; ++i)
                height += shares[i] * (heightAt(column + x / finer + i - 1, row + z - 1) - middle);
        }
    points.resize(std::size_t(fine) * std::size_t(fine) * 4);
    for (int z = 0; z < fine; ++z) {
        const Vec4 shares = splineShares(z);
        for (int x = 0; x < fine; ++x) {
            float height = 0;
            for (int i = 0; i < 4; ++i) height += shares[i] * rows[std::size_t((z / finer + i) * fine + x)];
            points[std::size_t(z * fine + x) * 4] = glm::packHalf1x16(height);
        }
    }
    // The first point has to lie in the middle of its cell, so the corner is half a fine cell
    // before it. Whoever looks up a height needs no further offset.
    const float cell = picture.cell / finer;
    square = Vec4(picture.cornerX + float(column) * picture.cell - 0.5f * cell,
                  picture.cornerZ + float(row) * picture.cell - 0.5f * cell, 1 / (cell * float(fine)), float(fine));
}

GroveShade::GroveShade(const HoleScene& scene) {
    constexpr float border = 240;  // feet that a shade may reach beyond the foot of its grove
    constexpr float darkest = 0.8f;
    // An inside-out box: if no grove widens it, low stays above high and the constructor leaves
    // without points.
    Vec2 low(1e9f), high(-1e9f);
    for (const auto& plant : scene.plants) {
        if (plant.kind != HoleScene::Plant::Kind::Grove) continue;
        low = glm::min(low, Vec2(plant.foot.x, plant.foot.z));
        high = glm::max(high, Vec2(plant.foot.x, plant.foot.z));
    }
    if (low.x > high.x) return;
    low -= border, high += border;
    // A single grove gives a side of 480 feet, and cells of 0.9375 feet.
    const float side = std::max(high.x - low.x, high.y - low.y), cell = side / size;
    square = Vec4(low, 1 / side, 0);
    std::vector<float> left(std::size_t(size) * size, 1.0f);  // of the sun

    // It falls from the crowns' tops to the foot, wider and darker towards that.
    auto lay = [&](Vec2 middle, Vec2 along, Vec2 half, float share) {
        const Vec2 from = (middle - half.x * 1.3f - low) / cell, to = (middle + half.x * 1.3f - low) / cell;
        for (int z = std::max(int(from.y), 0); z <= std::min(int(to.y), size - 1); ++z)
            for (int x = std::max(int(from.x), 0); x <= std::min(int(to.x), size - 1); ++x) {
                const Vec2 away = low + (Vec2(float(x), float(z)) + 0.5f) * cell - middle;
                const Vec2 shares = Vec2(glm::dot(away, along), along.x * away.y - along.y * away.x) / half;
                // With the edges reversed, the step is 1 up to half the ellipse and 0 from 1.3 on,
                // which is also where the loops end. Shades multiply: two of 0.5 leave a quarter
                // of the sun.
                left[std::size_t(z * size + x)] *= 1 - share * glm::smoothstep(1.3f, 0.5f, glm::length(shares));
            }
    };
    // The lower limit keeps a sun near the horizon from throwing shade without end.
    const Vec2 perFoot = -Vec2(scene.sun.x, scene.sun.z) / std::max(scene.sun.y, 0.2f);  // of height
    for (const auto& plant : scene.plants) {
        if (plant.kind != HoleScene::Plant::Kind::Grove) continue;
        constexpr float across = 0.45f;  // a grove's depth for its length
        constexpr int parts = 3;
        const float turn = plant.turn * engine::degrees, scale = plant.scale * groveGrowth;
        const float radius = treeRadius(plant.kind) * scale;
        const Vec2 foot(plant.foot.x, plant.foot.z), along(engine::cosine(turn), -engine::sine(turn));
        for (int part = 0; part < parts; ++part) {
            const float high = float(part) / parts * treeHeight(plant.kind) * scale;
            lay(foot + perFoot * high, along, Vec2(radius, radius * across) * (1 - 0.12f * float(part)), 0.5f);
        }
    }
    points.reserve(left.size());
    // Stored the other way round, 0 for full sun. Three shades of 0.5 would leave 0.125, but no
    // more than 0.8 is taken, about 204.
    for (const float sun : left) points.push_back(std::uint8_t((1 - std::max(sun, 1 - darkest)) * 255));
}

}
