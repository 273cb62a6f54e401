#pragma once
#include "engine/interface/Group.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

struct QorDoTweenEvents {
    Event<> OnONTweenPlay, OnOFFTweenPlay;  // before anything moves
    Event<> OnTweenPaused, OnTweenResume, OnTweenRestart;
    Event<> OnONTweenComplete, OnOFFTweenComplete;  // not fired if something else has stopped the tween
    static void describe(Fields<QorDoTweenEvents>& f);
};

// How a property moves from one end to the other.
struct QorTweenWay {
    float startDelay = 0, duration = 1;  // seconds of game time
    Ease easeMethod = Ease::linear;      // for a custom ease: along the curve
    Curve easeCurve = Curve::linear();
};

// Animates one property of a piece of interface from a hidden to a shown state and back. A QorTweenManager runs several
// of them together. The kinds of tweens are in QorDoTweens.h.
//
// With reduced motion nothing moves or grows: a piece fades instead. Its events come at the usual times.
class QorDoTween : public Component {
public:
    int loops = 0;  // how often it is shown: 0 and 1 mean once, -1 for ever. It hides only once.
    LoopType loopType = LoopType::restart;
    int managerId = 0;  // a note for the blueprint's author
    QorDoTweenEvents events;

    // False if it has nothing to change. Such a tween does nothing, fires no events and logs this once.
    bool takesPart();

    void TweenOn();
    void TweenOff();
    void SetOn();  // at once
    void SetOff();
    void Pause();
    void Resume();
    void Restart();
    void Rewind();  // goes back to the beginning and waits there
    void KillTweens();

    void created() override { findTarget(); }
    void disabled() override { KillTweens(); }
    void destroyed() override { KillTweens(); }
    static void describe(Fields<QorDoTween>& f);

protected:
    enum class State { On, Off };
    virtual void findTarget() = 0;  // finds the target on its own node if the blueprint names none
    virtual const Node* target() const = 0;
    virtual void jumpTo(State state) = 0;
    virtual void animateTo(State state) = 0;
    // What the tween does to the piece. With `appears` it brings the piece into sight, so a fade can replace it; with
    // the others it only moves, turns or colours the piece.
    enum class Motion { appears, moves, fades };
    virtual Motion motion() const = 0;

    // `begin` is called after the delay, `show` with the progress.
    void animate(State state, const QorTweenWay& way, std::function<void()> begin, std::function<void(float)> show);

private:
    std::function<void(float)> withoutMotion(State state, float duration, int rounds, std::function<void(float)> show);
    void endFade();
    Tween running;
    Ref<CanvasGroup> fading;  // fades instead of a motion
    bool wasReported = false;
};

}
