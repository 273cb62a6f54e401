#include "engine/interface/SafeArea.h"

#include "engine/device/Device.h"
#include "engine/interface/Canvas.h"
#include "engine/world/World.h"

namespace engine {

namespace {
const ComponentClass<SafeArea> safeAreaClass("SafeArea");
}

void SafeArea::describe(Fields<SafeArea>& f) {
    f.optional("keepsColumn", &SafeArea::keepsColumn);
    f.optional("keepsPlace", &SafeArea::keepsPlace);
    f.optional("margin", &SafeArea::margin);
}

void SafeArea::lateUpdate() {
    Element& element = *Element::of(node());
    Canvas* canvas = element.canvas();
    if (!canvas) return;
    Device::Screen screen = node().world().settings().device->screen();
    Vec2 size = canvas->size();
    float units = size.y / float(std::max(1, screen.height));
    Edges safe{float(screen.safeLeft) * units, float(screen.safeTop) * units, float(screen.safeRight) * units,
               float(screen.safeBottom) * units};
    if (size == lastCanvas && safe == lastSafe) return;
    lastCanvas = size, lastSafe = safe;
    if (keepsPlace) {
        element.setMargin({ownMargin.left + safe.left, ownMargin.top + safe.top, ownMargin.right + safe.right,
                           ownMargin.bottom + safe.bottom});
        return;
    }
    float spare = keepsColumn ? std::max(0.0f, (size.x - Canvas::width) / 2) : 0;
    element.setAt(Place::fill);
    element.setMargin({std::max(spare, safe.left) + margin.left, safe.top + margin.top,
                       std::max(spare, safe.right) + margin.right, safe.bottom + margin.bottom});
}

}
