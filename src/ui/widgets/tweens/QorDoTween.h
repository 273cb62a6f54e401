#pragma once
#include "engine/interface/Group.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

struct QorDoTweenEvents {
    Event<> OnONTweenPlay, OnOFFTweenPlay;  // before anything moves
    Event<> OnTweenPaused, OnTweenResume, OnTweenRestart;
    Event<> OnONTweenComplete, OnOFFTweenComplete;  // never of one that something else has stopped
    static void describe(Fields<QorDoTweenEvents>& f);
};

// How a property gets from one end to the other.
struct QorTweenWay {
    float startDelay = 0, duration = 1;  // seconds of game time
    Ease easeMethod = Ease::linear;      // custom: along the curve
    Curve easeCurve = Curve::linear();
};

// One property of a piece of interface, which goes from a hidden to a shown state and back. Several of them stand below
// a QorTweenManager; QorDoTweens.h has the family.
//
// With reduced motion nothing moves or grows: a piece fades instead. Its events come when they always come.
class QorDoTween : public Component {
public:
    int loops = 0;  // rounds of showing: 0 and 1 are one, -1 goes on for ever. Hiding takes one.
    LoopType loopType = LoopType::restart;
    int managerId = 0;  // for who writes the blueprint
    QorDoTweenEvents events;

    // Without anything to change it does nothing, gives no events and says so once.
    bool takesPart();

    void TweenOn();
    void TweenOff();
    void SetOn();  // at once
    void SetOff();
    void Pause();
    void Resume();
    void Restart();
    void Rewind();  // to the beginning, and waits there
    void KillTweens();

    void created() override { findTarget(); }
    void disabled() override { KillTweens(); }
    void destroyed() override { KillTweens(); }
    static void describe(Fields<QorDoTween>& f);

protected:
    enum class State { On, Off };
    virtual void findTarget() = 0;  // what the blueprint does not name is on the own node
    virtual const Node* target() const = 0;
    virtual void jumpTo(State state) = 0;
    virtual void animateTo(State state) = 0;
    // Whether it carries the piece into sight, so that fading can stand in for it; or only turns or colours it.
    enum class Motion { appears, moves, fades };
    virtual Motion motion() const = 0;

    // `begin` is called after the delay, `show` with how far it has come.
    void animate(State state, const QorTweenWay& way, std::function<void()> begin, std::function<void(float)> show);

private:
    std::function<void(float)> withoutMotion(State state, float duration, int rounds, std::function<void(float)> show);
    void endFade();
    Tween running;
    Ref<CanvasGroup> fading;  // in place of a motion
    bool wasReported = false;
};

}
