/*
 * Decides in each late update whether the icon over the flag is on. The flag must be visible, a
 * camera must be current, the point above the flag must lie in the view, and the icon must keep
 * clear of the figures at the top.
 */
#include "play/ui/FlagIconController.h"

#include "camera/GolfCameraManager.h"
#include "physics/course/CourseManager.h"
#include "play/ui/StandOver.h"
#include "presentation/effects/Flag.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<FlagIconController> flagIconControllerClass("FlagIconController");

void FlagIconController::describe(Fields<FlagIconController>& f) {
    f.optional("flagYOffset", &FlagIconController::flagYOffset);
    f("flagIcon", &FlagIconController::flagIcon);
}

// The figures of the round stand at the top of the screen.
bool FlagIconController::isBehindFigures() const {
    constexpr float figures = 220;  // units
    const Element& sign = Element::on(node());
    // Height is counted from the parent's middle: in a parent 1000 units high, the limit is 500 -
    // 220 = 280.
    return sign.parent() && node().localPosition().y > sign.parent()->height() / 2 - figures;
}

void FlagIconController::lateUpdate() {
    if (!CourseManager::instance()) return;
    const Flag* flag = Flag::current();
    const auto* cameras = GolfCameraManager::instance();
    const auto* camera = cameras ? cameras->CurrentCamera() : nullptr;
    bool isSeen = false;
    if (flag && flag->IsVisible() && camera) {
        const Vec3 place = flag->node().position() + up * flagYOffset;
        const Vec2 screen = world().part<Scenery>().screenSize();
        // Dividing by the screen size turns the point into shares of the screen and leaves its
        // depth alone. standOver() gets this node's element before isBehindFigures() reads the
        // node's position.
        isSeen = UIUtil::isViewportPointVisible(camera->toScreen(place) / Vec3(screen, 1)) &&
                 standOver(Element::on(node()), place) && !isBehindFigures();
    }
    flagIcon->node().setActive(isSeen);
}

}
