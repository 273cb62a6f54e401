/*
 * Shows and hides a piece of the interface by playing its tweens, and tells others when it comes
 * into sight and when it is gone. On() and Restart() begin a new count and play the tweens, whose
 * events lead to tweenBegan() and tweenShown(); after Off() they lead to tweenHidden(). Both
 * directions share tweenRunningCount: three tweens take it from 0 to 3 on the way in and back to 0
 * on the way out. SetOn() and SetOff() jump without playing, and send neither onTweenOn nor
 * onTweenOff.
 */
#include "ui/widgets/tweens/QorTweenManager.h"

#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

const ComponentClass<QorTweenManager> tweenManagerClass("QorTweenManager");

void QorTweenManagerOptions::describe(Fields<QorTweenManagerOptions>& f) {
    f("loops", &QorTweenManagerOptions::loops);
    f("allowInputUponVisible", &QorTweenManagerOptions::allowInputUponVisible);
    f("allowInputUntilInvisible", &QorTweenManagerOptions::allowInputUntilInvisible);
    f("autoOff", &QorTweenManagerOptions::autoOff);
    f.optional("visibilityManager", &QorTweenManagerOptions::visibilityManager);
    f.optional("audioStateManager", &QorTweenManagerOptions::audioStateManager);
}
void QorTweenManagerVisibilityEvents::describe(Fields<QorTweenManagerVisibilityEvents>& f) {
    f.event("onVisible", &QorTweenManagerVisibilityEvents::onVisible);
    f.event("onInvisible", &QorTweenManagerVisibilityEvents::onInvisible);
    f.event("onONTweensComplete", &QorTweenManagerVisibilityEvents::onONTweensComplete);
    f.event("onTweenOn", &QorTweenManagerVisibilityEvents::onTweenOn);
    f.event("onTweenOff", &QorTweenManagerVisibilityEvents::onTweenOff);
}

void QorTweenManager::describe(Fields<QorTweenManager>& f) {
    f.optional("managerId", &QorTweenManager::managerId);
    f.optional("startBehavior", &QorTweenManager::startBehavior);
    f.optional("canvasGroup", &QorTweenManager::canvasGroup);
    f.optional("options", &QorTweenManager::options);
    f.optional("visibilityEvents", &QorTweenManager::visibilityEvents);
    f.optional("delayedEvents", &QorTweenManager::delayedEvents);
    f.optional("tweens", &QorTweenManager::tweens);
    f.method("On", &QorTweenManager::On);
    f.method("Off", &QorTweenManager::Off);
    f.method("SetOn", &QorTweenManager::SetOn);
    f.method("SetOff", &QorTweenManager::SetOff);
    f.method("Show", &QorTweenManager::Show);
    f.method("ShowInstant", &QorTweenManager::ShowInstant);
    f.method("SetBoolTrue", &QorTweenManager::SetBoolTrue);
    f.method("SetBoolFalse", &QorTweenManager::SetBoolFalse);
    f.method("Restart", &QorTweenManager::Restart);
    f.method("Pause", &QorTweenManager::Pause);
    f.method("Resume", &QorTweenManager::Resume);
}

// The tweens that have something to change.
std::vector<QorDoTween*> QorTweenManager::taking() {
    std::vector<QorDoTween*> all;
    for (auto& tween : tweens)
        if (tween && tween->takesPart()) all.push_back(tween.get());
    return all;
}

void QorTweenManager::setTouches(bool areTaken) {
    if (canvasGroup) canvasGroup->blocksRaycasts = areTaken;
}

// If a count has not finished, it is first taken back from the visibility manager. Otherwise the canvases would stay on
// for ever.
void QorTweenManager::beginCount() {
    if (tweenRunningCount > 0 && options.visibilityManager) options.visibilityManager->DecrementVisible();
    tweenRunningCount = completedTweens = 0;
}

// --- showing

void QorTweenManager::On() {
    // With loops == 0 a second On() does nothing while it is on. With loops set, it starts the
    // show over.
    if (!node().isActive() || (on && options.loops == 0)) return;
    beginCount();
    playOnTweens();
}

void QorTweenManager::Restart() {
    if (!node().isActive()) return;
    beginCount();
    playOnTweens();
}

// The part that On() and Restart() share. beginCount() must have run before it, since the first
// tween to begin is known by a count of 0.
void QorTweenManager::playOnTweens() {
    on = true;
    visibilityEvents.onTweenOn();
    phase = PhaseState::Showing;
    // A new show starts the delayed events from zero. Those still waiting from an earlier show
    // would otherwise come as well.
    killDelayTweens();
    setTouches(options.allowInputUponVisible);
    for (QorDoTween* tween : taking()) {
        // Its own subscriptions are taken away first, so that a tween that is shown again isn't
        // counted twice. They must be back before TweenOn(), or the first events would be missed.
        tween->events.OnONTweenPlay.unsubscribe(&listener);
        tween->events.OnONTweenComplete.unsubscribe(&listener);
        tween->events.OnONTweenPlay.subscribe(&listener, [this] { tweenBegan(); });
        tween->events.OnONTweenComplete.subscribe(&listener, [this] { tweenShown(); });
        tween->TweenOn();
    }
    if (options.audioStateManager) options.audioStateManager->PlayEnter();
    for (std::size_t i = 0; i < delayedEvents.size(); ++i)
        delayTweens.push_back(
            callLater(this, Seconds(delayedEvents[i].delay), [this, i] { delayedEvents[i].callback(); }).onRealTime());
}

void QorTweenManager::tweenBegan() {
    // Only the first tween of a count takes this branch, so the visibility manager gets one step
    // for the whole piece, however many tweens it has. On a first show, a listener of onVisible
    // that asks IsVisible() still gets false.
    if (tweenRunningCount == 0) {
        visibilityEvents.onVisible();
        isVisible = true;
        if (options.visibilityManager) options.visibilityManager->IncrementVisible();
    }
    ++tweenRunningCount;
}

void QorTweenManager::tweenShown() {
    if (!on) return;  // an earlier listener has hidden it
    if (++completedTweens != tweenRunningCount) return;
    // With loops = 3, loopCount goes to 1 and 2 with a Restart() after each, then to 3, and the
    // piece stays. 0 skips the counting, and -1 never gets past its line. Each Restart() sends
    // onTweenOn again.
    const int loops = options.loops;
    if (loops == -1) return loopCount = -1, Restart();
    if (loops != 0 && ++loopCount != loops) return Restart();
    phase = PhaseState::On;
    setTouches(true);
    visibilityEvents.onONTweensComplete();
    if (options.autoOff) Off();
}

// --- hiding

void QorTweenManager::Off() {
    // A second Off() must not get through: the tweens would be hidden twice and take
    // tweenRunningCount below 0.
    if (!node().isActive() || !on) return;
    on = false;
    // tweenRunningCount stays as it is, since tweenHidden() counts down from it.
    completedTweens = loopCount = 0;
    phase = PhaseState::Hiding;
    visibilityEvents.onTweenOff();
    killDelayTweens();
    if (options.audioStateManager) options.audioStateManager->PlayExit();
    for (QorDoTween* tween : taking()) {
        tween->events.OnOFFTweenComplete.unsubscribe(&listener);
        tween->events.OnOFFTweenComplete.subscribe(&listener, [this] { tweenHidden(); });
        tween->TweenOff();
    }
    if (!options.allowInputUntilInvisible) setTouches(false);
}

void QorTweenManager::tweenHidden() {
    // Only the last tween goes on. The step that tweenBegan() gave the visibility manager is taken
    // back here, and with a count of 0 beginCount() won't take it back again.
    if (--tweenRunningCount != 0) return;
    phase = PhaseState::Off;
    visibilityEvents.onInvisible();
    isVisible = false;
    if (options.visibilityManager) options.visibilityManager->DecrementVisible();
    setTouches(false);
}

// --- jumps

void QorTweenManager::SetOn() {
    if (!node().isActive()) return;
    // While the component is off, enabled() is still to come and will follow startBehavior. It is
    // changed here so that the jump isn't undone.
    if (!isEnabled()) startBehavior = OnState::StartOn;
    beginCount();
    on = true;
    phase = PhaseState::Showing;
    // tweenBegan() is called by hand, because the tweens don't play. Without it a later Off()
    // would count down from 0.
    for (QorDoTween* tween : taking()) tweenBegan(), tween->SetOn();
    setTouches(true);
}

void QorTweenManager::SetOff() {
    if (!node().isActive()) return;
    if (!isEnabled()) startBehavior = OnState::StartOff;
    on = false;
    completedTweens = 0;
    phase = PhaseState::Hiding;
    for (QorDoTween* tween : taking()) tween->SetOff();
    setTouches(false);
}

// --- from creation to destruction

void QorTweenManager::enabled() {
    switch (startBehavior) {
        case OnState::StartOff:
            on = false;
            for (QorDoTween* tween : taking()) tween->SetOff();
            return setTouches(false);
        case OnState::StartOn:
            beginCount();
            on = isVisible = true;
            for (QorDoTween* tween : taking()) ++tweenRunningCount, tween->SetOn();
            if (tweenRunningCount > 0 && options.visibilityManager) options.visibilityManager->IncrementVisible();
            return;
        case OnState::PlayAutomatically:
            DelayedActionDispatcher::start(
                this, [this] { On(); }, 1);
    }
}

void QorTweenManager::disabled() {
    // With `on` false, tweenShown() ignores a tween that still reports its end, and the next On()
    // isn't taken for a second one.
    on = false;
    killDelayTweens();
    DelayedActionDispatcher::cancel(this);
}

void QorTweenManager::killDelayTweens() {
    for (Tween& each : std::exchange(delayTweens, {})) each.kill();
}
void QorTweenManager::Pause() {
    for (Tween& each : delayTweens) each.pause();
    for (QorDoTween* tween : taking()) tween->Pause();
}
void QorTweenManager::Resume() {
    for (Tween& each : delayTweens) each.play();
    for (QorDoTween* tween : taking()) tween->Resume();
}

}
