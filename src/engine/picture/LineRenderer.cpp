#include "engine/picture/LineRenderer.h"

#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<LineRenderer> lineRenderer("LineRenderer");
const ComponentClass<TrailRenderer> trailRenderer("TrailRenderer");

constexpr std::string_view lineVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec4 along;   // direction of the line; -1 or 1: which side
layout(location = 2) in vec4 tint;    // linear
layout(location = 3) in float share;  // of the width
uniform mat4 place;
uniform vec4 widths;  // half the width in feet; half the least width and the hem in units of the canvas; 1 when it lies flat
out vec3 at;
out vec4 shade;
out vec3 across;  // -1..1; half the width and the hem in pixels
void main() {
    at = (place * vec4(point, 1.0)).xyz;
    vec3 direction = mat3(place) * along.xyz;
    vec3 facing = widths.w > 0.5 ? normalize(place[1].xyz) : normalize(eye.xyz - at);
    vec3 side = cross(direction, facing);
    side /= max(length(side), 1e-5);
    float pixel = length(eye.xyz - at) * eye.w + eyeRight.w;
    float half_ = max(widths.x * share, widths.y * share * eyeUp.w * pixel) + widths.z * eyeUp.w * pixel;
    at += side * along.w * half_;
    shade = tint;
    across = vec3(along.w, half_ / pixel, widths.z * eyeUp.w);
    gl_Position = toClip * vec4(at, 1.0);
})";

constexpr std::string_view lineFragment = R"(
in vec3 at;
in vec4 shade;
in vec3 across;
out vec4 color_;
uniform vec4 color;
uniform vec4 hemColor;
uniform float opacity;
void main() {
    float inward = (1.0 - abs(across.x)) * across.y;  // pixels from the edge
    vec4 result = color * shade;
    if (across.z > 0.0) result = mix(vec4(hemColor.rgb, result.a * hemColor.a), result, smoothstep(across.z - 0.5, across.z + 0.5, inward));
#ifndef NOAIR
    result.rgb = hazed(result.rgb, at);
#endif
    color_ = vec4(shown(result.rgb), result.a * opacity * clamp(inward + 0.25, 0.0, 1.0));
})";

const ShaderKind lineShader("line", lineVertex, lineFragment);

struct LinePoint {
    Vec3 point;
    Vec4 along;
    std::uint8_t color[4];
    float share;
};

MaterialPointer lineMaterial() {
    auto material = std::make_shared<Material>();
    material->shader = "line";
    material->queue = Queue::transparent;
    material->blend = Blend::Normal;
    material->cull = Cull::None;
    material->writesDepth = false;
    material->setColor("color", {1, 1, 1, 1});
    return material;
}

}

LineRenderer::LineRenderer() { setMaterial(lineMaterial()); }

void LineRenderer::build(Scenery& scenery) {
    isOld = false;
    builtWidths = widths;
    corners = 0;
    if (line.size() < 2) return;
    std::vector<LinePoint> points;
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Vec3 way = normalized(line[std::min(i + 1, line.size() - 1)] - line[i ? i - 1 : 0]);
        const float along = float(i) / float(line.size() - 1);
        const Color color = colors.at(along);
        auto part = [](float value) { return std::uint8_t(std::pow(value, 2.2f) * 255 + 0.5f); };
        for (float side : {-1.0f, 1.0f})
            points.push_back({line[i], Vec4(way, side), {part(color.r), part(color.g), part(color.b), std::uint8_t(color.a * 255 + 0.5f)},
                              widths.isEmpty() ? 1 : widths.at(along)});
    }
    if (!buffer) {
        GraphicsDevice& device = scenery.device();
        buffer = device.buffer(GpuBuffer::Use::Vertices);
        geometry = device.geometry(
            {{buffer, sizeof(LinePoint), {{0, 3, 0}, {1, 4, 12}, {2, 4, 28, VertexInput::UnsignedByte}, {3, 1, 32}}}});
    }
    buffer->write(points);
    corners = int(points.size());
}

void LineRenderer::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (view.purpose == View::Purpose::Depth || opacity <= 0) return;
    if (isOld || !(builtWidths == widths)) build(scenery);
    if (!corners) return;
    values.set("widths", Vec4(width / 2, leastWidth / 2, hem, facing == Facing::node));
    values.set("hemColor", Vec4(std::pow(hemColor.r, 2.2f), std::pow(hemColor.g, 2.2f), std::pow(hemColor.b, 2.2f), hemColor.a));
    values.set("opacity", opacity);
    static const Mat4 inWorld(1);
    DrawItem one = item(view, isPlaced ? node().toWorld(line[0]) : line[0]);
    if (!isPlaced) one.place = &inWorld;
    one.geometry = geometry.get();
    one.count = corners;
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

void TrailRenderer::clearTrail() {
    clear();
    born.clear();
}

void TrailRenderer::lateUpdate() {
    const double now = world().time.game;
    const Vec3 here = node().position();
    while (!born.empty() && now - born.back() > time) born.pop_back(), line.pop_back();
    if (emits && (line.size() < 2 || glm::length(line[1] - here) >= leastStep)) {
        if (line.empty()) line.push_back(here);
        line.insert(line.begin() + 1, here);
        born.insert(born.begin(), now);
    }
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
