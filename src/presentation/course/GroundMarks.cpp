/*
 * Lays marks over the ground: shades, cup, dents, roll lines, aiming signs and the putting
 * picture. Nearly all of them draw the ground again within a box, with a fragment shader that
 * finds the shape from the place in feet; only the dots of a flight have geometry of their own.
 * upload has to run first, as it makes the programs and buffers. For each picture, draw fills the
 * list with items that point into `kept`, so those values must stay until the list has been drawn.
 * The order given to add, not the order of calls, is meant to decide which mark lies on top.
 */
#include "presentation/course/GroundMarks.h"

#include "engine/math/Functions.h"
#include "engine/picture/SceneShader.h"
#include "engine/picture/View.h"
#include "engine/world/World.h"
#include "physics/ground/Cup.h"
#include "presentation/course/GroundRenderer.h"

namespace Game {

namespace {

// Placed exactly as the ground itself; over water, just above its surface.
constexpr std::string_view markVertex = R"(
layout(location = 0) in vec3 point;
out vec3 place;
void main() {
    place = vec3(point.x, max(point.y, water.x + 0.1), point.z);
    gl_Position = toClip * vec4(place, 1.0);
})";

// Before each fragment shader. Seen flat, a pixel reaches far over the ground: lines get as wide as that, and paler, or
// they fall to dashes.
constexpr std::string_view markText = R"(
// Feet that a pixel covers along `way`, a direction on the ground.
float reach(vec2 ground, vec2 way) { return abs(dot(dFdx(ground), way)) + abs(dot(dFdy(ground), way)); }
)";

// Two shades in one, both measured in drawn radii: a round one under the ball, and a tail away
// from the sun that ends at 4 radii. The tail goes once the ball is more than half a radius up,
// while the round one pales with height, to 0.7 of itself at 2 radii. The larger of both counts,
// so the ground is not darkened twice where they meet. As in the other shaders here, the colour is
// already multiplied by its share.
constexpr std::string_view ballShadeFragment = R"(
in vec3 place;
out vec4 color;
uniform vec4 ball;   // where it touches the ground, and its radius as drawn
uniform float high;  // radii above the ground
uniform float contact;
const vec3 dark = vec3(0.055, 0.145, 0.125);
void main() {
    vec2 from = (place.xz - ball.xz) / ball.w;
    float under = 0.62 * (1.0 - smoothstep(0.55, 1.25, length(from))) * clamp(1.0 - high * 0.15, 0.35, 1.0) * mix(0.6, 1.0, contact);
    // The tail lies away from the sun, thinner towards its end.
    vec2 away = -normalize(sun.xz);
    float along = dot(from, away), across = abs(dot(from, vec2(-away.y, away.x)));
    float tail = high > 0.5 ? 0.0 : 0.50 * (1.0 - smoothstep(0.8, 4.0, along)) * smoothstep(-0.2, 0.6, along) *
                                    (1.0 - smoothstep(0.55, 1.0, across / (0.95 - 0.14 * max(along, 0.0))));
    float share = max(under, tail);
    color = vec4(dark * share, share);
})";

// The hole never gets smaller than 1.5 units of the canvas, so it can be found from afar. The rim
// ends at 1.22 radii, and draw sizes its box by that.
constexpr std::string_view cupFragment = R"(
in vec3 place;
out vec4 color;
uniform vec4 cup;
void main() {
    float pixel = length(eye.xyz - place) * eye.w + eyeRight.w;
    float radius = max(cup.w, 1.5 * eyeUp.w * pixel), far = length(place.xz - cup.xz), soft = fwidth(far) * 0.7;
    float inside = 1.0 - smoothstep(radius - soft, radius + soft, far);
    float rim = (1.0 - smoothstep(radius * 1.22 - soft, radius * 1.22 + soft, far)) * 0.6;
    vec3 result = mix(shown(#F4F8E8), shown(#24382E), inside);
    float share = max(inside, rim);
    color = vec4(result * share, share);
})";

// Where a ball came down: turf or sand pressed in, with a low rim that catches the light.
constexpr std::string_view dentFragment = R"(
in vec3 place;
out vec4 color;
uniform vec4 dent;      // w: radius as drawn
uniform float strength;
void main() {
    vec2 from = (place.xz - dent.xz) / dent.w;
    float far = length(from), lit = 0.5 - 0.5 * dot(from / max(far, 0.01), normalize(sun.xz));
    float inside = 0.55 * (1.0 - smoothstep(0.35, 0.75, far)) * mix(1.0, 0.55, lit), rim = 0.45 * lit * smoothstep(0.62, 0.8, far) * (1.0 - smoothstep(0.85, 1.0, far));
    color = vec4(vec3(0.055, 0.145, 0.125) * inside + shown(#FFF3DA) * rim, inside + rim) * strength;
})";

// Two rings, at the full radius and at 0.42 of it. The radius is at least 46 units, taken at the
// target and not at each pixel, or the rings would be bent by perspective: with 0.05 feet to a
// unit it is at least 2.3 feet. Dividing by how fast the distance changes on the screen gives line
// widths in units. The layers go from the top down, each one only filling what the ones before
// left open.
constexpr std::string_view ringsFragment = R"(
in vec3 place;
out vec4 color;
uniform vec4 target;   // w: radius in feet
uniform float opacity;
void main() {
    float pixel = (length(eye.xyz - target.xyz) * eye.w + eyeRight.w) * eyeUp.w;  // feet of a unit of the canvas
    float radius = max(target.w, 46.0 * pixel), far = length(place.xz - target.xz);
    // Lines lie on the ground but are equally wide all around.
    float unit = max(length(vec2(dFdx(far), dFdy(far))) * eyeUp.w, 1e-4);
    float line = min(abs(far - radius), abs(far - radius * 0.42)) / unit;
    float cream = 1.0 - smoothstep(3.0, 4.0, line), hem = 0.55 * (1.0 - smoothstep(4.8, 6.6, line));
    float inside = 0.12 * (1.0 - smoothstep(radius - unit, radius + unit, far));
    vec4 result = vec4(shown(#cream), 1.0) * cream;
    result += vec4(shown(#ink), 1.0) * max(hem, 0.0) * (1.0 - result.a);
    result += vec4(shown(#cream), 1.0) * inside * (1.0 - result.a);
    color = result * opacity;
})";

// Taking absolute values folds the ground into one quarter, and swapping x and y folds that along
// its diagonal, so one arrow is drawn for four. An arrow is inside both its slanted side and its
// base, hence the larger of the two distances. With a small radius and no spread, its base lies at
// 54 units and its tip at 70. The tiny offset in `away` keeps normalize from a zero vector when
// the eye is right above.
constexpr std::string_view gripFragment = R"(
in vec3 place;
out vec4 color;
uniform vec4 grip;    // w: radius in feet
uniform vec2 spread;  // units, and a turn in radians
void main() {
    float unit = (length(eye.xyz - grip.xyz) * eye.w + eyeRight.w) * eyeUp.w;  // feet of a unit of the canvas
    vec2 away = normalize(grip.xz - eye.xz + vec2(0.0, 1e-4)), way = vec2(sin(spread.y), cos(spread.y));
    away = vec2(away.x * way.y + away.y * way.x, away.y * way.y - away.x * way.x);
    // All four arrows are one, which points along y.
    vec2 from = abs(vec2(dot(place.xz - grip.xz, vec2(away.y, -away.x)), dot(place.xz - grip.xz, away))) / unit;
    from = from.x > from.y ? from.yx : from;
    const float size = 16.0;
    float tip = max(grip.w / unit, 46.0) + spread.x + size + 8.0;
    float edge = max(dot(from - vec2(0.0, tip), normalize(vec2(1.0, 0.9))), tip - size - from.y);  // units, below 0 inside
    float soft = max(fwidth(edge), 0.4);
    float cream = 1.0 - smoothstep(-soft, soft, edge), hem = 0.55 * (1.0 - smoothstep(3.0 - soft, 3.0 + soft, edge));
    color = vec4(shown(#cream), 1.0) * cream + vec4(shown(#ink), 1.0) * hem * (1.0 - cream);
})";

// A piece of the circle around the ball that goes through the limit's place. It fades from 0.7 of
// the half length on, so that it has no hard ends.
constexpr std::string_view limitFragment = R"(
in vec3 place;
out vec4 color;
uniform vec4 ball, limit;  // w of limit: half its length in feet
void main() {
    float reach = length(limit.xz - ball.xz), far = length(place.xz - ball.xz);
    float unit = max(length(vec2(dFdx(far), dFdy(far))) * eyeUp.w, 1e-4);
    float line = abs(far - reach) / unit, aside = length(place.xz - limit.xz) / limit.w;
    float share = 1.0 - smoothstep(0.7, 1.0, aside);
    vec4 result = vec4(shown(#lightBrass), 1.0) * (1.0 - smoothstep(4.0, 5.0, line));
    result += vec4(shown(#ink), 1.0) * 0.55 * (1.0 - smoothstep(5.8, 7.6, line)) * (1.0 - result.a);
    color = result * share;
})";

// From the ground as the ball feels it, not as it is drawn.
constexpr std::string_view greenHeight = R"(
uniform sampler2D greenHeights;
uniform vec4 greenSquare;  // corner, 1 / side
float heightAt(vec2 ground) { return textureLod(greenHeights, (ground - greenSquare.xy) * greenSquare.z, 0.0).r; }
)";

// The cup's height is the same for the whole mark, so it is looked up at the vertices and passed
// on flat, instead of once more for each pixel.
constexpr std::string_view puttVertex = R"(
layout(location = 0) in vec3 point;
uniform vec3 cup;
out vec3 place;
flat out float cupHeight;
void main() {
    place = point;
    cupHeight = heightAt(cup.xz);
    gl_Position = toClip * vec4(point, 1.0);
})";

constexpr std::string_view puttFragment = R"(
in vec3 place;
flat in float cupHeight;
out vec4 color;
uniform sampler2D outlines;
uniform sampler2D slopes;
uniform vec4 square;
uniform vec3 ball, cup;
uniform float opacity;

void lay(inout vec4 result, vec3 over, float share) { result = vec4(shown(over), 1.0) * share + result * (1.0 - share); }

void main() {
    vec2 uv = (place.xz - square.xy) * square.z + 0.5 / square.w;
    float green = texture(outlines, uv).y;
    if (green > 1.0) discard;
    float above = heightAt(place.xz) - cupHeight;
    vec4 result = vec4(0.0);
    // Cooler below the cup, warmer above it.
    float height = clamp(above / 0.8, -1.0, 1.0);
    lay(result, height < 0.0 ? #4FA6A0 : #F3DE7E, 0.34 * abs(height));

    // A line every inch and a half. Where they would crowd, as on a far slope, only every second one goes on, then
    // every fourth.
    float pixel_ = 1.0 / eyeUp.w;  // units: small windows have less than one for a line, and would show dashes
    float level = above * 8.0, number = floor(level + 0.5), between = pixel_ / max(fwidth(level), 1e-5);  // units
    float line = abs(level - number) * between;
    float every = mod(number, 2.0) > 0.5 ? 1.0 : mod(number, 4.0) > 0.5 ? 2.0 : mod(number, 8.0) > 0.5 ? 4.0 : 8.0;
    float apart = smoothstep(1.0, 1.6, between * every / max(22.0, 8.0 * pixel_));
    lay(result, #ink, 0.72 * (1.0 - smoothstep(1.4, 1.4 + max(2.0, pixel_), line)) * apart);
    lay(result, #F4FBE8, 0.75 * (1.0 - smoothstep(0.6, 0.6 + max(1.1, pixel_), line)) * apart);

    // Drops in rows along the way to the cup. Their heads lie downhill, and they are as long as it is steep.
    vec2 ahead = normalize(cup.xz - ball.xz + vec2(1e-4, 0.0)), beside = vec2(ahead.y, -ahead.x);
    vec2 from = vec2(dot(place.xz - ball.xz, beside), dot(place.xz - ball.xz, ahead));
    vec2 cell = floor(from / 2.0) + 0.5;
    vec2 middle = ball.xz + (beside * cell.x + ahead * cell.y) * 2.0;
    vec2 slope = textureLod(slopes, (middle - square.xy) * square.z + 0.5 / square.w, 0.0).zw;
    float steep = length(slope);
    if (steep > 0.002) {
        vec2 down = -slope / steep;
        float number = fract(cell.x * 0.618 + cell.y * 0.383), time = fract(sun.w * 0.5 + number);
        // Right before the eye they would stand there like cones: all of a drop gets smaller, and its head no wider than
        // 12 units.
        float unit = (length(eye.xyz - vec3(middle.x, place.y, middle.y)) * eye.w + eyeRight.w) * eyeUp.w;
        float head = min(0.055, 6.0 * unit), size = min(40.0 * steep, 1.2) * head / 0.055;
        vec2 to = place.xz - middle - down * (0.35 * (time - 0.5) + size * 0.5);  // from the head
        float along = -dot(to, down), across = abs(dot(to, vec2(-down.y, down.x)));
        vec3 toEye = eye.xyz - place;
        float pixel = length(toEye) * eye.w + eyeRight.w;
        // Seen flat, a round head would look cut off.
        float squashed = mix(1.0, clamp(toEye.y / length(toEye), 0.3, 1.0), abs(dot(normalize(toEye.xz), down)));
        float fromHead = length(vec2(along * squashed, across));
        float wide = max(head * (1.0 - max(along, 0.0) / size), 0.0);
        float soft = max(0.8 * reach(place.xz, vec2(-down.y, down.x)), 0.15 * head);
        float body = along < 0.0 ? 1.0 - smoothstep(head, head + soft, fromHead)
                                 : (1.0 - smoothstep(wide, wide + soft, across)) * step(along, size);
        float hem = min(2.2 * eyeUp.w * soft, 0.73 * head);
        float edge = along < 0.0 ? 1.0 - smoothstep(head + hem, head + hem + soft, fromHead)
                                 : (1.0 - smoothstep(wide + hem, wide + hem + soft, across)) * step(along, size);
        float fade = smoothstep(0.0, 0.12, time) * (1.0 - smoothstep(0.88, 1.0, time)) * (1.0 - smoothstep(0.04, 0.10, pixel));
        vec3 drop = mix(vec3(1.0), #F5A623, smoothstep(0.03, 0.05, steep));
        lay(result, #ink, 0.85 * edge * fade * min(0.08 / soft, 1.0) * (1.0 - 0.6 * clamp(along / size, 0.0, 1.0)));
        lay(result, drop, body * fade * min(0.08 / soft, 1.0) * (1.0 - 0.6 * clamp(along / size, 0.0, 1.0)));
    }
    color = result * (opacity * (1.0 - smoothstep(-0.6, 0.6, green)));
})";

// What a rolling ball leaves: a dark line in the dew, or a furrow in the sand (SAND) with one edge in the light. And
// the shade of a way through the air, which is some units wide all along.
constexpr std::string_view rollFragment = R"(
in vec3 place;
out vec4 color;
uniform vec4 line[64];  // x, z of each point, and how many there are
uniform float opacity;
uniform float units;    // half the width of a shade; 0 for what a ball leaves
void main() {
    float near = 1e9, side = 0.0;
    vec2 way = vec2(0.0, 1.0);  // of the line where it is nearest
    int count = int(line[0].w);
    for (int i = 0; i + 1 < count; ++i) {
        vec2 a = line[i].xy, b = line[i + 1].xy, along = b - a, to = place.xz - a;
        vec2 off = to - along * clamp(dot(to, along) / max(dot(along, along), 1e-6), 0.0, 1.0);
        float far = length(off);
        if (far < near) near = far, way = along, side = dot(off, sun.xz);
    }
    float pixel = length(eye.xyz - place) * eye.w + eyeRight.w;
    float soft = reach(place.xz, vec2(-way.y, way.x) * inversesqrt(max(dot(way, way), 1e-6)));
#ifdef SAND
    float furrow = 0.26 * (1.0 - smoothstep(0.02, 0.10 + soft, near)), rim = 0.35 * step(side, 0.0) * smoothstep(0.06, 0.11, near) * (1.0 - smoothstep(0.12, 0.17 + soft, near));
    float thin = min(0.25 / soft, 1.0) * (1.0 - smoothstep(0.1, 0.3, pixel)) * opacity;
    color = vec4(shown(#8C6B45) * furrow + shown(#FFF8E6) * rim, furrow + rim) * thin;
#else
    if (units > 0.0) {
        float shade = 0.5 * (1.0 - smoothstep(units - 1.0, units + 1.0, near / max(soft * eyeUp.w, 1e-4))) * opacity;
        color = vec4(vec3(0.055, 0.145, 0.125) * shade, shade);
        return;
    }
    // Blades spring up again here and there, most of them where the ball has been first. No shade has such an edge.
    float wiped = (1.0 - smoothstep(0.0, 0.10 + soft, near)) * (0.45 + 1.1 * texture(noise, place.xz * 0.8).r);
    float share = 0.27 * wiped * smoothstep(0.0, 2.5, length(place.xz - line[0].xy)) * min(0.2 / soft, 1.0) * (1.0 - smoothstep(0.08, 0.25, pixel)) * opacity;
    color = vec4(shown(#4F8F3A) * share, share);
#endif
})";

// A square around each dot, its corners from the number of the vertex: 0 is (-1, -1) and 3 is (1,
// 1). Multiplying by gl_Position.w undoes the perspective division, so a dot is equally large on
// the screen at any distance.
constexpr std::string_view dotVertex = R"(
layout(location = 0) in vec4 point;  // w: its size, 0 to 1
uniform float radius;  // units, with the hem
out vec2 from;
void main() {
    from = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    gl_Position = toClip * vec4(point.xyz, 1.0);
    gl_Position.xy += from * radius * point.w * eyeUp.w * 2.0 * canvas.zw * gl_Position.w;
})";
// Distances count in units of a full-sized dot, so a smaller one gets a thinner hem in proportion.
// The cream ends near 8, and the hem fills the rest up to `radius`.
constexpr std::string_view dotFragment = R"(
in vec2 from;
out vec4 color;
uniform float radius, opacity, obstructed;
void main() {
    float far = length(from) * radius;
    float cream = 1.0 - smoothstep(7.4, 8.6, far), hem = 0.55 * (1.0 - smoothstep(radius - 1.5, radius, far));
    vec4 result = vec4(shown(mix(#cream, #brass, obstructed)), 1.0) * cream;
    result += vec4(shown(#ink), 1.0) * hem * (1.0 - result.a);
    color = result * opacity;
})";

// One list in each world, of pointers that it doesn't own.
struct AllBallTraces {
    std::vector<const BallTraces*> list;
};
}

// Enters itself by address and takes itself out again when it goes, so the world has to outlive
// it.
BallTraces::BallTraces(World& world) : world(world) { world.part<AllBallTraces>().list.push_back(this); }
BallTraces::~BallTraces() { std::erase(world.part<AllBallTraces>().list, this); }

// This is the living list, not a copy: no traces may be made or destroyed while someone walks
// through it.
const std::vector<const BallTraces*>& BallTraces::all(World& world) { return world.part<AllBallTraces>().list; }

// Makes everything that draw relies on. The marks share one vertex shader and have markText before
// their own text, so that `reach` is known there.
void MarkRenderer::upload(Scenery& scenery) {
    GraphicsDevice& device = scenery.device();
    const std::string vertex = sceneShader(markVertex);
    auto mark = [&](std::string_view name, std::string_view fragment, std::vector<std::string> keywords = {}) {
        return device.program(name, vertex, sceneShader(std::string(markText).append(fragment)), std::move(keywords));
    };
    ballShade = mark("ball shade", ballShadeFragment);
    cup = mark("cup", cupFragment);
    dent = mark("dent", dentFragment);
    rings = mark("aim rings", ringsFragment);
    grip = mark("aim grip", gripFragment);
    limit = mark("aim limit", limitFragment);
    const std::string heightText(greenHeight);
    // Both stages look up heights, the vertices for the cup and the pixels for the ground, so both
    // get the same text.
    putt = device.program("putt", sceneShader(heightText + std::string(puttVertex)),
                          sceneShader(heightText + std::string(markText) + std::string(puttFragment)));
    dewLine = mark("roll line", rollFragment);
    // The same shader as the line in the dew; the keyword picks its SAND branch.
    sandLine = mark("roll line", rollFragment, {"SAND"});
    dots = device.program("dots", sceneShader(dotVertex), sceneShader(dotFragment));
    dotPlaces = device.buffer(GpuBuffer::Use::Vertices);
    // One Vec4 for each dot, not for each vertex: all four corners of a square read the same place
    // and size.
    dotGeometry = device.geometry({{dotPlaces, sizeof(Vec4), {{0, 4, 0}}, true}});
}

// Draws the ground between mark.low and mark.high once more with the mark's program. Whatever the
// shader paints outside that box is lost, so callers have to make it large enough for soft edges
// and least sizes too.
void MarkRenderer::add(const View& view, ShaderProgram& program, int order, Mark mark, DrawList& list) {
    // The item below points at this entry, so it must keep its address while further marks are
    // added.
    kept.push_back(std::move(mark.values));
    DrawItem decal;
    decal.queue = engine::Queue::lastSolid + 15;  // after the water
    decal.order = order;
    decal.program = &program;
    decal.state = {.blend = Blend::Premultiplied, .testsDepth = true, .cull = Cull::Back};
    // The ground's own values come along, as shaders also read what no mark sets, such as
    // `outlines` and `slopes` for a putt.
    decal.values[0] = &ground.values;
    decal.values[1] = &kept.back();
    ground.drawAgain(view, mark.low, mark.high, decal, list);
}

// The shade lies on the ground below the ball, however high that flies, and grows with the ball's
// least size on the screen, so that it fits what is seen.
void MarkRenderer::addBall(const View& view, const GroundMarks::Ball& ball, DrawList& list) {
    const float ground = heights.at({ball.place.x, ball.place.z});
    const Vec3 below(ball.place.x, ground, ball.place.z);
    const float radius = std::max(ball.radius, GroundMarks::leastBallRadius * pixelsInUnit(view) * view.pixelAt(below));
    Mark mark;
    mark.values.set("ball", Vec4(below, radius));
    // From the underside of the ball, in drawn radii: 0.1 feet up with a drawn radius of 0.2 gives
    // 0.5. A ball that sits slightly in the ground counts as lying on it.
    mark.values.set("high", std::max(ball.place.y - ball.radius - ground, 0.0f) / radius);
    mark.values.set("contact", ball.contact);
    // The tail ends at 4 radii; the rest is room to spare.
    mark.low = below - radius * 4.5f;
    mark.high = below + radius * 4.5f;
    add(view, *ballShade, 4, std::move(mark), list);
}

// Some 50 units apart as they are seen, so that none crowd where the way leads straight away from the eye or down. In
// few steps: their number would jump with every move of the camera otherwise.
static std::vector<Vec4> dotsAlong(const View& view, const std::vector<Vec3>& line) {
    constexpr float between = 50, step = 1.3f, emptyStart = 0.03f, ramp = 0.1f;  // units; shares of the line
    constexpr float inDepth = 0.25f;  // of what a part measures that is seen from its end
    constexpr int fewest = 4, most = 40;
    std::vector<float> reached{0};  // units, up to each point
    for (std::size_t i = 1; i < line.size(); ++i) {
        const Vec3 way = line[i] - line[i - 1], look = normalized(line[i] - view.eye);
        // Without the share that leads along the look, this is the length as the eye sees it. A
        // part seen right from its end still counts for a quarter, or its dots would have no room
        // at all.
        const float across = glm::length(way - look * glm::dot(way, look));
        const float feet = std::max(across, glm::length(way) * inDepth);
        reached.push_back(reached.back() + feet / std::max(view.pixelAt(line[i]) * pixelsInUnit(view), 1e-4f));
    }
    // A line of one point, or of equal points, has no length to share out.
    if (reached.back() <= 0) return {};
    // The number goes 4, 6, 8, 11 and so on, until the dots are no more than 65 units apart. For
    // 400 units, 4 and 6 reach only 260 and 390, so it takes 8, which is one every 50 units before
    // the start is left free.
    int count = fewest;
    while (count < most && float(count) * between * step < reached.back()) count = int(std::ceil(float(count) * step));

    std::vector<Vec4> dots;
    // Goes on from dot to dot and never back, as the places along the line only rise.
    std::size_t i = 1;
    for (int k = 0; k < count; ++k) {
        // Each dot sits in the middle of its part, after the first 3 % of the line. The first of 8
        // is at 0.03 + 0.97 / 16, about 0.09.
        const float share = emptyStart + (1 - emptyStart) * (float(k) + 0.5f) / float(count);
        const float at = share * reached.back();
        while (i + 1 < line.size() && reached[i] < at) ++i;
        const float part = (at - reached[i - 1]) / std::max(reached[i] - reached[i - 1], 1e-4f);
        // Dots are half as large at both ends and grow to full size within a tenth of the line: at
        // a share of 0.05 the size is 0.75.
        dots.push_back({glm::mix(line[i - 1], line[i], std::min(part, 1.0f)),
                        std::min({1.0f, 0.5f + 0.5f * share / ramp, 0.5f + 0.5f * (1 - share) / ramp})});
    }
    return dots;
}

// Straight below the way: with a high club the dots run over the green and back, their shade leads to the ring.
static std::vector<Vec4> shadeOf(const std::vector<Vec3>& way) {
    constexpr std::size_t most = 12;  // seen from above, no flight bends much
    const std::size_t count = std::min(way.size(), most);
    std::vector<Vec4> line;
    for (std::size_t i = 0; i < count; ++i) {
        // Picks points evenly, with the first and last always among them: of 100 points, those
        // numbered 0, 9, 18 and so on up to 99.
        const Vec3& point = way[i * (way.size() - 1) / std::max<std::size_t>(count - 1, 1)];
        // The shader reads the number of points from w of the first one; the other copies go
        // unread.
        line.push_back({point.x, point.z, 0, float(count)});
    }
    return line;
}

void MarkRenderer::addDots(const View& view, const GroundMarks::Way& way, DrawList& list) {
    const std::vector<Vec4> places = dotsAlong(view, way.line);
    if (places.empty()) return;
    // There is one buffer for all dots, and this replaces what it held, so a list can show one way
    // only.
    dotPlaces->write(places);
    kept.emplace_back();
    // The hem in dotFragment ends here, and dotVertex makes the square as large.
    kept.back().set("radius", 11.0f);
    kept.back().set("opacity", way.opacity);
    kept.back().set("obstructed", way.isObstructed ? 1.0f : 0.0f);
    DrawItem item;
    item.queue = engine::Queue::transparent;
    item.geometry = dotGeometry.get();
    item.program = dots.get();
    // No depth test, so a way that leads behind a hill stays visible as a whole.
    item.state = {.blend = Blend::Premultiplied};
    item.count = 4;
    item.instances = int(places.size());
    item.primitive = Primitive::TriangleStrip;
    item.distance = glm::length(way.line.back() - view.eye);
    item.values[0] = &kept.back();
    list.add(item);
}

void MarkRenderer::addAim(const View& view, const GroundMarks& marks, DrawList& list) {
    // The box for a sign that the shaders keep at 46 units or more: it has to follow the same
    // rule, or a far sign would be cut off. `units` is what reaches beyond the radius, and 4 feet
    // are added to spare.
    auto around = [&](const Vec3& place, float radius, float units) {
        const float reach = std::max(radius, 46 * pixelsInUnit(view) * view.pixelAt(place)) +
                            units * pixelsInUnit(view) * view.pixelAt(place) + 4;
        return Mark{{}, place - reach, place + reach};
    };
    if (marks.aim && marks.aim->opacity > 0) {
        Mark mark = around(marks.aim->target, marks.aim->radius, 14);
        mark.values.set("target", Vec4(marks.aim->target, marks.aim->radius));
        mark.values.set("opacity", marks.aim->opacity);
        add(view, *rings, 5, std::move(mark), list);
    }
    if (marks.limit) {
        Mark mark = around(marks.limit->place, marks.limit->halfLength, 0);
        mark.values.set("ball", Vec4(marks.limit->ball, 0));
        mark.values.set("limit", Vec4(marks.limit->place, marks.limit->halfLength));
        add(view, *limit, 6, std::move(mark), list);
    }
    if (marks.grip) {
        const auto& grip = *marks.grip;
        // The arrows end 24 units beyond the radius and the spread; the rest of the 40 is for
        // their hem.
        Mark mark = around(grip.place, grip.radius, grip.spread + 40);
        mark.values.set("grip", Vec4(grip.place, grip.radius));
        mark.values.set("spread", Vec2(grip.spread, grip.turn * degrees));
        add(view, *this->grip, 7, std::move(mark), list);
    }
    // Everything after this belongs to the way, so other signs have to be added before it.
    if (!marks.way || marks.way->opacity <= 0 || marks.way->line.size() < 2) return;
    constexpr float border = 4, halfWidth = 3.5f;  // feet, units
    std::vector<Vec4> shade = shadeOf(marks.way->line);
    Vec2 low(1e9f), high(-1e9f);
    for (const Vec4& point : shade) low = glm::min(low, Vec2(point)), high = glm::max(high, Vec2(point));
    // The line itself runs through the air, but its shade lies on the ground, so the heights of
    // the box come from there.
    const auto [from, to] = ground.boxAround(low - border, high + border);
    Mark mark{{}, {low.x - border, from.y, low.y - border}, {high.x + border, to.y, high.y + border}};
    mark.values.set("line", std::move(shade));
    mark.values.set("opacity", marks.way->opacity);
    // More than 0 here makes the roll shader draw an even shade, where it would otherwise draw a
    // line in the dew.
    mark.values.set("units", halfWidth);
    add(view, *dewLine, 4, std::move(mark), list);
    addDots(view, *marks.way, list);
}

void MarkRenderer::addDent(const View& view, const BallTraces::Dent& made, DrawList& list) {
    constexpr float inFeet = 0.3f, inUnits = 7;
    // At least 7 units, so that a dent shows from afar. The shader's rim ends at this radius, so
    // the box needs no border.
    const float radius = std::max(inFeet, inUnits * pixelsInUnit(view) * view.pixelAt(made.place));
    Mark mark{{}, made.place - radius, made.place + radius};
    mark.values.set("dent", Vec4(made.place, radius));
    mark.values.set("strength", made.strength);
    add(view, *dent, 2, std::move(mark), list);
}

// Thins a line out to the 64 points that the shader has room for, with both ends kept: of 200
// points, i = 1 takes number 3 and i = 63 takes number 199.
void MarkRenderer::addLine(const View& view, const BallTraces::Line& made, DrawList& list) {
    constexpr std::size_t most = 64;
    const auto& points = made.points;
    // Two points are also what the division by count - 1 below needs.
    if (points.size() < 2 || made.opacity <= 0) return;
    const std::size_t count = std::min(points.size(), most);
    std::vector<Vec4> line;
    Mark mark{{}, points[0], points[0]};
    for (std::size_t i = 0; i < count; ++i) {
        const Vec3& point = points[i * (points.size() - 1) / (count - 1)];
        line.push_back({point.x, point.z, 0, float(count)});
        // A foot all around leaves room for the width of the line and its soft edge.
        mark.low = glm::min(mark.low, point - 1.0f);
        mark.high = glm::max(mark.high, point + 1.0f);
    }
    mark.values.set("line", std::move(line));
    mark.values.set("opacity", made.opacity);
    // Has to be 0 here, as the program for dew also draws the shade of a way, which is chosen by
    // this value.
    mark.values.set("units", 0.0f);
    add(view, made.kind == BallTraces::Line::Kind::sand ? *sandLine : *dewLine, 1, std::move(mark), list);
}

// Collects all marks of one picture. Views for any other purpose get none, and leave `kept` as it
// is.
void MarkRenderer::draw(const View& view, const GroundMarks& marks, const std::vector<const BallTraces*>& traces,
                        DrawList& list) {
    if (view.purpose != View::Purpose::Picture) return;
    // Items of the last list point into this, so that list has to be done with before the next
    // call.
    kept.clear();
    if (marks.putt && marks.putt->opacity > 0) {
        constexpr float reach = 80;  // no green is wider
        Mark mark;
        mark.values.set("ball", marks.putt->ball);
        mark.values.set("cup", marks.putt->cup);
        mark.values.set("opacity", marks.putt->opacity);
        // The box is centred on the cup, not on the green, and reaches 80 feet to each side, so a
        // cup near one edge still has the other edge inside.
        mark.low = marks.putt->cup - reach;
        mark.high = marks.putt->cup + reach;
        add(view, *putt, 0, std::move(mark), list);
    }
    for (const BallTraces* ball : traces) {
        for (const auto& line : ball->lines) addLine(view, line, list);
        for (const auto& dent : ball->dents) addDent(view, dent, list);
        for (const auto& shade : ball->balls) addBall(view, shade, list);
    }
    if (marks.cup) {
        // Slightly more than the 1.22 radii at which the shader ends the rim.
        constexpr float withRim = 1.25f * Cup::radius;
        const float reach = withRim + 4 * view.pixelAt(*marks.cup);
        Mark mark{{}, *marks.cup - reach, *marks.cup + reach};
        mark.values.set("cup", Vec4(*marks.cup, Cup::radius));
        add(view, *cup, 3, std::move(mark), list);
    }
    for (const auto& ball : marks.balls) addBall(view, ball, list);
    addAim(view, marks, list);
}
}
