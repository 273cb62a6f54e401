/*
 * Converts between pixels of the screen, units of a canvas and places in the world, for elements
 * that must sit over the course. Both point conversions share one vertical flip. The last function
 * renders a view into a texture of its own and hands it to a picture.
 */
#include "play/ui/ScreenPlaces.h"

#include "camera/GolfCameraManager.h"
#include "engine/world/World.h"

namespace Game {

// The flip undoes itself, so it serves both directions: on a screen 1000 pixels high, y 200
// becomes 800, and 800 becomes 200.
static Vec2 upsideDown(const Canvas& canvas, const Vec2& pixels) {
    return {pixels.x, canvas.world().part<Scenery>().screenSize().y - pixels.y};
}

Vec2 canvasPoint(const Canvas& canvas, const Vec2& screenPoint) {
    return canvas.fromPixels(upsideDown(canvas, screenPoint));
}

Vec2 screenPoint(const Canvas& canvas, const Vec2& canvasPoint) {
    return upsideDown(canvas, canvas.toPixels(canvasPoint));
}

float unitsPerFoot(const Canvas& canvas, const Camera& camera, const Vec3& place) {
    return 1 / (camera.view().pixelAt(place) * canvas.pixelsPerUnit());
}

bool standOver(Element& element, const Vec3& place) {
    const auto* camera = GolfCameraManager::filming();
    const Canvas* canvas = element.canvas();
    if (!camera || !canvas) return false;
    const Vec3 seen = camera->toScreen(place);
    if (seen.z <= 0) return false;
    element.node().setPosition(Vec3(canvasPoint(*canvas, Vec2(seen)), 0));
    return true;
}

void drawAlone(Picture& picture, float side, View view) {
    World& world = picture.world();
    const Canvas* canvas = picture.element().canvas();
    auto& graphics = world.part<Graphics>();
    if (!graphics.hasDevice() || !canvas) return;
    GraphicsDevice& device = graphics.device();
    // Rounds to whole pixels, at least 8: side 50 at 1.5 pixels per unit gives 75.
    const int pixels = std::max(8, int(side * canvas->pixelsPerUnit() + 0.5f));
    view.resize(pixels, pixels);
    const auto target = device.smoothTarget(pixels, pixels);
    RenderTarget* before = device.target();
    world.part<Scenery>().draw(view, target.get(), Scenery::Background::Color, Color{0, 0, 0, 0});
    // Without this, later drawing would still go to the small texture.
    device.drawTo(before);
    picture.setSprite(world.part<Pictures>().fromTexture(target->color(), true));
}

}
