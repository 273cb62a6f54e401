#include "engine/interface/SoftEnds.h"

namespace engine {

namespace {
const ComponentClass<SoftEnds> softEndsClass("SoftEnds");
}

void SoftEnds::created() {
    view = node().findAbove<ScrollView>();
    mask = node().get<Mask>();
}

void SoftEnds::lateUpdate() {
    if (!view || !mask || !view->content) return;
    const float whole = view->content->height(), window = view->window().height();
    const Vec3 now(view->content->anchoredPosition().y, whole, window);
    if (std::exchange(seen, now) == now) return;
    const float hidden = std::max(whole - window, 0.0f), place = view->normalizedPosition().y;
    mask->setFade({.length = length,
                   .below = std::clamp(hidden * place, 0.0f, length),
                   .above = std::clamp(hidden * (1 - place), 0.0f, length)});
}

}
