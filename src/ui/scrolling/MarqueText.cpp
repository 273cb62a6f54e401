/*
 * Carries texts across a window one after the other, or, with less motion, lets them stand there
 * page by page. A round begins with a delayed start that waits for the end of a frame;
 * resetContent then puts the content at its start and sets the text, moveStep shifts it with each
 * update, and endOfScroll chooses the next message and schedules the next resetContent. The flag
 * moving is set by resetContent and taken back by endOfScroll, so the content rests in the delay
 * between two texts.
 */
#include "ui/scrolling/MarqueText.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

static constexpr double standsFor = 8;    // seconds that a text stands there, with less motion
static constexpr float pageShare = 0.8f;  // of the window: the next part begins with the last words of this one

// Leaves moving as it is, so a text already on its way still crosses to its end.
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
    // Timers that have run out are dropped here, or the list would grow with each round.
    std::erase_if(waiting, [](const Tween& each) { return !each.isActive(); });
    waiting.push_back(callLater(this, Seconds(seconds), std::move(call)).onRealTime());
}
void MarqueeMotion::resetAfter(float seconds) {
    after(seconds, [this] { resetContent(); });
}
void MarqueeMotion::startAfter(float seconds) {
    // Runs as a routine, so that the stopAllRoutines in cleanup can also end it while it waits for
    // the frame.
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
    // At 0 the text can be read at once; otherwise it begins just beyond the right edge, at x =
    // 300 for a window 300 wide.
    putAt(view, world().part<MotionSetting>().isReduced() ? 0 : view.window().width());
}

// A text that is longer than the window stands there part by part.
void MarqueeMotion::turnPage(ScrollView& view) {
    const float width = view.window().width(), x = view.content->anchoredPosition().x;
    // With a window of 100 and a content of 250, x goes 0, -80, -160; there the right end lies at
    // 90, inside the window, and the scroll ends.
    if (view.content->width() + x <= width) return endOfScroll();
    stood = 0;
    putAt(view, x - width * pageShare);
}

void MarqueeMotion::moveStep(ScrollView& view) {
    // The clock moves on before any return below, so that time spent paused, dragged or between
    // two texts is not made up in one jump.
    double now = world().time.real, before = std::exchange(previousTime, now);
    if (!moving || dragging || isPaused || !view.content) return;
    if (world().part<MotionSetting>().isReduced()) {
        // After enabled the earlier time is -1: the first frame then only sets the clock and adds
        // nothing.
        if (before >= 0 && (stood += now - before) > standsFor) turnPage(view);
        return;
    }
    float x = view.content->anchoredPosition().x;
    // Also updates x, as the check below needs the new place. At speed 30, half a second moves the
    // text 15 units to the left.
    if (before >= 0) putAt(view, x -= float(now - before) * scrollSpeed);
    if (x < -view.content->width()) endOfScroll();
}

const ComponentClass<MarqueText> marqueTextClass("MarqueText");

void MarqueText::describe(Fields<MarqueText>& f) {
    f.optional("messageScrollRect", &MarqueText::messageScrollRect);
    f.optional("marqueHeaderField", &MarqueText::marqueHeaderField);
    f("marqueTextField", &MarqueText::marqueTextField);
    f.optional("scrollSpeed", &MarqueText::scrollSpeed);
    f.optional("startDelaySeconds", &MarqueText::startDelaySeconds);
    f.optional("refreshDelaySeconds", &MarqueText::refreshDelaySeconds);
    f.method("pause", &MarqueText::pause);
    f.method("play", &MarqueText::play);
}

void MarqueText::created() {
    if (!messageScrollRect) messageScrollRect = node().get<ScrollView>();
    if (messageScrollRect) prepare(*messageScrollRect);
}

void MarqueText::started() {
    if (hasStarted) return;  // messages came first, and are already waiting
    cleanup();
    if (!messages.empty()) start();
}

void MarqueText::start() {
    cleanup();
    hasStarted = true;
    startAfter(startDelaySeconds);
}

void MarqueText::setMessages(std::optional<std::vector<MarqueTextData>> newMessages) {
    // The index is kept and may lie beyond a shorter list; resetContent then sets it to 0.
    messages = newMessages.value_or(std::vector<MarqueTextData>());
    if (!newMessages) return cleanup();
    if (!hasStarted) start();
}

void MarqueText::play(bool restart) {
    goOn();
    if (!restart) return;
    currentMessage = 0;
    resetContent();
}

const MarqueTextData* MarqueText::getCurrentMessageData() const {
    // Null for an empty list or an index past its end; a negative index would become a huge number
    // in the cast and give null too.
    return std::size_t(currentMessage) < messages.size() ? &messages[std::size_t(currentMessage)] : nullptr;
}

void MarqueText::update() {
    if (messageScrollRect) moveStep(*messageScrollRect);
}

void MarqueText::resetContent() {
    if (!messageScrollRect) return;
    putAtStart(*messageScrollRect);
    if (messages.empty()) return;
    if (std::size_t(currentMessage) >= messages.size()) currentMessage = 0;
    MarqueTextData message = messages[std::size_t(currentMessage)];  // a copy, as a listener may bring other messages
    if (marqueHeaderField) marqueHeaderField->setText(message.header);
    marqueTextField->setText(message.body);
    moving = true;
    // Comes last, so that a listener finds the text and the flag already set.
    onMessageInView(message);
}

void MarqueText::endOfScroll() {
    moving = false;
    if (std::size_t(++currentMessage) >= messages.size()) currentMessage = 0;
    // Must come before resetAfter, because it would cancel the timer that is set there.
    cleanup();
    resetAfter(refreshDelaySeconds);
}

}
