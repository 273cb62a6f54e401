/*
 * Once a frame, draws what hangs below the node as the sun sees it, and gives that picture to the
 * projector's material. `beams` is the view for it, and `prepare` passes through a borrowed target
 * with smooth edges before copying into `outline`, which lasts.
 */
#include "engine/picture/Shade.h"

#include "engine/object/LoadedThing.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<Shade> shade("Shade");

// Blue-green, as all shade in the morning.
constexpr Color shadeColor{0.055f, 0.145f, 0.125f, 0.5f};

constexpr auto withoutShade = "Ignore Shadow";  // the layer of things that throw none

}

Shade::Shade() {
    ownMaterial().setColor("color", shadeColor);
    white.shader = "outline";
    // Thin, open surfaces throw shade whichever side faces the sun.
    white.cull = Cull::None;
}

int Shade::side() const { return world().part<Scenery>().edges == PictureEdges::smooth ? 4 * points : points; }

View Shade::beams() const {
    const Vec3 sun = world().part<Scenery>().atmosphere.sun;
    // Starts `radius` before the node and ends `reach` behind it: 3 + 60 = 63 feet.
    return View::flat(node().position() + sun * radius, lookRotation(-sun), radius, side(), side(), 0, radius + reach);
}

void Shade::prepare(Scenery& scenery, const View& view) {
    // Further cameras in the same frame reuse the picture.
    if (view.purpose != View::Purpose::Picture || drawnAt == world().time.frame) return;
    drawnAt = world().time.frame;
    const int across = side();
    // Switching smooth edges on or off changes the size, so the material needs the new texture.
    if (!outline || outline->width() != across) {
        GraphicsDevice& device = scenery.device();
        outline = device.target(device.texture(Texture::Settings{across, across, PixelFormat::Rgba8, Filter::Mipmaps}));
        LoadedThing::isCalled(outline->color().get(), "shade of " + name());
        ownMaterial().setPicture(outline->color());
    }
    View sun = beams();
    sun.purpose = View::Purpose::Depth;
    sun.root = &node();
    sun.replacement = &white;
    sun.layers = ~layerMask({withoutShade});
    // From near by, a rough edge would have teeth.
    const RenderTargetPointer smooth =
        scenery.device().borrow({.width = across, .height = across}, GraphicsDevice::With::smoothEdges);
    // Alpha 0 marks what nothing covers.
    scenery.draw(sun, smooth.get(), Scenery::Background::Color, {1, 1, 1, 0});
    scenery.copy(smooth->color(), outline.get());
    outline->color()->buildMipmaps();
}

void Shade::describe(Fields<Shade>& f) {
    f.inherit<Renderer>();
    f.optional("radius", &Shade::radius);
    f.optional("reach", &Shade::reach);
    f.optional("points", &Shade::points);
}

}
