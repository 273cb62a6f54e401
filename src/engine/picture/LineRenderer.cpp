/*
 * Draws lines as ribbons whose width is worked out on the GPU. build turns the points into pairs
 * of vertices that share a position and differ in side; the vertex shader moves them apart, and
 * the fragment shader softens the edges and paints the hem. draw rebuilds the ribbon when the
 * points, widths or colours have changed, so code that alters the points must set isOld.
 * TrailRenderer does so in each update, after adding and removing points of its own.
 */
#include "engine/picture/LineRenderer.h"

#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<LineRenderer> lineRenderer("LineRenderer");
const ComponentClass<TrailRenderer> trailRenderer("TrailRenderer");

// The side is at right angles to both the line and the direction to the eye, or to the node's y
// axis for a flat line. pixel is the size of a screen pixel at this distance; with it the least
// width and the hem keep their size on the screen however far away the line is. The hem is added
// outside the width. Looking straight along the line makes the cross product nearly zero, and the
// lower limit of 1e-5 prevents a division by zero.
constexpr std::string_view lineVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec4 way;     // direction of the line; -1 or 1: which side, and more in a bend
layout(location = 2) in vec4 tint;    // as painted
layout(location = 3) in vec2 along;   // share of the width, share of the length
uniform mat4 place;
// Behind what flies, a renderer sets its place and radius: where one looks along the line it fades, the more the nearer
// it comes to the eye, and nothing of it lies before the thing itself. A radius of 0: neither.
uniform vec4 head;
uniform vec4 widths;  // half the width in feet; half the least width and the hem in units of the canvas; 1 when it lies flat
out vec3 at;
out vec4 shade;
out vec4 across;  // -1..1; half the width and the hem in pixels; share of the length
void main() {
    at = (place * vec4(point, 1.0)).xyz;
    vec3 direction = mat3(place) * way.xyz;
    vec3 facing = widths.w > 0.5 ? normalize(place[1].xyz) : normalize(eye.xyz - at);
    vec3 side = cross(direction, facing);
    side /= max(length(side), 1e-5);
    float pixel = length(eye.xyz - at) * eye.w + eyeRight.w;
    float half_ = max(widths.x * along.x, widths.y * along.x * eyeUp.w * pixel) + widths.z * eyeUp.w * pixel;
    at += side * way.w * half_;
    shade = vec4(asLight(tint.rgb), tint.a);
    if (head.w > 0.0) {
        float along_ = abs(dot(direction, normalize(eyeAhead.xyz))) / max(length(direction), 1e-5);
        float far = length(eye.xyz - at), nearness = 1.0 - min(far / max(length(eye.xyz - head.xyz), 1e-3), 1.0);
        shade.a *= 1.0 - smoothstep(0.5, 0.95, along_) * max(nearness, 1.0 - smoothstep(5.0, 30.0, far));
    }
    across = vec4(sign(way.w), half_ / pixel, widths.z * eyeUp.w, along.y);
    gl_Position = toClip * vec4(at, 1.0);
})";

constexpr std::string_view lineFragment = R"(
in vec3 at;
in vec4 shade;
in vec4 across;
out vec4 color_;
uniform vec4 hemColor;
uniform vec4 head;
uniform float leastHead;  // the radius in units of the canvas
uniform float opacity;
void main() {
    float inward = (1.0 - abs(across.x)) * across.y;  // pixels from the edge
    vec4 result = painted(vec2(across.w, 0.5 - 0.5 * across.x)) * shade;
    if (across.z > 0.0) result = mix(vec4(hemColor.rgb, result.a * hemColor.a), result, smoothstep(across.z - 0.5, across.z + 0.5, inward));
    result.a *= opacity * clamp(inward + 0.25, 0.0, 1.0);
    if (head.w > 0.0) {
        vec3 toHead = head.xyz - eye.xyz;
        float pixel = length(toHead) * eye.w + eyeRight.w, radius = max(head.w, leastHead * eyeUp.w * pixel);
        result.a *= smoothstep(radius - pixel, radius, length(cross(normalize(at - eye.xyz), toHead)));
    }
    color_ = finished(result, at);
})";

const ShaderKind lineShader("line", lineVertex, lineFragment);

}

// The material finds its shader by this name, which must match the one registered above.
LineRenderer::LineRenderer() { setMaterial(seeThroughMaterial("line")); }

void LineRenderer::build(Scenery& scenery) {
    // Cleared before the early return, so that a line with too few points is not built again for
    // each view.
    isOld = false;
    // widths and colors are public and changed without notice, so draw compares them with these
    // copies.
    builtWidths = widths, builtColors = colors;
    ribbon.clear();
    if (line.size() < 2) return;
    float length = 0, passed = 0;
    for (std::size_t i = 1; i < line.size(); ++i) length += glm::length(line[i] - line[i - 1]);
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Vec3& before = line[i ? i - 1 : 0];
        // way runs from the previous point to the next, so a bend is cut evenly. In a right angle
        // between equal segments the dot product is 0.71 and the edges move out by 1.41; the limit
        // of 0.6 stops this at 1.67. The first point has no segment before it and is not widened.
        const Vec3 come = normalized(line[i] - before),
                   way = normalized(line[std::min(i + 1, line.size() - 1)] - before);
        // Both edges of a bend would draw nearer to each other; a sharp one keeps a blunt corner.
        const float wider = come == Vec3(0) ? 1 : 1 / std::max(glm::dot(come, way), 0.6f);
        passed += glm::length(line[i] - before);
        // If all points coincide the length is 0, and each gets share 0 instead of a division by
        // zero.
        const float along = length > 0 ? passed / length : 0;
        const Color color = colors.at(along);
        // Limited first, as a value beyond 1 would not fit the byte; the added 0.5 rounds, so 0.5
        // becomes 128.
        auto part = [](float value) { return std::uint8_t(glm::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
        for (float side : {-wider, wider})
            ribbon.push_back({line[i],
                              Vec4(way, side),
                              {part(color.r), part(color.g), part(color.b), part(color.a)},
                              {widths.isEmpty() ? 1 : widths.at(along), along}});
    }
    // Made at the first build that has a line, since only then is a device at hand; later builds
    // replace the contents.
    if (!buffer) {
        GraphicsDevice& device = scenery.device();
        buffer = device.buffer(GpuBuffer::Use::Vertices);
        // Location, number of parts and byte offset of each field of Point: 12 bytes of position,
        // 16 of way, 4 of colour, then along. A change to Point or to the shader's inputs must be
        // repeated here.
        geometry = device.geometry(
            {{buffer, sizeof(Point), {{0, 3, 0}, {1, 4, 12}, {2, 4, 28, VertexInput::UnsignedByte}, {3, 2, 32}}}});
    }
    buffer->write(ribbon);
}

void LineRenderer::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (view.purpose == View::Purpose::Depth || opacity <= 0) return;
    if (isOld || builtWidths != widths || builtColors != colors) build(scenery);
    if (ribbon.empty()) return;
    // The shader works outward from the middle, hence the halves. The last part becomes 1 for a
    // flat line.
    values.set("widths", Vec4(width / 2, leastWidth / 2, hem, facing == Facing::node));
    values.set("hemColor", inLight(hemColor));
    values.set("opacity", opacity);
    // Only a default: a head that was set from elsewhere stays.
    if (!values.find("head")) values.set("head", Vec4(0));
    // The item keeps a pointer to this matrix, so it must outlive the call.
    static const Mat4 inWorld(1);
    DrawItem one = item(view, isPlaced ? node().toWorld(line[0]) : line[0]);
    // Points given in the world must not be moved by the node as well.
    if (!isPlaced) one.place = &inWorld;
    one.geometry = geometry.get();
    // Two vertices for each point, alternating between the sides as a strip needs them.
    one.count = int(ribbon.size());
    one.primitive = Primitive::TriangleStrip;
    list.add(one);
}

void LineRenderer::describe(Fields<LineRenderer>& f) {
    f.inherit<Renderer>();
    f.optional("width", &LineRenderer::width);
    f.optional("leastWidth", &LineRenderer::leastWidth);
    f.optional("widths", &LineRenderer::widths);
    f.optional("colors", &LineRenderer::colors);
    f.optional("hem", &LineRenderer::hem);
    f.optional("hemColor", &LineRenderer::hemColor);
    f.optional("opacity", &LineRenderer::opacity);
    f.optional("facing", &LineRenderer::facing);
    f.optional("isPlaced", &LineRenderer::isPlaced);
}

// line[0] follows the node, and behind it lie the fixed points from newest to oldest, with born[i]
// as the time of line[i + 1]. Both lists must therefore change together. Old points leave at the
// back: with a time of 2, one laid at 10 goes in the first update after 12.
void TrailRenderer::lateUpdate() {
    const double now = world().time.game;
    const Vec3 here = node().position();
    while (!born.empty() && now - born.back() > time) born.pop_back(), line.pop_back();
    // Measured from the newest fixed point, not from the head, which moves along each frame.
    if (emits && (line.size() < 2 || glm::length(line[1] - here) >= leastStep)) {
        // The first point is needed twice, as the head and as the first fixed point behind it.
        if (line.empty()) line.push_back(here);
        line.insert(line.begin() + 1, here);
        born.insert(born.begin(), now);
    }
    // When nothing is emitted the head rests on the newest fixed point, so the trail stops
    // following the node and shortens as its points age. The minimum covers a line of which only
    // the head is left.
    if (!line.empty()) line[0] = emits ? here : line[std::min<std::size_t>(1, line.size() - 1)];
    isOld = true;
}

void TrailRenderer::describe(Fields<TrailRenderer>& f) {
    f.inherit<LineRenderer>();
    f.optional("time", &TrailRenderer::time);
    f.optional("leastStep", &TrailRenderer::leastStep);
    f.optional("emits", &TrailRenderer::emits);
}

}
