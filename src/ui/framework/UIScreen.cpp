/*
 * Shows and hides a screen with a tween and tells the game's event hub about it. A show or hide
 * runs the base view's step, fires its event, ends the transition before it and publishes; then
 * beginTransition places the screen at its starting point and plays the way from there. The
 * variants with a promise resolve it when that tween completes, which is what a UILayer waits for.
 * One ScreenEvents object per world is shared by all screens, and each screen registers it when
 * created.
 */
#include "ui/framework/UIScreen.h"

#include "core/Failures.h"
#include "engine/interface/Canvas.h"
#include "ui/framework/UILayer.h"

namespace Qorvane {

namespace {
const ComponentClass<UIScreen> uiScreenClass("UIScreen");

constexpr float smallScale = 0.6f;  // of a screen that grows out of its middle

// Publishes for all screens of a game, since the one that came first may be gone by now.
class ScreenEvents : public EventHubPublisher<ScreenBeginShowEvent>,
                     public EventHubPublisher<ScreenBeginHideEvent>,
                     public EventHubPublisher<ScreenSetTitleEvent> {
public:
    void registerAll() {
        EventHub* found = EventHub::instance();
        // Each new screen calls this, so a hub that is already known is left alone. A different
        // hub gets fresh registrations, and the channel pointers change with it.
        if (!found || hub == found) return;
        hub = found;
        shows = &hub->registerPublisher<ScreenBeginShowEvent>(*this);
        hides = &hub->registerPublisher<ScreenBeginHideEvent>(*this);
        titles = &hub->registerPublisher<ScreenSetTitleEvent>(*this);
    }
    void forget() {
        if (!hub) return;
        hub->unregisterPublisher<ScreenBeginShowEvent>(*this);
        hub->unregisterPublisher<ScreenBeginHideEvent>(*this);
        hub->unregisterPublisher<ScreenSetTitleEvent>(*this);
        // An empty hub also keeps the old channel pointers from being used, and lets the next
        // registerAll register again.
        hub = {};
    }
    void beginsToShow(UIScreen* screen) {
        if (hub) shows->publishEvent(screen);
    }
    void beginsToHide(UIScreen* screen) {
        if (hub) hides->publishEvent(screen);
    }
    void hasTitle(const std::string& title) {
        if (hub) titles->publishEvent(title);
    }

    // Somebody who subscribes late hears nothing of screens that are already there. The unnamed
    // pointer only selects the overload, as return types alone cannot.
    std::vector<ScreenBeginShowEvent> generateInitialStateEvents(const ScreenBeginShowEvent*) override { return {}; }
    std::vector<ScreenBeginHideEvent> generateInitialStateEvents(const ScreenBeginHideEvent*) override { return {}; }
    std::vector<ScreenSetTitleEvent> generateInitialStateEvents(const ScreenSetTitleEvent*) override { return {}; }

private:
    Ref<EventHub> hub;
    EventHubChannel<ScreenBeginShowEvent>* shows = nullptr;
    EventHubChannel<ScreenBeginHideEvent>* hides = nullptr;
    EventHubChannel<ScreenSetTitleEvent>* titles = nullptr;
};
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
    // beginTransition uses the node's Element without a null check, so it is requested before
    // anything can be shown.
    Element::on(node());
    if (!doNotControlCanvasGroup) node().getOrAdd<CanvasGroup>();
    UIView::created();
    world().part<ScreenEvents>().registerAll();
}

void UIScreen::destroyed() {
    // The tweens' callbacks hold a plain this, so they must be stopped before the screen goes.
    killTween(false);
    UIView::destroyed();
}

void UIScreen::aboutToReload() { World::current().part<ScreenEvents>().forget(); }

void UIScreen::killTween(bool allowToComplete) {
    // Both members are emptied first, so that whatever finishing sets off may store new tweens
    // without their being lost or ended here.
    Tween animation = std::exchange(currentAnimation, {}), fade = std::exchange(currentFade, {});
    if (allowToComplete)
        fade.finish(), animation.finish();
    else
        fade.kill(), animation.kill();
}

void UIScreen::beginShow() {
    UIView::beginShow();
    onSHOW();
    // The earlier transition is finished before the new one starts; otherwise two tweens would
    // move the same rectangle.
    killTween(true);
    world().part<ScreenEvents>().beginsToShow(this);
}
void UIScreen::show(bool reverseAnimation) {
    if (isShowing) return;
    beginShow();
    beginTransition(showAnimation, reverseAnimation, nullptr);
}
void UIScreen::show(const ViewPromise& showPromise, bool reverseAnimation) {
    // A screen that is showing already has no tween to wait for here, so the promise is resolved
    // directly.
    if (isShowing) return showPromise.resolve(this);
    beginShow();
    beginTransition(showAnimation, reverseAnimation, [this, showPromise] { showPromise.resolve(this); });
}

void UIScreen::beginHide() {
    UIView::beginHide();
    onHIDE();
    killTween(true);
    world().part<ScreenEvents>().beginsToHide(this);
}
void UIScreen::hide(bool reverseAnimation) {
    if (!isShowing) return;
    beginHide();
    beginTransition(hideAnimation, reverseAnimation, nullptr);
}
void UIScreen::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    // Nothing to play for a screen that is not showing, but the layer's hide still has to go on.
    if (!isShowing) return hidePromise.resolve(this);
    beginHide();
    beginTransition(hideAnimation, reverseAnimation, [this, hidePromise] { hidePromise.resolve(this); });
}

void UIScreen::setScreenTitle(const std::string& title) { world().part<ScreenEvents>().hasTitle(title); }

// Rejected rather than resolved, so the caller can tell that nothing was done.
Promise<> UIScreen::onBackButton() { return Promise<>::rejected(NonFatalException("Back button not implemented")); }

void UIScreen::dismiss() {
    // unloadView moves loadState on to PENDING_UNLOAD at once, so a second dismiss of a leaving
    // screen does nothing.
    if (loadState == LoadState::DONE_LOADING && layer) layer->unloadAndHideView(this, false);
}

// A top that came down goes up again; so the two vertical ones leave where others change sides.
ScreenAnimation UIScreen::reversed(ScreenAnimation animation) {
    switch (animation) {
        case ScreenAnimation::SLIDE_IN_FROM_LEFT:
            return ScreenAnimation::SLIDE_IN_FROM_RIGHT;
        case ScreenAnimation::SLIDE_IN_FROM_RIGHT:
            return ScreenAnimation::SLIDE_IN_FROM_LEFT;
        case ScreenAnimation::SLIDE_OUT_TO_LEFT:
            return ScreenAnimation::SLIDE_OUT_TO_RIGHT;
        case ScreenAnimation::SLIDE_OUT_TO_RIGHT:
            return ScreenAnimation::SLIDE_OUT_TO_LEFT;
        case ScreenAnimation::SLIDE_IN_FROM_TOP:
            return ScreenAnimation::SLIDE_OUT_TO_TOP;
        case ScreenAnimation::SLIDE_IN_FROM_BOTTOM:
            return ScreenAnimation::SLIDE_OUT_TO_BOTTOM;
        // Fades, instant changes, growing, shrinking and the two vertical exits look the same in
        // both directions.
        default:
            return animation;
    }
}

void UIScreen::beginTransition(ScreenAnimation animation, bool reverse, std::function<void()> complete) {
    Element& rectangle = *Element::of(node());
    // The sizes read next are the distances of the slides, so layout has to come first.
    if (Canvas* canvas = rectangle.canvas()) canvas->layOutNow();  // its size may not be known yet
    float width = rectangle.width(), height = rectangle.height();
    // Swapped before the two calls below, since the starting point and the tween must belong to
    // the same animation.
    if (reverse) animation = reversed(animation);
    setInitialProperties(animation, rectangle, width, height);
    currentAnimation = play(animation, rectangle, width, height).onRealTime().onComplete(std::move(complete));
}

void UIScreen::setInitialProperties(ScreenAnimation animation, Element& rectangle, float width, float height) {
    using enum ScreenAnimation;
    float x = rectangle.anchoredPosition().x;
    switch (animation) {
        case SLIDE_IN_FROM_LEFT:
            // With a width of 800 the left inset starts at -800, just outside, and play brings it
            // to 0. Alpha is set because an earlier fade may have left the screen invisible.
            setAlpha(1), rectangle.setInset(Element::Edge::Left, -width, width);
            break;
        case SLIDE_IN_FROM_RIGHT:
            setAlpha(1), rectangle.setInset(Element::Edge::Right, -width, width);
            break;
        case SLIDE_OUT_TO_RIGHT:
            // Sideways exits start from inset 0 and leave the alpha as it is.
            rectangle.setInset(Element::Edge::Right, 0, width);
            break;
        case SLIDE_OUT_TO_LEFT:
            rectangle.setInset(Element::Edge::Left, 0, width);
            break;
        case SLIDE_IN_FROM_TOP:
            // With a height of 600 the screen starts at y 600 and comes down to 0; x is kept.
            setAlpha(1), rectangle.setAnchoredPosition({x, height});
            break;
        case SLIDE_IN_FROM_BOTTOM:
            setAlpha(1), rectangle.setAnchoredPosition({x, -height});
            break;
        case SLIDE_OUT_TO_TOP:
        case SLIDE_OUT_TO_BOTTOM:
            setAlpha(1), rectangle.setAnchoredPosition({x, 0});
            break;
        case GROW:
            node().setLocalScale({smallScale, smallScale, 1});
            break;
        default:
            // Fades, instant changes and shrinking start from whatever the screen looks like now.
            break;
    }
}

Tween UIScreen::play(ScreenAnimation animation, Element& rectangle, float width, float height) {
    using enum ScreenAnimation;
    Seconds length(animationLength);
    auto inset = [&](Element::Edge edge, float from, float to) {
        // The tween outlives this call, so edge and width are copied; the reference is to the
        // Element itself, not to a local.
        return tween(this, from, to, length,
                     [&rectangle, edge, width](float value) { rectangle.setInset(edge, value, width); })
            .ease(Ease::outCubic);
    };
    auto rise = [&](float to, Ease ease) {
        // Starts from the present y, so setInitialProperties must have run. Each step reads x anew
        // and so leaves it alone.
        return tween(this, rectangle.anchoredPosition().y, to, length,
                     [&rectangle](float y) {
                         rectangle.setAnchoredPosition({rectangle.anchoredPosition().x, y});
                     })
            .ease(ease);
    };
    auto fade = [&](float to, Seconds duration) {
        // Begins at the present alpha, so a fade that was cut short goes on without a jump. Real
        // time is set here because currentFade does not pass through beginTransition.
        float from = canvasGroup ? canvasGroup->alpha() : 1;
        return tween(this, from, to, duration, [this](float alpha) { setAlpha(alpha); }).onRealTime();
    };
    auto resize = [&](Vec3 to, Ease ease) {
        return tween(this, node().localScale(), to, length, [this](const Vec3& scale) { node().setLocalScale(scale); })
            .ease(ease);
    };
    switch (animation) {
        case SLIDE_IN_FROM_LEFT:
            return inset(Element::Edge::Left, -width, 0);
        case SLIDE_OUT_TO_RIGHT:
            return inset(Element::Edge::Right, 0, -width);
        case SLIDE_IN_FROM_RIGHT:
            return inset(Element::Edge::Right, -width, 0);
        case SLIDE_OUT_TO_LEFT:
            return inset(Element::Edge::Left, 0, -width);
        case FADE_IN:
            return fade(1, length);
        case FADE_OUT:
            return fade(0, length);
        case SHOW_INSTANT:
            // The alpha changes at once; the fade of no length only supplies a tween to which the
            // completion can be attached.
            return setAlpha(1), fade(1, Seconds(0));
        case HIDE_INSTANT:
            return setAlpha(0), fade(0, Seconds(0));
        case SLIDE_IN_FROM_TOP:
        case SLIDE_IN_FROM_BOTTOM:
            return rise(0, Ease::outCubic);
        case SLIDE_OUT_TO_TOP:
            return rise(height, Ease::inCubic);
        case SLIDE_OUT_TO_BOTTOM:
            return rise(-height, Ease::inCubic);
        case GROW:
            // With a length of 0.4 seconds the fade takes the first 0.2, while the scale goes from
            // 0.6 to 1 over all of it. Only the scaling is returned and carries the completion, so
            // the fade is kept apart for killTween.
            currentFade = fade(1, length * 0.5f);
            return resize(Vec3(1), Ease::outCubic);
        case SHRINK:
            // The fade waits for the first half: with 0.4 seconds it runs from 0.2 to 0.4 and ends
            // together with the shrinking.
            currentFade = fade(0, length * 0.5f).delay(length * 0.5f);
            return resize(Vec3(smallScale), Ease::inCubic);
    }
    return {};
}

}
