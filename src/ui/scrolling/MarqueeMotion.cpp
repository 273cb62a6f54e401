#include "ui/scrolling/MarqueeMotion.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

static constexpr double standsFor = 8;    // seconds that a text stands there, with less motion
static constexpr float pageShare = 0.8f;  // of the window: the next part begins with the last words of this one

void MarqueeMotion::cleanup() {
    stopAllRoutines();
    for (Tween& each : waiting) each.kill();
    waiting.clear();
    hasStarted = false;
}

void MarqueeMotion::goOn() {
    isPaused = false;
    previousTime = world().time.real;
}

void MarqueeMotion::after(float seconds, std::function<void()> call) {
    std::erase_if(waiting, [](const Tween& each) { return !each.isActive(); });
    waiting.push_back(callLater(this, Seconds(seconds), std::move(call)).onRealTime());
}
void MarqueeMotion::resetAfter(float seconds) {
    after(seconds, [this] { resetContent(); });
}
void MarqueeMotion::startAfter(float seconds) {
    after(seconds, [this] { startRoutine(verifyContent()); });
}

// Waits for the frame to be drawn, because new texts have no size before.
Routine MarqueeMotion::verifyContent() {
    co_await endOfFrame();
    resetContent();
}

void MarqueeMotion::prepare(ScrollView& view) {
    view.horizontal = true, view.vertical = false;
    view.movement = ScrollView::Movement::free;
    if (view.content) view.content->outgrowsParent = true;
}

void MarqueeMotion::putAt(ScrollView& view, float x) {
    if (view.content) view.content->setAnchoredPosition({x, view.content->anchoredPosition().y});
}

void MarqueeMotion::putAtStart(ScrollView& view) {
    stood = 0;
    putAt(view, world().part<MotionSetting>().isReduced() ? 0 : view.window().width());
}

// A text that is longer than the window stands there part by part.
void MarqueeMotion::turnPage(ScrollView& view) {
    const float width = view.window().width(), x = view.content->anchoredPosition().x;
    if (view.content->width() + x <= width) return endOfScroll();
    stood = 0;
    putAt(view, x - width * pageShare);
}

void MarqueeMotion::moveStep(ScrollView& view) {
    double now = world().time.real, before = std::exchange(previousTime, now);
    if (!moving || dragging || isPaused || !view.content) return;
    if (world().part<MotionSetting>().isReduced()) {
        if (before >= 0 && (stood += now - before) > standsFor) turnPage(view);
        return;
    }
    float x = view.content->anchoredPosition().x;
    if (before >= 0) putAt(view, x -= float(now - before) * scrollSpeed);
    if (x < -view.content->width()) endOfScroll();
}

}
