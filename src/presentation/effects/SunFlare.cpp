/*
 * Draws a chain of soft discs and rings over the picture, on the line from the sun through its
 * middle. Once a frame lateUpdate casts a ray towards the sun and moves `strength` up or down. For
 * each picture view, draw projects the sun, fades the rings near the border and adds one item for
 * each ring. While enabled it is registered with the scenery, whose pointer both registration and
 * lateUpdate rely on.
 */
#include <array>

#include "engine/physics/PhysicsScene.h"
#include "engine/picture/Camera.h"
#include "engine/picture/SceneShader.h"
#include "physics/course/Hole.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

namespace {

// The three vertices (-1, -1), (3, -1) and (-1, 3) make one triangle that covers the whole square
// from -1 to 1, so no quad is needed. The fragment shader cuts the disc out of it.
constexpr std::string_view ringVertex = R"(
uniform vec4 spot;  // its middle in the picture, and half its size
out vec2 at;
void main() {
    at = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    gl_Position = vec4(spot.xy + at * spot.zw, 0.0, 1.0);
})";

constexpr std::string_view ringFragment = R"(
in vec2 at;
out vec4 color;
uniform vec4 tone;     // w: how much of it there is
uniform float hollow;  // 0: brightest in the middle, 1: a ring
void main() {
    float from = length(at), soft = 1.0 - smoothstep(0.82, 1.0, from);
    if (from > 1.0) discard;
    float middle = (1.0 - from) * (1.0 - from), rim = soft * mix(0.35, 1.0, smoothstep(0.6, 0.95, from));
    color = vec4(tone.rgb * (tone.w * mix(middle, rim, hollow)), 1.0);
})";

// Written in a blueprint as:
//     LensFlare
//       rings  at=0 size=0.5 color=lightBrass/50%
//       rings  at=1.4 size=0.12 color=litMown/20% hollow=1
class SunFlare final : public LensFlare, public Drawable {
public:
    struct Ring {
        float at = 0;       // on the line from the sun (0) through the middle of the picture (1) and beyond
        float size = 0.1f;  // share of the picture's height
        Color color{1, 1, 1, 0.2f};
        float hollow = 0;
        static void describe(auto& f) {
            f("at", &Ring::at), f("size", &Ring::size), f("color", &Ring::color), f("hollow", &Ring::hollow);
        }
    };
    std::vector<Ring> rings;

    static void describe(Fields<SunFlare>& f) { f("rings", &SunFlare::rings); }
    ~SunFlare() override { withdraw(); }

private:
    void enabled() override {
        scenery = &world().part<Scenery>();
        scenery->add(*this);
    }
    void disabled() override { withdraw(); }
    // Reached from both disabled() and the destructor. Emptying the pointer first makes the second
    // call do nothing.
    void withdraw() {
        if (auto* place = std::exchange(scenery, nullptr)) place->remove(*this);
    }
    void lateUpdate() override;
    void draw(Scenery& place, const View& view, DrawList& list) override;

    Scenery* scenery = nullptr;
    ProgramPointer program;
    std::vector<Properties> looks;  // one for each ring
    float strength = 0;             // 0 while something hides the sun
};
const ComponentClass<SunFlare> sunFlareClass("LensFlare");

// Comes and goes softly when the sun passes behind a tree.
void SunFlare::lateUpdate() {
    constexpr float perSecond = 4, farthest = 6000;  // feet
    const Camera* camera = Camera::main();
    // Without a camera the strength stays as it was.
    if (!camera) return;
    ColliderHit hit;
    const LayerMask inTheWay = GolfGameLayers::terrain() | GolfGameLayers::foliage();
    const bool isHidden = world().part<PhysicsScene>().rayCast(camera->node().position(), scenery->atmosphere.sun,
                                                               farthest, inTheWay, hit);
    // At 4 a second it takes a quarter of a second from nothing to full, about 15 frames at 60 a
    // second.
    const float change = perSecond * world().time.delta;
    strength = std::clamp(strength + (isHidden ? -change : change), 0.0f, 1.0f);
}

void SunFlare::draw(Scenery& place, const View& view, DrawList& list) {
    constexpr float edge = 0.25f;  // share of the picture beyond its border within which they fade
    if (strength <= 0 || view.purpose != View::Purpose::Picture) return;
    // The w of 0 makes the sun a direction, so the camera's position has no effect on it. A result
    // with w of 0 or less is not in front of the camera, and dividing by it would mirror the sun
    // into the picture.
    const Vec4 sun = view.toClip * Vec4(place.atmosphere.sun, 0);
    if (sun.w <= 0) return;
    const Vec2 at = Vec2(sun) / sun.w;
    // 1 while the sun is inside the picture. At x = 1.1 it is 1 - 0.1 / 0.25 = 0.6, and from 1.25
    // on nothing is drawn.
    const float seen = 1 - std::max(std::max(std::abs(at.x), std::abs(at.y)) - 1, 0.0f) / edge;
    if (seen <= 0) return;
    if (!program) program = place.device().program("lens flare", sceneShader(ringVertex), sceneShader(ringFragment));
    const float aspect = float(view.height) / float(view.width);
    // Sized before the loop, because the items point into this vector and growing it later would
    // move what they point to.
    looks.resize(rings.size());
    for (std::size_t i = 0; i < rings.size(); ++i) {
        const Ring& ring = rings[i];
        // With the sun at (0.8, 0.4), a ring at 0 sits on it, one at 1 in the middle, and one at
        // 1.4 across from it at (-0.32, -0.16).
        const Vec2 middle = at * (1 - ring.at);
        // The aspect keeps rings round: in a picture of 1920 by 1080, size 0.5 gives 540 pixels
        // both ways.
        looks[i].set("spot", Vec4(middle, ring.size * aspect, ring.size));
        looks[i].set("tone", Vec4(ring.color.r, ring.color.g, ring.color.b, ring.color.a * strength * seen));
        looks[i].set("hollow", ring.hollow);
        DrawItem item;
        item.queue = engine::Queue::overlay;
        item.geometry = &place.wholePicture();
        item.program = program.get();
        item.state = {.blend = Blend::Add};
        item.count = 3;
        item.values[0] = &looks[i];
        list.add(item);
    }
}

}

}
