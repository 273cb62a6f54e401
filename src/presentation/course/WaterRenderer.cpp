/*
 * Finds where a hole has water and draws a flat, mirroring surface there with cards of mist above
 * it. Construction only reads the scene's ground picture into corner lists and boxes; `upload`
 * then needs the device to turn those lists into buffers and programs. For each picture `prepare`
 * has to come before `draw`, since it settles the mirror and the values that the surface reads.
 * Where no water was found the boxes stay empty, so `isSeen` is false and neither of the two
 * reaches the geometry that `upload` left out.
 */
#include "presentation/course/WaterRenderer.h"

#include "engine/math/Functions.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/SceneShader.h"

namespace Game {

namespace {

constexpr std::string_view waterVertex = R"(
layout(location = 0) in vec2 point;
out vec3 place;
void main() {
    place = vec3(point.x, water.x, point.y);
    gl_Position = toClip * vec4(place, 1.0);
})";

// The flatter the eye looks, the more of the mirror shows: straight down `flat_` is 0 and the
// share 1.15 * 0.10 = 0.115, towards the horizon it is 1 and the share stops at 0.92. Waves shift
// the mirror fully up to 90 feet away, by half at 180, and by no less than 0.12 of it further out.
// The surface is gone 0.4 feet outside the shore; `near` narrows that fade from 2.4 feet to 0.7.
constexpr std::string_view waterFragment = R"(
in vec3 place;
out vec4 color;
uniform sampler2D outlines;
uniform sampler2D mirror;
uniform vec4 square;
uniform float mirrored;  // 0 without a mirror

void main() {
    float shore = -texture(outlines, (place.xz - square.xy) * square.z + 0.5 / square.w).w;  // feet into the water
    vec3 way = place - eye.xyz;
    float far = length(way);
    way /= far;

    // Long low waves, hardly moving: it is a still morning.
    vec2 drift = vec2(sun.w * 0.35, sun.w * 0.22);
    vec4 slow = texture(noise, (place.xz + drift) / vec2(46.0, 30.0)), quick = texture(noise, (place.zx - drift * 1.7) / 17.0);
    vec2 wave = vec2(slow.r + quick.g, slow.b + quick.a) - 1.0;
    float calm = clamp(90.0 / far, 0.12, 1.0);
    vec2 seen = gl_FragCoord.xy * canvas.zw + wave * vec2(0.010, 0.040) * calm;
    // The mirror has the colour of the day already, and `shown` gives it to all.
    vec3 reflected = asLight(texture(mirror, clamp(seen, 0.002, 0.998)).rgb) / daylight.rgb;

    vec3 deep = mix(mix(#9AD3BC, #3F939A, smoothstep(0.0, 30.0, shore)), #2B7183, smoothstep(30.0, 90.0, shore));
    deep *= 0.92 + 0.22 * (slow.g - 0.5) * smoothstep(4.0, 30.0, shore);
    float flat_ = 1.0 - max(-way.y, 0.0);
    float share = min(1.15 * (0.10 + 0.90 * flat_ * flat_ * flat_ * flat_), 0.92);
    reflected = mix(horizon(way.xz), reflected, mirrored);
    vec3 result = mix(deep, reflected, share);
    float near = 1.0 - smoothstep(0.03, 0.1, far * eye.w + eyeRight.w);  // there the water has an edge
    result = mix(result, #E8F2E4, 0.45 * cover(mix(0.65, 0.12, near), shore - 1.85 + (quick.r - 0.5) * 1.5));
    // The mirror has its haze already.
    vec4 hidden = airBefore(place);
    color = vec4(shown(mix(result, hidden.rgb, hidden.a * (1.0 - 0.7 * share))), smoothstep(0.0, mix(2.4, 0.7, near), shore + 0.4));
})";

// Cards that always stand towards the eye: the middle of their lower edge, half their width, their height.
constexpr std::string_view mistVertex = R"(
layout(location = 0) in vec4 card;
layout(location = 1) in vec3 corner;  // -1..1, 0..1, and a number of its own
out vec3 at;
out vec3 place;
void main() {
    vec2 towards = normalize(eye.xz - card.xy);
    place = vec3(card.x, water.x, card.y) + vec3(-towards.y, 0.0, towards.x) * corner.x * card.z;
    place.y += corner.y * card.w - 0.5;
    at = corner;
    gl_Position = toClip * vec4(place, 1.0);
})";
// The product is 0 on all four edges of a card, so its outline cannot show. Cards nearer than 120
// feet are invisible and reach full strength at 320. An eye 50 feet above a place 400 feet away
// looks down by 0.125, which still leaves about nine tenths; from 0.22 on nothing is left.
constexpr std::string_view mistFragment = R"(
in vec3 at;
in vec3 place;
out vec4 color;
void main() {
    float ends = 1.0 - at.x * at.x, top = 1.0 - at.y;
    float veil = texture(noise, vec2(at.x * 0.6 + sun.w * 0.003, at.y * 0.12 + at.z)).r;
    float much = ends * ends * top * top * smoothstep(0.0, 0.08, at.y) * smoothstep(0.25, 0.65, veil + 0.25 * top);
    vec3 way = place - eye.xyz;
    float far = length(way);
    much *= smoothstep(120.0, 320.0, far) * (1.0 - smoothstep(0.10, 0.22, -way.y / far));  // from above a card is a bare line
    color = vec4(shown(horizon(place.xz - eye.xz) * 1.02), 0.6 * much * (1.0 - water.y));
})";

}

WaterRenderer::WaterRenderer(const HoleScene& scene, const Properties& ground)
    : height(scene.waterHeight), ground(ground) {
    findWater(scene);
    placeMist(scene);
}

void WaterRenderer::upload(Scenery& scenery) {
    if (surfaceCorners.empty()) return;
    GraphicsDevice& device = scenery.device();
    program = device.program("water", sceneShader(waterVertex), sceneShader(waterFragment));
    surface = device.geometry({{device.buffer(GpuBuffer::Use::Vertices, surfaceCorners), sizeof(Vec2), {{0, 2, 0}}}});
    if (mistCorners.empty()) return;
    mistProgram = device.program("mist", sceneShader(mistVertex), sceneShader(mistFragment));
    // The second attribute starts at byte 16, behind the four floats of `card`, so this layout has
    // to follow any change to `MistCorner`.
    mist = device.geometry(
        {{device.buffer(GpuBuffer::Use::Vertices, mistCorners), sizeof(MistCorner), {{0, 4, 0}, {1, 3, 16}}}});
}

// Squares that have water in them, joined along each row.
void WaterRenderer::findWater(const HoleScene& scene) {
    constexpr int squares = 64;
    // Outline values are negative in the water and grow towards the land, so 1 also takes in the
    // last foot of ground, where the shader fades the surface out.
    constexpr float nearShore = 1;
    const GroundPicture& picture = scene.picture;
    const int points = picture.size / squares;
    // The upper bounds include the first points of the next square. Neighbours thus test their
    // common edge alike, and a shore that only touches this edge leaves no gap.
    auto isWet = [&](int column, int row) {
        for (int z = row * points; z <= std::min((row + 1) * points, picture.size - 1); ++z)
            for (int x = column * points; x <= std::min((column + 1) * points, picture.size - 1); ++x)
                if (picture.at(GroundPicture::Water, x, z) < nearShore) return true;
        return false;
    };
    const float step = picture.cell * float(points);
    for (int row = 0; row < squares; ++row)
        for (int column = 0; column < squares; ++column) {
            if (!isWet(column, row)) continue;
            // The inner loop moves `column` itself, so the outer one goes on behind the run. Wet
            // columns 3 to 5 give `first` = 3 and a width of 5 + 1 - 3 = 3 squares.
            const int first = column;
            while (column + 1 < squares && isWet(column + 1, row)) ++column;
            const Vec2 low = Vec2(picture.cornerX, picture.cornerZ) + Vec2(float(first), float(row)) * step;
            const Vec2 high = low + Vec2(float(column + 1 - first), 1) * step;
            // Boxes and corners grow together, so either list being empty means that there is no
            // water. The boxes serve the test of sight, the corners are what is drawn.
            patches.push_back({{low.x, height, low.y}, {high.x, height, high.y}});
            for (Vec2 corner : {low, Vec2(low.x, high.y), high, low, high, Vec2(high.x, low.y)})
                surfaceCorners.push_back(corner);
        }
}

// Five cards, as far from the shores and from each other as there is room.
void WaterRenderer::placeMist(const HoleScene& scene) {
    constexpr int most = 5, stride = 16;
    constexpr float leastWidth = 60, mostWidth = 190;
    const GroundPicture& picture = scene.picture;
    std::vector<Vec3> cards;  // place and half width
    while (cards.size() < most) {
        Vec3 best(0);
        // A place must beat 20 feet of room to be taken at all. Small ponds therefore get fewer
        // cards, or none, and the loop ends by the break.
        float bestRoom = 20;
        for (int z = 0; z < picture.size; z += stride)
            for (int x = 0; x < picture.size; x += stride) {
                Vec2 at = Vec2(picture.cornerX, picture.cornerZ) + Vec2(float(x), float(z)) * picture.cell;
                float room = -picture.at(GroundPicture::Water, x, z);
                // Half the distance counts, as each of two cards needs its own room: 100 feet
                // between them leave 50 to the new one, whose half width becomes 50 * 1.6 = 80.
                for (const Vec3& other : cards) room = std::min(room, glm::length(at - Vec2(other)) * 0.5f);
                if (room > bestRoom) bestRoom = room, best = Vec3(at, glm::clamp(room * 1.6f, leastWidth, mostWidth));
            }
        if (bestRoom <= 20) break;
        // Multiples of 0.618 spread the heights without a visible pattern: 6, then about 10.9,
        // then about 7.9 feet. `number` shifts the noise so that the cards' veils differ.
        const float tall = 6 + 8 * glm::fract(float(cards.size()) * 0.618f), number = float(cards.size()) * 0.37f;
        cards.push_back(best);
        for (Vec2 corner : {Vec2(-1, 0), Vec2(-1, 1), Vec2(1, 1), Vec2(-1, 0), Vec2(1, 1), Vec2(1, 0)})
            mistCorners.push_back({Vec4(best, tall), Vec3(corner, number)});
    }
}

// From below the surface nothing is drawn, neither water nor mist.
bool WaterRenderer::isSeen(const View& view) const {
    return view.eye.y > height && std::any_of(patches.begin(), patches.end(),
                                              [&](const Patch& patch) { return view.sees(patch.low, patch.high); });
}

bool WaterRenderer::isViewMoving(const View& view, double seconds) {
    constexpr float sameEye = 0.03f, sameWay = 2e-5f;  // feet; a thousandth of a degree
    constexpr double goesOn = 0.5;                     // seconds
    if (glm::distance(view.eye, lastEye) > sameEye || glm::distance(view.ahead, lastAhead) > sameWay ||
        glm::distance(view.up, lastUp) > sameWay) {
        // The stored view changes only when a limit is passed, not at each call. A very slow drift
        // therefore adds up until it counts as movement, where a comparison with the previous
        // frame would miss it.
        lastEye = view.eye, lastAhead = view.ahead, lastUp = view.up;
        movedAt = seconds;
    }
    return seconds - movedAt < goesOn;
}

void WaterRenderer::prepare(Scenery& scenery, const View& view) {
    // Set before any return, because `draw` uses the surface with or without a mirror; at 0 the
    // shader takes the horizon's colour.
    values.set("mirrored", hasMirror ? 1.0f : 0.0f);
    if (!hasMirror || view.purpose != View::Purpose::Picture || !isSeen(view)) return;
    const int width = std::max(view.width / 2, 1), tall = std::max(view.height / 2, 1);
    // A new target holds no picture yet, so it is drawn at once, even with `isMirrorRenewed` off
    // or the eye at rest.
    if (!mirror || mirror->width() != width || mirror->height() != tall) {
        mirror = scenery.device().target(width, tall);
        LoadedThing::isCalled(mirror->color().get(), "mirror of the water");
    } else if (!isMirrorRenewed || !isViewMoving(view, scenery.seconds)) {
        return;
    }
    scenery.draw(view.mirrored(height, width, tall), mirror.get());
    values.set("mirror", mirror->color());
}

void WaterRenderer::draw(const View& view, DrawList& list) {
    if (view.purpose != View::Purpose::Picture || !isSeen(view)) return;
    DrawItem item;
    item.queue = engine::Queue::lastSolid + 10;
    item.geometry = surface.get();
    item.program = program.get();
    item.state = {.blend = Blend::Normal, .testsDepth = true, .writesDepth = true};
    item.count = int(surfaceCorners.size());
    item.values[0] = &ground;
    item.values[1] = &values;
    list.add(item);
    if (mistCorners.empty()) return;
    // Mist comes after the surface and leaves the depth alone, so overlapping cards don't cut each
    // other off.
    item.queue = engine::Queue::lastSolid + 20;
    item.geometry = mist.get();
    item.program = mistProgram.get();
    item.state = {.blend = Blend::Normal, .testsDepth = true};
    item.count = int(mistCorners.size());
    // The item is used again, so the values of the surface must be taken out.
    item.values[0] = item.values[1] = nullptr;
    list.add(item);
}

}
