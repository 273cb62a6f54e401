#include "engine/interface/ScreenCover.h"

#include "engine/interface/Canvas.h"

namespace engine {

namespace {
const ComponentClass<ScreenCover> screenCoverClass("ScreenCover");
}

void ScreenCover::describe(Fields<ScreenCover>& f) {
    f.optional("reach", &ScreenCover::reach);
    f.optional("shape", &ScreenCover::shape);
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
    const Vec2 free = glm::max(glm::abs(corner) / scale - above->extent() * 0.5f, Vec2(0));
    if (glm::distance(std::exchange(beyond, free), free) < 0.01f) return;
    const Vec2 screen = above->extent() + free * 2.0f;
    const float below = shape > 0 ? std::max(screen.x / shape - screen.y, 0.0f) : 0;
    element.setMargin({-free.x * reach, -free.y, -free.x * reach, -free.y - below});
}

}
