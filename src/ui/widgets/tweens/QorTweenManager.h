#pragma once
#include "ui/widgets/AudioStateManager.h"
#include "ui/widgets/VisibilityManager.h"
#include "ui/widgets/tweens/QorDoTween.h"

namespace Game {

struct QorTweenManagerOptions {
    int loops = 0;                       // times that it is shown before it stays: 0 and 1 are one, -1 goes on for ever
    bool allowInputUponVisible = false;  // takes touches from the beginning of its show, not from the end
    bool allowInputUntilInvisible = false;  // and until the end of its hide
    bool autoOff = false;                   // hides as soon as it has been shown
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
    float delay = 0;  // seconds of real time after the show began; not when it is hidden before
    Event<> callback;
    static void describe(Fields<QorTweenManagerDelayedEvents>& f);
};

// Shows and hides a piece of a screen with the tweens beside it:
//
//     Card hint
//       + CanvasGroup
//       + QorTweenManager  startBehavior=PlayAutomatically
//       + QorDoFade
//       PrimaryButton  text=common.ok onClick=Off
//
// It counts the tweens that are in sight, and so knows when it comes into sight and when it is gone. Whole screens and
// modals have their own animations (UIScreen).
class QorTweenManager : public Component {
public:
    enum class OnState { StartOff, PlayAutomatically, StartOn };
    enum class PhaseState { Off, Showing, On, Hiding };  // after a jump it stays Showing or Hiding

    OnState startBehavior = OnState::StartOff;  // each time that it is enabled
    Ref<CanvasGroup> canvasGroup;               // keeps touches away while it is not there
    QorTweenManagerOptions options;
    QorTweenManagerVisibilityEvents visibilityEvents;
    std::vector<QorTweenManagerDelayedEvents> delayedEvents;
    std::vector<Ref<QorDoTween>> tweens;
    int managerId = 0;  // for who writes the blueprint

    void On();
    void Off();
    void SetOn();  // at once
    void SetOff();
    void Show(bool show) { show ? On() : Off(); }
    void ShowInstant(bool show) { show ? SetOn() : SetOff(); }
    // So that it can stand where an AnimatorParameterSetter was called.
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
    Object listener;  // to the tweens; what a blueprint binds to this manager stays when it goes
};

}
