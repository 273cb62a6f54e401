#include "engine/interface/ScrollBar.h"

#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "engine/world/World.h"

namespace engine {

namespace {
const ComponentClass<SoftEnds> softEndsClass("SoftEnds");
const ComponentClass<ScrollBar> scrollBar("ScrollBar");
constexpr double staysFor = 0.8;  // seconds after the last move
constexpr Seconds fadeTime = 180ms;
constexpr float shortest = 96;  // units
constexpr float paleness = 0.4f;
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

void ScrollBar::created() {
    if (!view) view = node().findAbove<ScrollView>();
    auto& group = node().getOrAdd<CanvasGroup>();
    group.setAlpha(0);
    group.blocksRaycasts = false;  // while it is not seen
    if (view) view->onValueChanged.subscribe(this, [this](Vec2) { movedAt = world().time.real; });
    movedAt = -staysFor;
}

// Takes the colour of the texts on this ground, but paler, so that it is seen on turf and on cards.
void ScrollBar::started() {
    const Ground* ground = node().findAbove<Ground>();
    Face* face = handle ? handle->node().get<Face>() : nullptr;
    if (ground && face) face->setColor(ground->text.withAlpha(paleness));
}

float ScrollBar::shareSeen() const {
    if (!view || !view->content) return 1;
    const float whole = view->content->extent()[axis()];
    return whole > 0 ? std::min(view->window().extent()[axis()] / whole, 1.0f) : 1;
}

// A long list's handle is longer than its share: a finger must find it.
float ScrollBar::handleLength() const {
    const float bar = Element::of(node())->extent()[axis()];
    return std::max(bar * shareSeen(), std::min(shortest, bar));
}

void ScrollBar::lateUpdate() {
    const bool isWanted = shareSeen() < 1 && (dragging || world().time.real - movedAt < staysFor);
    if (std::exchange(isShown, isWanted) != isWanted) {
        auto& group = *node().get<CanvasGroup>();
        group.fadeTo(isWanted ? 1 : 0, fadeTime);
        group.blocksRaycasts = isWanted;
    }
    if (!isWanted || !handle) return;
    const int along = axis();
    const float bar = Element::of(node())->extent()[along], size = handleLength();
    const float from = std::clamp(view->normalizedPosition()[along], 0.0f, 1.0f) * (bar - size);
    Vec2 low(0), high(1);
    low[along] = from / bar, high[along] = (from + size) / bar;
    handle->setAnchors(low, high);
    handle->setOffsets(Vec2(0), Vec2(0));
}

void ScrollBar::dragBegan(PointerEvent&) {
    dragging = true;
    if (view) begunAt = view->normalizedPosition();
}

void ScrollBar::dragged(PointerEvent& event) {
    if (!view) return;
    const int along = axis();
    const float way = Element::of(node())->extent()[along] - handleLength();
    if (way <= 0) return;
    const Vec3 moved = node().toLocal(Vec3(event.point, 0)) - node().toLocal(Vec3(event.pressPoint, 0));
    Vec2 position = begunAt;
    position[along] = std::clamp(position[along] + moved[along] / way, 0.0f, 1.0f);
    view->stopMovement();
    view->setNormalizedPosition(position);
}

}
