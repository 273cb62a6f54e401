/*
 * Draws the birds of a world as instanced triangles whose wings beat in the vertex shader. A
 * BirdWings component takes a random phase when it is enabled and joins the world's FlyingBirds
 * part, and it leaves that part when disabled. FlyingBirds stays in the Scenery just as long as it
 * holds a bird. A draw gathers the birds in view, writes one instance record for each and adds a
 * single draw item.
 */
#include "engine/picture/SceneShader.h"
#include "engine/picture/Scenery.h"
#include "engine/random/Random.h"
#include "engine/world/Component.h"
#include "engine/world/World.h"

namespace Game {
using namespace engine;

// A bird in the air: its node is where it is and where it flies, the node's scale is its span in feet. All birds of a
// world beat their wings in one draw.
class BirdWings : public Component {
public:
    // This also sets the pace between rowing and gliding: one round takes 2π / 0.55, about 11.4
    // beats, or 4.4 seconds at 2.6.
    float beats = 2.6f;  // a second; between them it glides

    static void describe(auto& f) { f.optional("beats", &BirdWings::beats); }

private:
    friend class FlyingBirds;
    void enabled() override;
    void disabled() override;
    float phase = 0;
};

static const ComponentClass<BirdWings> birdWings("BirdWings");

namespace {

// `way` is how far out on a wing a corner lies, from the body to the tip.
constexpr std::string_view birdVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec4 placeX;  // rows of the bird's place
layout(location = 2) in vec4 placeY;
layout(location = 3) in vec4 placeZ;
layout(location = 4) in vec2 own;     // beats a second, a time of its own
out vec3 colour;
void main() {
    float out_ = abs(point.x) * 2.0, time = sun.w * own.x + own.y;
    // It rows for a while, then holds its wings out.
    float rows = smoothstep(-0.2, 0.3, sin(time * 0.55 + own.y * 3.0));
    float up = mix(0.10, 0.30 * sin(time * 6.2832 - out_ * 0.9), rows);
    vec4 p = vec4(point.x * (1.0 - 0.18 * abs(up) * 2.0), point.y + up * out_, point.z, 1.0);
    vec3 place = vec3(dot(placeX, p), dot(placeY, p), dot(placeZ, p));
    colour = hazed(mix(#2E4A48, #8C8A80, 0.35 + up * out_), place);
    gl_Position = toClip * vec4(place, 1.0);
})";
constexpr std::string_view birdFragment =
    "in vec3 colour; out vec4 color; void main() { color = vec4(shown(colour), 1.0); }";

// Seen from above, one foot from tip to tip: body with tail and head, two wings of two parts.
std::vector<Vec3> birdTriangles() {
    const Vec3 head(0, 0.01f, 0.20f), tail(0, 0, -0.22f);
    std::vector<Vec3> corners;
    for (float side : {-1.0f, 1.0f}) {
        // Mirroring by side gives the two halves opposite winding, which is why draw turns culling
        // off. The tip at 0.5 makes the shader's out_ reach 1.
        const Vec3 shoulder(side * 0.035f, 0.01f, 0.09f), hip(side * 0.03f, 0, -0.08f), fan(side * 0.05f, 0, -0.25f),
            front(side * 0.24f, 0, 0.12f), back(side * 0.22f, 0, -0.04f), tip(side * 0.5f, 0, -0.05f);
        // Nine corners of body here and nine of wing below make 18 a side, 36 in all.
        corners.insert(corners.end(), {head, shoulder, hip, head, hip, tail, tail, hip, fan});
        corners.insert(corners.end(), {shoulder, front, back, shoulder, back, hip, front, tip, back});
    }
    return corners;
}

}

class FlyingBirds final : public Drawable {
public:
    explicit FlyingBirds(World& world) : scenery(world.part<Scenery>()) {}
    ~FlyingBirds() override {
        if (!birds.empty()) scenery.remove(*this);
    }

    void add(const BirdWings& bird) {
        // An empty list means not in the scenery, so the check must come before the push.
        if (birds.empty()) scenery.add(*this);
        birds.push_back(&bird);
    }
    void remove(const BirdWings& bird) {
        // The count from erase keeps a bird that was not listed from taking the drawable out of
        // the scenery.
        if (std::erase(birds, &bird) && birds.empty()) scenery.remove(*this);
    }

    void draw(Scenery&, const View& view, DrawList& list) override {
        if (view.purpose == View::Purpose::Depth) return;
        seen.clear();
        for (const BirdWings* bird : birds) {
            const Mat4& place = bird->node().worldMatrix();
            if (!view.sees(Vec3(place[3]), glm::length(Vec3(place[0])))) continue;
            // GLM stores columns; transposed, the first three are the rows that the shader
            // multiplies by. The fourth row of a place is constant and is not sent.
            const Mat4 rows = glm::transpose(place);
            seen.push_back({rows[0], rows[1], rows[2], {bird->beats, bird->phase}});
        }
        if (seen.empty()) return;
        // This must come before the write, as instances and corners are set there, on the first
        // draw that sees a bird.
        if (!geometry) upload();
        instances->write(seen);
        DrawItem item;
        item.geometry = geometry.get();
        item.program = program.get();
        item.state.cull = Cull::None;
        item.count = corners;
        item.instances = int(seen.size());
        list.add(item);
    }

private:
    // The layout must match the byte offsets 0, 16, 32 and 48 given in upload.
    struct Bird {
        Vec4 x, y, z;
        Vec2 own;
    };
    void upload() {
        GraphicsDevice& device = scenery.device();
        const auto triangles = birdTriangles();
        corners = int(triangles.size());
        program = device.program("bird", sceneShader(birdVertex), sceneShader(birdFragment));
        instances = device.buffer(GpuBuffer::Use::Vertices);
        geometry = device.geometry({{device.buffer(GpuBuffer::Use::Vertices, triangles), sizeof(Vec3), {{0, 3, 0}}},
                                    {instances, sizeof(Bird), {{1, 4, 0}, {2, 4, 16}, {3, 4, 32}, {4, 2, 48}}, true}});
    }

    Scenery& scenery;
    std::vector<const BirdWings*> birds;
    std::vector<Bird> seen;
    int corners = 0;
    BufferPointer instances;
    GeometryPointer geometry;
    ProgramPointer program;
};

void BirdWings::enabled() {
    // The phase shifts both beat and glide, so that birds do not move in step.
    phase = world().part<Random>().between(0.0f, 100.0f);
    world().part<FlyingBirds>().add(*this);
}

void BirdWings::disabled() { world().part<FlyingBirds>().remove(*this); }

}
