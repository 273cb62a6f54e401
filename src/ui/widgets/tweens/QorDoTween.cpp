/*
 * Runs one tween at a time for a piece and reports its course through events. TweenOn(),
 * TweenOff(), SetOn() and SetOff() ask takesPart(), stop what is running and hand over to the
 * derived class's animateTo() or jumpTo(); animateTo() comes back through animate(), which builds
 * the engine's tween. With reduced motion, animate() swaps the drawing function for one from
 * withoutMotion(), while delay, duration and completion stay as they are.
 */
#include "ui/widgets/tweens/QorDoTween.h"

#include "core/Log.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "ui/widgets/tweens/QorDoTweens.h"

namespace Game {

void QorDoTweenEvents::describe(Fields<QorDoTweenEvents>& f) {
    f.event("OnONTweenPlay", &QorDoTweenEvents::OnONTweenPlay);
    f.event("OnOFFTweenPlay", &QorDoTweenEvents::OnOFFTweenPlay);
    f.event("OnTweenPaused", &QorDoTweenEvents::OnTweenPaused);
    f.event("OnTweenResume", &QorDoTweenEvents::OnTweenResume);
    f.event("OnONTweenComplete", &QorDoTweenEvents::OnONTweenComplete);
    f.event("OnOFFTweenComplete", &QorDoTweenEvents::OnOFFTweenComplete);
    f.event("OnTweenRestart", &QorDoTweenEvents::OnTweenRestart);
}

void QorDoTween::describe(Fields<QorDoTween>& f) {
    f.optional("loops", &QorDoTween::loops);
    f.optional("loopType", &QorDoTween::loopType);
    f.optional("managerId", &QorDoTween::managerId);
    f.optional("events", &QorDoTween::events);
    f.method("TweenOn", &QorDoTween::TweenOn);
    f.method("TweenOff", &QorDoTween::TweenOff);
    f.method("SetOn", &QorDoTween::SetOn);
    f.method("SetOff", &QorDoTween::SetOff);
    f.method("Pause", &QorDoTween::Pause);
    f.method("Resume", &QorDoTween::Resume);
    f.method("Restart", &QorDoTween::Restart);
    f.method("Rewind", &QorDoTween::Rewind);
    f.method("KillTweens", &QorDoTween::KillTweens);
}

bool QorDoTween::takesPart() {
    if (target()) return true;
    if (!std::exchange(wasReported, true)) LOG_ERROR("a tween of " + node().path() + " has nothing to change");
    return false;
}

void QorDoTween::TweenOn() {
    if (!takesPart()) return;
    KillTweens();
    events.OnONTweenPlay();
    animateTo(State::On);
}
void QorDoTween::TweenOff() {
    if (!takesPart()) return;
    KillTweens();
    events.OnOFFTweenPlay();
    animateTo(State::Off);
}
void QorDoTween::SetOn() {
    if (!takesPart()) return;
    KillTweens();
    jumpTo(State::On);
}
void QorDoTween::SetOff() {
    if (!takesPart()) return;
    KillTweens();
    jumpTo(State::Off);
}

void QorDoTween::Pause() {
    events.OnTweenPaused();
    running.pause();
}
void QorDoTween::Resume() {
    events.OnTweenResume();
    running.play();
}
// The jump to the hidden state comes first, so that showing begins there and not at the current
// value. OnTweenRestart fires after OnONTweenPlay.
void QorDoTween::Restart() {
    if (!takesPart()) return;
    SetOff();
    TweenOn();
    events.OnTweenRestart();
}
void QorDoTween::Rewind() {
    if (running.isActive()) running.rewind();
}
// A killed tween does not complete, so the fade is ended here as well; otherwise the piece would
// stay half transparent.
void QorDoTween::KillTweens() {
    running.kill();
    endFade();
}

void QorDoTween::animate(State state, const QorTweenWay& way, std::function<void()> begin,
                         std::function<void(float)> show) {
    // For showing, loops of 3 gives 3 rounds, 0 gives 1 and -1 stays -1.
    const int rounds = state == State::On && loops != 0 ? loops : 1;
    const bool isReduced = motion() != Motion::fades && world().part<MotionSetting>().isReduced();
    if (isReduced) show = withoutMotion(state, way.duration, rounds, std::move(show));
    running = startTween(this, Seconds(way.duration), std::move(begin), std::move(show));
    // With reduced motion the progress runs evenly from 0 to 1 in each round, because
    // withoutMotion() turns the share back into time.
    running.delay(Seconds(way.startDelay)).loops(rounds, isReduced ? LoopType::restart : loopType);
    if (isReduced)
        running.ease(Ease::linear);
    else if (way.easeMethod == Ease::custom)
        running.ease(way.easeCurve);
    else
        running.ease(way.easeMethod);
    // The alpha is back at 1 before the handlers run. A hidden piece already has its end value by
    // then, set at share 1.
    running.onComplete([this, state] {
        endFade();
        (state == State::On ? events.OnONTweenComplete : events.OnOFFTweenComplete)();
    });
}

// For reduced motion: the piece is in its place at once, and fades if it comes or goes. A motion that only swings to
// and fro is left out.
std::function<void(float)> QorDoTween::withoutMotion(State state, float duration, int rounds,
                                                     std::function<void(float)> show) {
    // Two yoyo rounds go there and back and so end where they began; one or three end on the other
    // side.
    const bool comesBack = loopType == LoopType::yoyo && (rounds < 0 || rounds % 2 == 0);
    if (comesBack) return [](float) {};
    // A QorDoFade on the same node sets the opacity itself, so no second fade is put beside it.
    const bool fades = motion() == Motion::appears && Element::of(target()) && !node().get<QorDoFade>();
    if (!fades) return [show = std::move(show)](float) { show(1); };
    fading = const_cast<Node*>(target())->getOrAdd<CanvasGroup>();
    const float time = float(MotionSetting::reducedFade.count());
    return [this, state, duration, time, show = std::move(show)](float share) {
        // For a duration of 1 s and a fade time of 0.2 s, share 0.1 gives 0.5, and from share 0.2
        // on it stays 1.
        const float faded = duration > time ? std::min(share * duration / time, 1.0f) : share;
        // When shown, the piece takes its place at once and fades in there; when hidden, it keeps
        // its place until the last step.
        if (state == State::On || share >= 1) show(1);
        if (fading) fading->setAlpha(state == State::On ? faded : 1 - faded);
    };
}

void QorDoTween::endFade() {
    if (fading) fading->setAlpha(1);
    fading = nullptr;
}

}
