/*
 * Draws the two shared grass textures on the graphics device when they are first asked for, and
 * keeps them as a part of the world. A Tile clears its target, takes one or more fills and then
 * hands out the texture with its mipmaps. The turf needs a single fill from noise. The blades need
 * four, one for each channel: triangles are drawn to a borrowed target, and their tone is then
 * added to the tile.
 */
#include "presentation/course/GrassTiles.h"

#include "engine/object/LoadedThing.h"
#include "engine/picture/SceneShader.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

namespace {

// Three vertices at (-1, -1), (3, -1) and (-1, 3) make one triangle that covers the whole target.
constexpr std::string_view tileVertex = R"(
void main() {
    gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0);
})";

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

// Only the red of the drawn blades is read, and `channel` decides where it lands. Foliage softens
// the blades' contrast around 0.5: a tone of 0.86 becomes 0.77 before the boughs are added.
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
        scenery.writeFrame(View::flat(Vec3(0), Quat(1, 0, 0, 0), 1, size, size, 0, 1));
        device.drawTo(target.get());
        device.clear({0, 0, 0, 0});
    }
    void fill(ShaderProgram& program) {
        program.set("noise", scenery.noise());
        // Set again because fillWithBlades has drawn to another target. It is not cleared here, so
        // earlier fills remain.
        device.drawTo(target.get());
        // Without alpha a colour is added.
        device.draw(scenery.wholePicture(), program, {.blend = Blend::Premultiplied}, 0, 3);
    }
    void fillWithBlades(const Vec4& channel, int cells, float length, float width) {
        auto blade = device.program("blade", sceneShader(bladeVertex), sceneShader(bladeFragment));
        auto blades = device.program("blades", sceneShader(tileVertex), sceneShader(bladesFragment));
        const RenderTargetPointer between = device.borrow({.width = size, .height = size});
        device.drawTo(between.get());
        // The gaps between blades get a tone close to that of the roots, which is around 0.30.
        device.clear({0.34f, 0.34f, 0.34f, 1});
        blade->set("grass", Vec3(float(cells), length, width));
        // Each cell takes 12 vertices: 3 corners for 4 copies, three of them moved by a whole
        // tile. In a row of 84, a blade rooted at 83.5 is also drawn at -0.5, so its tip comes in
        // at the other edge. The depth test decides which blade lies on top, whatever the order of
        // drawing.
        device.draw(scenery.wholePicture(), *blade, {.testsDepth = true, .writesDepth = true}, 0, cells * cells * 12);
        blades->set("drawn", between->color());
        blades->set("channel", channel);
        fill(*blades);
    }
    TexturePointer finished() {
        // The small levels are made from the full picture, so this comes after the last fill.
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

const GrassTiles& grassTiles(Scenery& scenery) {
    auto& tiles = scenery.world.part<GrassTiles>();
    // The turf stands for both textures, as they are made together.
    if (!tiles.turf) {
        Tile turf(scenery, "turf", 1024);
        // On a target cleared to zero, premultiplied blending stores all four channels as they
        // are, alpha included.
        turf.fill(*scenery.device().program("turf", sceneShader(tileVertex), sceneShader(turfFragment)));
        tiles.turf = turf.finished();
        Tile blades(scenery, "blades", 1024);
        // Blending keeps 1 - alpha of what is there: an alpha of 0.8 written last would leave a
        // fifth of the other channels.
        blades.fillWithBlades({0, 0, 0, 1}, 30, 2.1f, 0.8f);  // first, as it is the one that writes alpha
        // The width goes to both sides of the root, so 0.42 makes a base 0.84 cells wide. Lengths
        // vary from 0.6 to 1 times 4.2 cells.
        blades.fillWithBlades({1, 0, 0, 0}, 84, 4.2f, 0.42f);
        blades.fillWithBlades({0, 1, 0, 0}, 120, 3.0f, 0.5f);
        blades.fillWithBlades({0, 0, 1, 0}, 48, 5.0f, 0.34f);
        tiles.blades = blades.finished();
    }
    return tiles;
}

}
