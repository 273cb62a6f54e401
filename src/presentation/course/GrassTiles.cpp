#include "presentation/course/GrassTiles.h"

#include "engine/object/LoadedThing.h"
#include "engine/picture/SceneShader.h"
#include "engine/world/World.h"

namespace Game {

namespace {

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

constexpr std::string_view bladesFragment = R"(
out vec4 color;

float chance(vec2 cell, float number) { return fract(sin(dot(cell, vec2(12.9898, 78.233)) + number * 37.719) * 43758.5453); }

// Blades that lie over each other, one from each cell of a net: dark at the root, light at the tip. `lengths` in cells.
float grass(vec2 at, float cells, float lengths, float thick) {
    at *= cells;
    vec2 here = floor(at);
    float highest = -1.0, tone = 0.37;
    for (int i = -3; i <= 3; ++i)
        for (int j = -3; j <= 3; ++j) {
            vec2 cell = here + vec2(i, j), own = mod(cell, cells);
            float turn = 6.2832 * chance(own, 1.0);
            vec2 way = vec2(cos(turn), sin(turn)), from = at - cell - vec2(chance(own, 2.0), chance(own, 3.0));
            float along = dot(from, way) / (lengths * mix(0.6, 1.0, chance(own, 4.0)));
            float aside = abs(dot(from, vec2(-way.y, way.x))) / (thick * (1.0 - 0.7 * max(along, 0.0)));
            float high = along + 0.6 * chance(own, 5.0);
            if (along < 0.0 || along > 1.0 || aside > 1.0 || high < highest) continue;
            highest = high;
            tone = mix(0.32, 0.82, along) + 0.25 * (chance(own, 6.0) - 0.5) + 0.12 * (1.0 - aside);
        }
    return tone;
}

void main() {
    vec2 at = gl_FragCoord.xy * canvas.zw;
    // Foliage: leaves on boughs that are lit from above.
    float boughs = textureLod(noise, at, 0.0).r - textureLod(noise, at + vec2(0.0, 0.03), 0.0).r;
    float leaves = 0.5 + 1.3 * boughs + 0.75 * (grass(at, 30.0, 1.9, 0.45) - 0.5);
    color = vec4(grass(at, 56.0, 2.6, 0.28), grass(at, 90.0, 1.8, 0.34), grass(at, 30.0, 2.9, 0.26), leaves);
})";

TexturePointer drawTile(Scenery& scenery, const char* name, int size, std::string_view fragment) {
    GraphicsDevice& device = scenery.device();
    auto target =
        device.target(device.texture(Texture::Settings{size, size, PixelFormat::Rgba8, Filter::Mipmaps, Wrap::Repeat}));
    auto program = device.program(name, sceneShader(tileVertex), sceneShader(fragment));
    scenery.writeFrame(View::flat(Vec3(0), Quat(1, 0, 0, 0), 1, size, size, 0, 1));
    program->set("noise", scenery.noise());
    device.drawTo(target.get());
    device.draw(scenery.wholePicture(), *program, {}, 0, 3);
    target->color()->buildMipmaps();
    LoadedThing::isCalled(target->color().get(), name);
    return target->color();
}

}

const GrassTiles& grassTiles(Scenery& scenery) {
    auto& tiles = scenery.world.part<GrassTiles>();
    if (!tiles.turf) {
        tiles.turf = drawTile(scenery, "turf", 1024, turfFragment);
        tiles.blades = drawTile(scenery, "blades", 512, bladesFragment);
    }
    return tiles;
}

}
