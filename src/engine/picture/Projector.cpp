/*
 * Draws a projector's material over the surfaces that its beams meet. In draw() the beams become a
 * box in the world, drawables that the view sees are offered the decal through receive(), and the
 * shader turns a point's place within the beams into a place on the picture. A Shade makes that
 * picture itself: prepare() draws its node as seen from the sun into a texture of its own
 * material, at most once a frame.
 */
#include "engine/picture/Projector.h"

#include "engine/object/LoadedThing.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<Projector> projector("Projector");
const ComponentClass<Shade> shade("Shade");

// Blue-green, as all shade in the morning.
constexpr Color shadeColor{0.055f, 0.145f, 0.125f, 0.5f};

constexpr auto withoutShade = "Ignore Shadow";  // the layer of things that throw none

// The vertices are those of the receiving surface, so the mark follows its shape. The division by
// w waits for the fragment shader, which also drops what lies behind the projector, where w is 0
// or less.
constexpr std::string_view projectorVertex = R"(
layout(location = 0) in vec3 point;
uniform mat4 place;  // of what it falls on
uniform mat4 beams;
out vec3 at;
out vec4 thrown;
void main() {
    at = (place * vec4(point, 1.0)).xyz;
    thrown = beams * vec4(at, 1.0);
    gl_Position = toClip * vec4(at, 1.0);
})";

// Without a picture it is a round blot, soft at its edge.
constexpr std::string_view projectorFragment = R"(
in vec3 at;
in vec4 thrown;
out vec4 color_;
void main() {
    vec3 place = thrown.xyz / thrown.w;
    if (thrown.w <= 0.0 || max(abs(place.x), max(abs(place.y), abs(place.z))) > 1.0) discard;
    vec4 result = painted(vec2(place.x, -place.y) * 0.5 + 0.5);
    if (!hasPicture()) result.a *= 1.0 - smoothstep(0.3, 1.0, length(place.xy));
    color_ = finished(result, at);
})";

const ShaderKind projectorShader("projector", projectorVertex, projectorFragment);

}

Projector::Projector() {
    auto material = std::make_shared<Material>();
    material->shader = "projector";
    material->queue = Queue::lastSolid + 5;  // before water and whatever is transparent
    material->blend = Blend::Normal;
    material->writesDepth = false;
    setMaterial(std::move(material));
}

View Projector::beams() const {
    constexpr int points = 1000;  // only their proportion counts
    // An aspect of 1.5 gives 1500 by 1000; the lower bound keeps a tiny aspect from giving a width
    // of 0.
    const int width = std::max(int(aspect * points), 1);
    return isFlat ? View::flat(node().position(), node().rotation(), flatSize, width, points, near, far)
                  : View::perspective(node().position(), node().rotation(), field, width, points, near, far);
}

void Projector::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (view.purpose != View::Purpose::Picture) return;
    const View thrown = beams();
    Vec3 low(1e9f), high(-1e9f);
    const Mat4 back = glm::inverse(thrown.toClip);
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of corner choose the signs: 5 is x = 1, y = -1, z = 1. Perspective beams
        // need the division by w to get back into the world.
        Vec4 point = back * Vec4(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1, 1);
        low = glm::min(low, Vec3(point) / point.w);
        high = glm::max(high, Vec3(point) / point.w);
    }
    if (!view.sees(low, high)) return;
    values.set("beams", thrown.toClip);
    // A DrawItem keeps only a pointer to its place, so this matrix has to outlive the call. A
    // MeshRenderer puts its own matrix there in receive().
    static const Mat4 inWorld(1);
    DrawItem decal = item(view, node().position());
    decal.place = &inWorld;
    for (Drawable* drawable : scenery.all())
        if (drawable->isSeenBy(view) && (drawable->layers() & ~ignoredLayers))
            drawable->receive(view, low, high, decal, list);
}

void Projector::describe(Fields<Projector>& f) {
    f.inherit<Renderer>();
    f.optional("isFlat", &Projector::isFlat);
    f.optional("flatSize", &Projector::flatSize);
    f.optional("aspect", &Projector::aspect);
    f.optional("field", &Projector::field);
    f.optional("near", &Projector::near);
    f.optional("far", &Projector::far);
    f.optional("ignoredLayers", &Projector::ignoredLayers);
}

Shade::Shade() {
    ownMaterial().setColor("color", shadeColor);
    white.shader = "outline";
    // Thin things with one side throw shade from behind, too.
    white.cull = Cull::None;
}

// With 128 points this is 512 where edges are smooth.
int Shade::side() const { return world().part<Scenery>().edges == PictureEdges::smooth ? 4 * points : points; }

View Shade::beams() const {
    const Vec3 sun = world().part<Scenery>().atmosphere.sun;
    // The view starts radius feet towards the sun, so that what stands around the node lies in
    // front of it. With radius 3 and reach 60 it is 63 feet deep and ends 60 feet beyond the node.
    return View::flat(node().position() + sun * radius, lookRotation(-sun), radius, side(), side(), 0, radius + reach);
}

void Shade::prepare(Scenery& scenery, const View& view) {
    if (view.purpose != View::Purpose::Picture || drawnAt == world().time.frame) return;
    drawnAt = world().time.frame;
    const int across = side();
    // A change of the edges changes side(), and the new texture must then go into the material,
    // which would otherwise keep showing the old one.
    if (!outline || outline->width() != across) {
        GraphicsDevice& device = scenery.device();
        outline = device.target(device.texture(Texture::Settings{across, across, PixelFormat::Rgba8, Filter::Mipmaps}));
        LoadedThing::isCalled(outline->color().get(), "shade of " + name());
        ownMaterial().setPicture(outline->color());
    }
    View sun = beams();
    sun.purpose = View::Purpose::Depth;
    // Renderer::isSeenBy() turns away whatever is not at or below this node, and item() takes the
    // replacement in place of each material.
    sun.root = &node();
    sun.replacement = &white;
    sun.layers = ~layerMask({withoutShade});
    // From near by, a rough edge would have teeth.
    const RenderTargetPointer smooth =
        scenery.device().borrow({.width = across, .height = across}, GraphicsDevice::With::smoothEdges);
    // Alpha 0 where nothing is drawn makes the shade's colour vanish there, as painted()
    // multiplies the two.
    scenery.draw(sun, smooth.get(), Scenery::Background::Color, {1, 1, 1, 0});
    scenery.copy(smooth->color(), outline.get());
    // Only after the copy, as the smaller levels are made from what the texture holds now.
    outline->color()->buildMipmaps();
}

void Shade::describe(Fields<Shade>& f) {
    f.inherit<Renderer>();
    f.optional("radius", &Shade::radius);
    f.optional("reach", &Shade::reach);
    f.optional("points", &Shade::points);
}

}
