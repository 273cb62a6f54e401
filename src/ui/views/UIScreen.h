#pragma once
#include "core/events/EventHub.h"
#include "ui/views/UIView.h"

namespace Game {

enum class ScreenAnimation {
    SLIDE_IN_FROM_LEFT,
    SLIDE_OUT_TO_RIGHT,
    SLIDE_IN_FROM_RIGHT,
    SLIDE_OUT_TO_LEFT,
    FADE_IN,
    FADE_OUT,
    SHOW_INSTANT,
    HIDE_INSTANT,
    SLIDE_IN_FROM_TOP,
    SLIDE_OUT_TO_TOP,
    SLIDE_IN_FROM_BOTTOM,
    SLIDE_OUT_TO_BOTTOM,
    GROW,
    SHRINK
};

// A view that fills the screen, or a modal. It comes and goes with a transition and answers the device's back key.
class UIScreen : public UIView {
public:
    Event<> onSHOW, onHIDE;
    bool ignoreBackButton = false;
    ScreenAnimation showAnimation = ScreenAnimation::SLIDE_IN_FROM_RIGHT;
    ScreenAnimation hideAnimation = ScreenAnimation::SLIDE_OUT_TO_LEFT;
    float animationLength = 0.24f;  // seconds of real time for a screen; modals are a little faster

    // The animation that is played instead of this one while the player goes back.
    static ScreenAnimation reversed(ScreenAnimation animation);

    void beginShow() override;
    void show(bool reverseAnimation) override;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void beginHide() override;
    void hide(bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    virtual void setInitialProperties(ScreenAnimation animation, Element& rectangle, float width, float height);

    virtual void setScreenTitle() { setScreenTitle(name()); }
    void setScreenTitle(const std::string& title);
    // Rejected when the screen leaves the key to its layer, which then goes back.
    virtual Promise<> onBackButton();
    virtual void dismiss();  // closes it
    // Called when the screen has hidden, or ends without hiding; code that waits for it can go on. Called once more
    // when the screen is destroyed later.
    virtual void closed() {}

    void killTween(bool allowToComplete);

    void created() override;
    void didHide() override;
    void destroyed() override;
    static void describe(Fields<UIScreen>& f);

private:
    void beginTransition(ScreenAnimation animation, bool reverse, std::function<void()> complete);
    Tween currentAnimation;
};

struct ScreenBeginShowEvent : EventHubEvent {
    Ref<UIScreen> screen;
};
struct ScreenBeginHideEvent : EventHubEvent {
    Ref<UIScreen> screen;
};
struct ScreenSetTitleEvent : EventHubEvent {
    std::string title;
};
}
