/*
 * Paints one square picture of a hole's ground that holds the sun's share and the sky's share of
 * its light. It is made in 4 by 4 parts, one a frame, and each goes through three passes: depths
 * seen from the sun, a rough picture of shade and crowns from above, and a softened copy into the
 * result. The rough square is wider than its part, so that softening finds neighbours at the
 * seams. The ground gets the picture when the last part is done.
 */
#include "presentation/course/HoleShade.h"

#include "engine/object/LoadedThing.h"
#include "engine/picture/SceneShader.h"

namespace Game {

namespace {

// The eye stands midway, 2000 feet from the middle of the box, so whatever lies up to 1400 feet
// nearer to the sun or further away still has a depth.
constexpr float nearest = 600, furthest = 3400;  // feet from the sun's eye: hills may stand between it and the ground
constexpr float widestBlur = 4;                  // feet, as the shader has it

constexpr std::string_view depthVertex = R"(
layout(location = 0) in vec3 point;
void main() { gl_Position = toClip * vec4(point, 1.0); })";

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

// The first 20 samples, within 4 feet, find what lies nearer to the sun and by how much; the
// second 20 measure the shade over a width taken from that. Blockers 50 feet nearer give 0.5 +
// 0.03 * 50 = 2 feet. `lean` follows the slope of the ground and half a foot is taken off the
// depth, or the ground would shade itself; the limit of -0.08 keeps the division finite where the
// sun only grazes it. `turn` differs from pixel to pixel, which trades bands for grain that the
// softening smooths.
constexpr std::string_view shadeFragmentText = R"(
in vec3 place;
in vec3 normal;
out vec4 color;
uniform sampler2D depths;
uniform sampler2D groves;  // what they take of the sun
uniform vec4 land;         // where that picture lies: corner, 1 / side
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
    visible *= 1.0 - textureLod(groves, (place.xz - land.xy) * land.z, 0.0).r;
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
// Changes green alone, as the other channels are multiplied by 1. Within a quarter of the reach
// 0.45 of the sky is left; two such crowns over one another leave about 0.2.
constexpr std::string_view crownFragment = R"(
in vec2 from;
out vec4 color;
void main() { color = vec4(1.0, 1.0 - 0.55 * (1.0 - smoothstep(0.25, 1.0, length(from))), 1.0, 1.0); })";

// One triangle made from vertex numbers alone. Two of its corners lie at 3, outside the picture,
// so that the visible part covers it without a diagonal seam.
constexpr std::string_view softenVertex = R"(
out vec2 at;
uniform float border;  // of the rough picture, which is left out
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    at = mix(vec2(border), vec2(1.0 - border), corner * 0.5 + 0.5);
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
        // Groves get no quad: the shade shader takes their part of the sun from the picture
        // "groves".
        if (plant.kind == HoleScene::Plant::Kind::Grove) continue;
        float reach = treeRadius(plant.kind) * plant.scale * 1.35f;
        for (Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(-1, -1), Vec2(1, 1), Vec2(1, -1)})
            corners.push_back({plant.foot.x + corner.x * reach, plant.foot.z + corner.y * reach, corner.x, corner.y});
    }
    return corners;
}

// The sun's look at a box on the ground.
View sunView(const Vec3& sun, const Vec3& low, const Vec3& high) {
    const Quat rotation = lookRotation(-sun);
    Vec2 from(1e9f), to(-1e9f);
    // The three bits of `corner` choose low or high for x, y and z: 5 is high x, low y, high z.
    for (int corner = 0; corner < 8; ++corner) {
        const Vec3 point(corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z);
        const Vec2 seen(glm::dot(point, rotation * right), glm::dot(point, rotation * up));
        from = glm::min(from, seen);
        to = glm::max(to, seen);
    }
    const Vec3 middle = (low + high) * 0.5f;
    const Vec2 centre = (from + to) * 0.5f - Vec2(glm::dot(middle, rotation * right), glm::dot(middle, rotation * up));
    const Vec3 eye = middle + rotation * Vec3(centre, 0) + sun * ((nearest + furthest) / 2);
    constexpr float units = 64;  // the shape is given in whole numbers
    // Cutting feet to whole numbers would distort the shape: 40.5 by 30 becomes 2592 by 1920 and
    // keeps its ratio.
    return View::flat(eye, rotation, (to.y - from.y) / 2, int((to.x - from.x) * units), int((to.y - from.y) * units),
                      nearest, furthest);
}

class ShadePainter {
public:
    static constexpr int parts = 4;  // in a row, and rows

    ShadePainter(Scenery& scenery, const HoleScene& scene, GroundRenderer& ground, PlantRenderer& plants,
                 LandmarkRenderer& landmarks)
        : scenery(scenery), scene(scene), ground(ground), plants(plants), landmarks(landmarks) {
        LoadedThing::isCalled(result->color().get(), "ground: shade");
        LoadedThing::isCalled(depths.get(), "ground: depths for its shade");
    }

    void draw(int column, int row) {
        const float feet = scene.picture.cell * float(scene.picture.size) / size;  // that a point covers
        const Vec2 corner(scene.picture.cornerX, scene.picture.cornerZ);
        // Column 1 begins 512 - 8 = 504 points from the corner, and the square is 528 points wide.
        const Vec2 low = corner + (Vec2(float(column), float(row)) * float(part) - float(border)) * feet;
        const float side = float(roughSize) * feet;
        const View sun = lookFromSun(low, low + side);
        RenderTarget* screen = device.target();  // the next drawing expects it as it was
        // The order matters: each of the three steps reads what the one before it drew.
        drawDepths(sun);
        drawRough(sun, Vec4(low, 1 / side, 0));
        soften(column, row);
        device.drawTo(screen);
    }
    // To be called after the last part, since the smaller copies are built from the whole picture.
    TexturePointer finished() {
        result->color()->buildMipmaps();
        return result->color();
    }

private:
    // Points of the result, of one part of it, and of what is drawn around that.
    static constexpr int size = 2048, part = size / parts, border = 8, roughSize = part + 2 * border, depthSize = 1024;

    // Looks at one square of ground, widened by the furthest blur so that samples beside an edge
    // still meet drawn depths.
    View lookFromSun(Vec2 low, Vec2 high) {
        auto [from, to] = ground.boxAround(low, high);
        from = {low.x - widestBlur, from.y, low.y - widestBlur};
        to = {high.x + widestBlur, to.y, high.y + widestBlur};
        const View sun = sunView(scene.sun, from, to);
        const Atmosphere before = scenery.atmosphere;  // another hole may still be seen
        scenery.atmosphere.sun = scene.sun;
        scenery.writeFrame(sun);
        scenery.atmosphere = before;
        return sun;
    }
    void drawDepths(const View& sun) {
        device.drawTo(depthTarget.get());
        device.clearDepth();
        ground.drawNow(device, sun, *depth, sunDepthState);
        plants.drawShade(device, sun);
        landmarks.drawShade(device);
    }
    void drawRough(const View& sun, const Vec4& square) {
        device.drawTo(rough.get());
        device.clear(Color{1, 1, 1, 1});
        shade->set("square", square);
        shade->set("depths", depths);
        // This and "land" must be among the ground's values before the first part is drawn.
        shade->set("groves", ground.values.get<TexturePointer>("groves"));
        shade->set("land", ground.values.get<Vec4>("land"));
        // For a view 500 feet wide projection[0][0] is 2 / 500, and half of it, 0.002, is the
        // share of the depth picture that a foot takes.
        shade->set("range", Vec3(furthest - nearest, sun.projection[0][0] / 2, sun.projection[1][1] / 2));
        ground.drawNow(device, sun, *shade, {});
        crown->set("square", square);
        // Multiplies what is there, so it has to follow the ground, which writes green as 1.
        device.draw(*quads, *crown, {.blend = Blend::Multiply}, 0, int(crowns.size()));
    }
    void soften(int column, int row) {
        device.drawTo(result.get());
        // Rows run against the viewport's y: row 0 begins at 1536, row 3 at 0.
        device.setViewport({column * part, size - (row + 1) * part, part, part});
        softening->set("rough", rough->color());
        softening->set("border", float(border) / float(roughSize));
        device.draw(scenery.wholePicture(), *softening, {}, 0, 3);
    }

    Scenery& scenery;
    const HoleScene& scene;
    GroundRenderer& ground;
    PlantRenderer& plants;
    LandmarkRenderer& landmarks;
    // Members are made in the order they stand in: the device before the pictures, `depths` before
    // its target, `crowns` before `quads`.
    GraphicsDevice& device = scenery.device();
    const RenderTargetPointer result =
        device.target(device.texture(Texture::Settings{size, size, PixelFormat::Rg8, Filter::Mipmaps}));
    const TexturePointer depths =
        device.texture(Texture::Settings{depthSize, depthSize, PixelFormat::Depth, Filter::Nearest});
    const RenderTargetPointer depthTarget = device.target(nullptr, depths),
                              rough = device.target(roughSize, roughSize, false);
    const std::vector<Vec4> crowns = crownQuads(scene);
    const GeometryPointer quads =
        device.geometry({{device.buffer(GpuBuffer::Use::Vertices, crowns), sizeof(Vec4), {{0, 4, 0}}}});
    const ProgramPointer depth =
                             device.program("ground depth", sceneShader(depthVertex), sceneShader(sunDepthFragment)),
                         shade = device.program("hole shade", sceneShader(shadeVertex), sceneShader(shadeFragmentText)),
                         crown = device.program("crowns", sceneShader(crownVertex), sceneShader(crownFragment)),
                         softening = device.program("soften", softenVertex, softenFragment);
};

}

Routine drawHoleShade(Scenery& scenery, std::shared_ptr<const HoleScene> scene, GroundRenderer& ground,
                      PlantRenderer& plants, LandmarkRenderer& landmarks) {
    // Lives in the routine's frame, as does the shared scene; the renderers are only referred to
    // and must outlast all the frames this takes.
    ShadePainter painter(scenery, *scene, ground, plants, landmarks);
    for (int row = 0; row < ShadePainter::parts; ++row)
        for (int column = 0; column < ShadePainter::parts; ++column) {
            co_await nextFrame();
            painter.draw(column, row);
        }
    // Set after all 16 parts, so that a half-painted picture isn't used for the ground.
    ground.values.set("shade", painter.finished());
    co_await nextFrame();
}

}
