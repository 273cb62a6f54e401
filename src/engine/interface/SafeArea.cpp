/*
 * Fits the margins of elements to the screen in each lateUpdate: SafeArea moves its element in
 * from covered edges, ScreenCover lets one reach out over what is free around its parent. Both
 * remember what they last measured and leave the margins alone while that stays the same.
 */
#include "engine/interface/SafeArea.h"

#include "engine/device/Device.h"
#include "engine/interface/Canvas.h"
#include "engine/world/World.h"

namespace engine {

static const ComponentClass<SafeArea> safeAreaClass("SafeArea");
static const ComponentClass<ScreenCover> screenCoverClass("ScreenCover");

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
    // Canvas units per pixel: 2000 units on 1000 pixels turn a notch of 50 pixels into 100 units.
    float units = size.y / float(std::max(1, screen.height));
    Edges safe{float(screen.safeLeft) * units, float(screen.safeTop) * units, float(screen.safeRight) * units,
               float(screen.safeBottom) * units};
    if (size == lastCanvas && safe == lastSafe) return;
    lastCanvas = size, lastSafe = safe;
    if (keepsPlace) {
        // Added to the margin saved at creation, not to the current one, so repeated changes do
        // not pile up.
        element.setMargin({ownMargin.left + safe.left, ownMargin.top + safe.top, ownMargin.right + safe.right,
                           ownMargin.bottom + safe.bottom});
        return;
    }
    float spare = keepsColumn ? std::max(0.0f, (size.x - Canvas::width) / 2) : 0;
    element.setAt(Place::fill);
    // The strip beside the column already holds the notch, so the wider of the two counts: 200
    // spare and 60 covered give 200.
    element.setMargin({std::max(spare, safe.left) + margin.left, safe.top + margin.top,
                       std::max(spare, safe.right) + margin.right, safe.bottom + margin.bottom});
}

void ScreenCover::lateUpdate() {
    Element& element = Element::on(node());
    const Element* above = element.parent();
    const Canvas* canvas = element.canvas();
    if (!above || !canvas) return;
    // Sizes only: while the screen slides in, its ground comes along.
    const Vec2 corner = canvas->fromPixels(Vec2(0)) - canvas->element().worldRect().center();
    const float scale = glm::length(Vec3(above->node().worldMatrix()[0]));
    if (scale <= 0) return;
    // Half the screen less half the parent, in the parent's units: 700 against 500 leaves 200 on
    // each side.
    const Vec2 free = glm::max(glm::abs(corner) / scale - above->extent() * 0.5f, Vec2(0));
    constexpr float unseen = 0.01f;  // units
    if (glm::distance(std::exchange(beyond, free), free) < unseen) return;
    if (glm::length(free) < unseen) return element.setMargin(ownMargin);
    const Vec2 screen = above->extent() + free * 2.0f;
    // A picture of shape 1 on a screen of 1400 by 1000 needs a height of 1400, so 400 go below.
    const float below = shape > 0 ? std::max(screen.x / shape - screen.y, 0.0f) : 0;
    element.setMargin({-free.x * reach, -free.y, -free.x * reach, -free.y - below});
}

}
