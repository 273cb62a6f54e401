#include "play/ui/ScreenPlaces.h"

#include "engine/world/World.h"

namespace Game {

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

}
