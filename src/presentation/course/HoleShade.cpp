#include "presentation/course/HoleShade.h"

#include "engine/picture/SceneShader.h"

namespace Game {

using namespace engine;

namespace {

constexpr std::string_view depthVertex = R"(
layout(location = 0) in vec3 point;
void main() { gl_Position = toClip * vec4(point, 1.0); })";
constexpr std::string_view depthFragment = "out vec4 color; void main() { color = vec4(1.0); }";

// The ground from above, each place where the finished picture has it.
constexpr std::string_view shadeVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec3 slope;
uniform vec4 square;
out vec3 place;
out vec3 normal;
void main() {
    place = point;
    normal = slope;
    gl_Position = vec4((point.xz - square.xy) * square.z * 2.0 - 1.0, 0.0, 1.0);
})";

constexpr std::string_view shadeFragmentText = R"(
in vec3 place;
in vec3 normal;
out vec4 color;
uniform sampler2D depths;
uniform vec3 range;  // feet from the nearest to the furthest depth; how much of the depth picture a foot is, across and up

// A place within one foot, flattened as the sun sees the ground.
vec2 spiral(int i, float turn) {
    float angle = float(i) * 2.39996 + turn, far = sqrt((float(i) + 0.5) / 20.0);
    return vec2(cos(angle), sin(angle) * sun.y) * far;
}

void main() {
    vec3 here = (toClip * vec4(place, 1.0)).xyz * 0.5 + 0.5;
    // The ground beside this place lies nearer or further: how much for each foot.
    vec2 lean = -vec2(dot(normal, eyeRight.xyz), dot(normal, eyeUp.xyz)) / min(dot(normal, eyeAhead.xyz), -0.08) / range.x;
    float depth = here.z - 0.5 / range.x;
    float turn = fract(dot(floor(gl_FragCoord.xy), vec2(0.7549, 0.5698))) * 6.2832;
    float between = 0.0, count = 0.0;
    for (int i = 0; i < 20; ++i) {
        vec2 beside = spiral(i, turn) * 4.0;
        float hidden = depth + dot(lean, beside) - textureLod(depths, here.xy + beside * range.yz, 0.0).r;
        if (hidden > 0.0) { between += hidden; count += 1.0; }
    }
    float visible = 1.0;
    if (count > 0.0) {
        // The further a crown is from its shade, the softer that gets.
        float blur = clamp(0.5 + 0.03 * between / count * range.x, 0.6, 4.0), hidden = 0.0;
        for (int i = 0; i < 20; ++i) {
            vec2 beside = spiral(i, turn) * blur;
            hidden += step(textureLod(depths, here.xy + beside * range.yz, 0.0).r, depth + dot(lean, beside));
        }
        visible = 1.0 - hidden / 20.0;
    }
    color = vec4(visible, 1.0, 1.0, 1.0);
})";

constexpr std::string_view crownVertex = R"(
layout(location = 0) in vec4 point;
uniform vec4 square;
out vec2 from;
void main() {
    from = point.zw;
    gl_Position = vec4((point.xy - square.xy) * square.z * 2.0 - 1.0, 0.0, 1.0);
})";
constexpr std::string_view crownFragment = R"(
in vec2 from;
out vec4 color;
void main() { color = vec4(1.0, 1.0 - 0.55 * smoothstep(1.0, 0.25, length(from)), 1.0, 1.0); })";

constexpr std::string_view softenVertex = R"(
out vec2 at;
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    at = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
})";
constexpr std::string_view softenFragment = R"(
in vec2 at;
out vec4 color;
uniform sampler2D rough;
void main() {
    vec2 t = 1.0 / vec2(textureSize(rough, 0));
    vec4 sum = texture(rough, at) * 2.0;
    sum += texture(rough, at + vec2(t.x, t.y) * 0.75) + texture(rough, at + vec2(-t.x, t.y) * 0.75);
    sum += texture(rough, at + vec2(t.x, -t.y) * 0.75) + texture(rough, at - vec2(t.x, t.y) * 0.75);
    color = sum / 6.0;
})";

// Two triangles over each crown and a little more.
std::vector<Vec4> crownQuads(const HoleScene& scene) {
    std::vector<Vec4> corners;
    for (const auto& plant : scene.plants) {
        if (plant.kind == HoleScene::Plant::Kind::Grove) continue;
        float reach = treeRadius(plant.kind) * plant.scale * 1.35f;
        for (Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(-1, -1), Vec2(1, 1), Vec2(1, -1)})
            corners.push_back({plant.foot.x + corner.x * reach, plant.foot.z + corner.y * reach, corner.x, corner.y});
    }
    return corners;
}

}

TexturePointer makeHoleShade(Scenery& scenery, const HoleScene& scene, GroundRenderer& ground, PlantRenderer& plants, int size) {
    GraphicsDevice& device = scenery.device();
    const float side = scene.picture.cell * float(scene.picture.size);
    Vec3 middle(scene.picture.cornerX + side / 2, 0, scene.picture.cornerZ + side / 2);

    // Seen from the sun the square is half as high as wide, and the depths are stretched to use all points.
    constexpr float away = 2000, nearest = 600, furthest = 3400;
    const float halfHeight = side * 0.354f;
    View sun = View::flat(middle + scene.sun * away, lookRotation(-scene.sun), halfHeight, 2, 1, nearest, furthest);
    auto depths = device.texture(Texture::Settings{size * 2, size * 2, PixelFormat::Depth, Filter::Nearest});
    auto depthTarget = device.target(nullptr, depths);
    scenery.writeFrame(sun);
    device.drawTo(depthTarget.get());
    device.clearDepth();
    auto depth = device.program("ground depth", sceneShader(depthVertex), sceneShader(depthFragment));
    device.draw(ground.geometry(), *depth, {.testsDepth = true, .writesDepth = true, .writesColor = false}, 0, ground.cornerCount());
    plants.drawShade(device, sun);

    auto rough = device.target(size, size, false);
    device.drawTo(rough.get());
    device.clear(Color{1, 1, 1, 1});
    auto shade = device.program("hole shade", sceneShader(shadeVertex), sceneShader(shadeFragmentText));
    ground.values.apply(*shade);
    shade->set("depths", depths);
    shade->set("range", Vec3(furthest - nearest, 0.25f / halfHeight, 0.5f / halfHeight));
    device.draw(ground.geometry(), *shade, {}, 0, ground.cornerCount());

    auto crowns = crownQuads(scene);
    auto crown = device.program("crowns", sceneShader(crownVertex), sceneShader(crownFragment));
    ground.values.apply(*crown);
    auto quads = device.geometry({{device.buffer(GpuBuffer::Use::Vertices, crowns), sizeof(Vec4), {{0, 4, 0}}}});
    device.draw(*quads, *crown, {.blend = Blend::Multiply}, 0, int(crowns.size()));

    auto soft = device.target(device.texture(Texture::Settings{size, size, PixelFormat::Rgba8, Filter::Mipmaps}));
    device.drawTo(soft.get());
    auto soften = device.program("soften", softenVertex, softenFragment);
    soften->set("rough", rough->color());
    device.draw(scenery.wholePicture(), *soften, {}, 0, 3);
    soft->color()->buildMipmaps();
    return soft->color();
}

}
