/*
 * Plays the transitions with which a screen comes and goes, and publishes them on the event hub. A
 * show or hide first runs its begin step, which updates the view's state, fires the events and
 * ends the running animation. Then beginTransition looks up the Motion, puts the screen at its
 * start and tweens position and alpha together. The tween's completion resolves the caller's
 * promise; a screen that is already in the wanted state resolves it at once. All transitions share
 * currentAnimation, so the old one must end before a new one starts.
 */
#include "ui/views/UIScreen.h"

#include "core/Failures.h"
#include "core/events/EventHub.h"
#include "engine/interface/Canvas.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "ui/views/UILayer.h"

namespace Game {

namespace {
const ComponentClass<UIScreen> uiScreenClass("UIScreen");

// The motion of a screen that comes or goes. Screens come from the side, modals rise; both fade, so a short way is
// enough. A leaving screen starts slowly, and the next one covers it before it becomes transparent.
struct Motion {
    Vec2 away{0};  // where it comes from or goes to, relative to its place
    bool comes = true;
    bool fades = true;
    float length = 1;  // share of the screen's animationLength
};

Motion fullMotionOf(ScreenAnimation animation, float height) {
    using enum ScreenAnimation;
    constexpr float aside = 48, below = 64;
    // With the default animationLength of 0.24 these shares give modals 0.22 seconds to come and
    // 0.16 to leave. Another animationLength scales both.
    constexpr float modal = 0.22f / 0.24f, modalLeaves = 0.16f / 0.24f;
    switch (animation) {
        case SLIDE_IN_FROM_LEFT: return {.away = {-aside, 0}};
        case SLIDE_IN_FROM_RIGHT: return {.away = {aside, 0}};
        case SLIDE_OUT_TO_LEFT: return {.away = {-aside, 0}, .comes = false};
        case SLIDE_OUT_TO_RIGHT: return {.away = {aside, 0}, .comes = false};
        // The two animations at the top do not fade, so they must travel the full height to be out
        // of sight. Positive y points up.
        case SLIDE_IN_FROM_TOP: return {.away = {0, height}, .fades = false, .length = modal};
        case SLIDE_OUT_TO_TOP: return {.away = {0, height}, .comes = false, .fades = false, .length = modal};
        case SLIDE_IN_FROM_BOTTOM:
        case GROW: return {.away = {0, -below}, .length = modal};
        case SLIDE_OUT_TO_BOTTOM:
        case SHRINK: return {.away = {0, -below}, .comes = false, .length = modalLeaves};
        case FADE_IN: return {};
        case FADE_OUT: return {.comes = false};
        case SHOW_INSTANT: return {.length = 0};
        case HIDE_INSTANT: return {.comes = false, .length = 0};
    }
    return {};
}

Motion motionOf(ScreenAnimation animation, float height) {
    Motion motion = fullMotionOf(animation, height);
    // Reduced motion takes away the travel. Fading is switched on as well, because a screen from
    // the top would otherwise appear with no transition at all.
    if (motion.length > 0 && World::current().part<MotionSetting>().isReduced())
        motion.away = Vec2(0), motion.fades = true;
    return motion;
}

// Lives beside the event hub, because the screen that made it may be gone by now.
struct ScreenEvents : Component {
    Published<ScreenBeginShowEvent> beginsToShow;
    Published<ScreenBeginHideEvent> beginsToHide;
    Published<ScreenSetTitleEvent> hasTitle;
};

// Gives null once the hub is gone or no longer alive, so callers check before they publish.
ScreenEvents* screenEvents() {
    EventHub* hub = EventHub::instance();
    return hub && hub->isAlive() ? &hub->node().getOrAdd<ScreenEvents>() : nullptr;
}
}

void UIScreen::describe(Fields<UIScreen>& f) {
    f.inherit<UIView>();
    f.event("onSHOW", &UIScreen::onSHOW);
    f.event("onHIDE", &UIScreen::onHIDE);
    f.optional("ignoreBackButton", &UIScreen::ignoreBackButton);
    f.optional("showAnimation", &UIScreen::showAnimation);
    f.optional("hideAnimation", &UIScreen::hideAnimation);
    f.optional("animationLength", &UIScreen::animationLength);
    f.method("dismiss", &UIScreen::dismiss);
}

void UIScreen::created() {
    Element::on(node());
    // Must come before UIView::created, which looks up the CanvasGroup once and keeps it. Without
    // one the screen could not fade.
    if (!doNotControlCanvasGroup) node().getOrAdd<CanvasGroup>();
    UIView::created();
    screenEvents();  // so that subscribers hear of the first screen too
}

void UIScreen::didHide() {
    UIView::didHide();
    closed();
}

void UIScreen::destroyed() {
    closed();
    // The animation is dropped and not finished, because its completion could resolve a promise
    // with a screen that is being destroyed.
    killTween(false);
    UIView::destroyed();
}

void UIScreen::killTween(bool allowToComplete) {
    // The field is emptied first, so a transition started while the old one finishes keeps its own
    // tween here.
    Tween animation = std::exchange(currentAnimation, {});
    if (allowToComplete)
        animation.finish();
    else
        animation.kill();
}

void UIScreen::beginShow() {
    UIView::beginShow();
    onSHOW();
    killTween(true);
    if (auto* events = screenEvents()) events->beginsToShow.publish({.screen = this});
}
void UIScreen::show(bool reverseAnimation) {
    if (isShowing) return;
    beginShow();
    beginTransition(showAnimation, reverseAnimation, nullptr);
}
void UIScreen::show(const ViewPromise& showPromise, bool reverseAnimation) {
    if (isShowing) return showPromise.resolve(this);
    beginShow();
    beginTransition(showAnimation, reverseAnimation, [this, showPromise] { showPromise.resolve(this); });
}

void UIScreen::beginHide() {
    UIView::beginHide();
    onHIDE();
    killTween(true);
    if (auto* events = screenEvents()) events->beginsToHide.publish({.screen = this});
}
void UIScreen::hide(bool reverseAnimation) {
    if (!isShowing) return;
    beginHide();
    beginTransition(hideAnimation, reverseAnimation, nullptr);
}
void UIScreen::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    if (!isShowing) return hidePromise.resolve(this);
    beginHide();
    beginTransition(hideAnimation, reverseAnimation, [this, hidePromise] { hidePromise.resolve(this); });
}

void UIScreen::setScreenTitle(const std::string& title) {
    if (auto* events = screenEvents()) events->hasTitle.publish({.title = title});
}

Promise<> UIScreen::onBackButton() { return Promise<>::rejected(NonFatalException("Back button not implemented")); }

void UIScreen::dismiss() {
    // While the view loads or unloads the call does nothing, so a second dismiss during the unload
    // has no effect.
    if (loadState == LoadState::DONE_LOADING && layer) layer->unloadAndHideView(this, false);
}

// A screen that came down from the top goes up again. The two vertical animations therefore turn into leaving ones,
// while the others change sides.
ScreenAnimation UIScreen::reversed(ScreenAnimation animation) {
    switch (animation) {
        case ScreenAnimation::SLIDE_IN_FROM_LEFT: return ScreenAnimation::SLIDE_IN_FROM_RIGHT;
        case ScreenAnimation::SLIDE_IN_FROM_RIGHT: return ScreenAnimation::SLIDE_IN_FROM_LEFT;
        case ScreenAnimation::SLIDE_OUT_TO_LEFT: return ScreenAnimation::SLIDE_OUT_TO_RIGHT;
        case ScreenAnimation::SLIDE_OUT_TO_RIGHT: return ScreenAnimation::SLIDE_OUT_TO_LEFT;
        case ScreenAnimation::SLIDE_IN_FROM_TOP: return ScreenAnimation::SLIDE_OUT_TO_TOP;
        case ScreenAnimation::SLIDE_IN_FROM_BOTTOM: return ScreenAnimation::SLIDE_OUT_TO_BOTTOM;
        default: return animation;
    }
}

void UIScreen::beginTransition(ScreenAnimation animation, bool reverse, std::function<void()> complete) {
    Element& rectangle = *Element::of(node());
    if (Canvas* canvas = rectangle.canvas()) canvas->layOutNow();  // its size may not be known yet
    if (reverse) animation = reversed(animation);
    // Runs before the start values are read below, so an override of this virtual method can
    // choose another start. The end still comes from motionOf.
    setInitialProperties(animation, rectangle, rectangle.width(), rectangle.height());

    Motion motion = motionOf(animation, rectangle.height());
    // SLIDE_IN_FROM_RIGHT goes from (48, 0) with alpha 0 to (0, 0) with alpha 1. At share 0.5 it
    // is at (24, 0) with alpha 0.5.
    Vec2 from = rectangle.anchoredPosition(), to = motion.comes ? Vec2(0) : motion.away;
    float fromAlpha = canvasGroup ? canvasGroup->alpha() : 1, toAlpha = motion.comes || !motion.fades ? 1 : 0;
    auto move = [=, this, &rectangle](float share) {
        rectangle.setAnchoredPosition(mix(from, to, share));
        setAlpha(mix(fromAlpha, toAlpha, share));
    };
    // The tween is started even so, because complete hangs on it.
    if (motion.length == 0) move(1);  // done in this same frame
    const Seconds length = node().world().part<MotionSetting>().ofFade(Seconds(animationLength * motion.length));
    // Halfway through the time inCubic gives share 0.125, so a screen leaving to the left has
    // moved only 6 of its 48 units and still has alpha 0.875.
    currentAnimation = startTween(this, length, nullptr, move)
                           .ease(motion.comes ? Ease::outCubic : Ease::inCubic)
                           .onRealTime()
                           .onComplete(std::move(complete));
}

void UIScreen::setInitialProperties(ScreenAnimation animation, Element& rectangle, float, float height) {
    Motion motion = motionOf(animation, height);
    rectangle.setAnchoredPosition(motion.comes ? motion.away : Vec2(0));
    // A leaving screen that fades keeps the alpha it has, so it does not jump. One that comes
    // without fading needs 1, because created left it at 0 and the tween would fade it in.
    if (motion.comes || !motion.fades) setAlpha(motion.fades ? 0 : 1);
}

}
