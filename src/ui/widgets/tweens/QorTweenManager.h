#pragma once
#include "ui/widgets/AudioStateManager.h"
#include "ui/widgets/VisibilityManager.h"
#include "ui/widgets/tweens/QorDoTween.h"

namespace Game {

struct QorTweenManagerOptions {
    int loops = 0;                       // how often it is shown before it stays: 0 and 1 mean once, -1 for ever
    bool allowInputUponVisible = false;  // takes touches from the start of its show, not only from its end
    // Takes touches until the end of its hide.
    bool allowInputUntilInvisible = false;
    bool autoOff = false;  // hides again as soon as it has been shown
    Ref<VisibilityManager> visibilityManager;
    Ref<AudioStateManager> audioStateManager;
    static void describe(Fields<QorTweenManagerOptions>& f);
};
struct QorTweenManagerVisibilityEvents {
    Event<> onTweenOn, onVisible, onONTweensComplete;
    Event<> onTweenOff, onInvisible;
    static void describe(Fields<QorTweenManagerVisibilityEvents>& f);
};
struct QorTweenManagerDelayedEvents {
    float delay = 0;  // seconds of real time after the show began; cancelled when it is hidden before
    Event<> callback;
    static void describe(auto& f) {
        f("delay", &QorTweenManagerDelayedEvents::delay);
        f.event("callback", &QorTweenManagerDelayedEvents::callback);
    }
};

// Shows and hides a piece of a screen with the tweens beside it:
//
//     Card hint
//       + CanvasGroup
//       + QorTweenManager  startBehavior=PlayAutomatically
//       + QorDoFade
//       PrimaryButton  text=common.ok onClick=Off
//
// It counts the running tweens, and so knows when the piece comes into sight and when it is gone. Whole screens and
// modals have their own animations (UIScreen).
class QorTweenManager : public Component {
public:
    enum class OnState { StartOff, PlayAutomatically, StartOn };
    enum class PhaseState { Off, Showing, On, Hiding };  // after a jump it stays at Showing or Hiding

    OnState startBehavior = OnState::StartOff;  // what happens each time it is enabled
    Ref<CanvasGroup> canvasGroup;               // keeps touches away while the piece is hidden
    QorTweenManagerOptions options;
    QorTweenManagerVisibilityEvents visibilityEvents;
    std::vector<QorTweenManagerDelayedEvents> delayedEvents;
    std::vector<Ref<QorDoTween>> tweens;
    int managerId = 0;  // a note for the blueprint's author

    void On();
    void Off();
    void SetOn();  // at once
    void SetOff();
    void Show(bool show) { show ? On() : Off(); }
    void ShowInstant(bool show) { show ? SetOn() : SetOff(); }
    // With these methods it can replace an AnimatorParameterSetter.
    void SetBoolTrue(const std::string&) { On(); }
    void SetBoolFalse(const std::string&) { Off(); }
    void Restart();
    void Pause();
    void Resume();

    bool IsVisible() const { return isVisible; }
    PhaseState Phase() const { return phase; }

    void enabled() override;
    void disabled() override;
    void destroyed() override { disabled(); }
    static void describe(Fields<QorTweenManager>& f);

private:
    std::vector<QorDoTween*> taking();
    void beginCount();
    void playOnTweens();
    void tweenBegan();
    void tweenShown();
    void tweenHidden();
    void killDelayTweens();
    void setTouches(bool areTaken);

    bool on = false, isVisible = false;
    PhaseState phase = PhaseState::Off;
    int tweenRunningCount = 0, completedTweens = 0, loopCount = 0;
    std::vector<Tween> delayTweens;
    Object listener;  // subscribes to the tweens, so that events bound in a blueprint stay
};

}
