/*
 * Projects a place in the world through the current camera and moves an interface element to the
 * matching point of its canvas, turning the height over on the way.
 */
#include "play/ui/StandOver.h"

#include "camera/GolfCameraManager.h"
#include "engine/interface/Canvas.h"

namespace Game {

bool standOver(Element& element, const Vec3& place) {
    auto* cameras = GolfCameraManager::instance();
    const auto* camera = cameras ? cameras->CurrentCamera() : nullptr;
    const Canvas* canvas = element.canvas();
    if (!camera || !canvas) return false;
    const Vec3 seen = camera->toScreen(place);
    if (seen.z <= 0) return false;
    const float height = element.world().part<Scenery>().screenSize().y;
    element.node().setPosition(Vec3(canvas->fromPixels({seen.x, height - seen.y}), 0));
    return true;
}

}
