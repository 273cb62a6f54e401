/*
 * Runs the stage clock as a small set of states: each setter publishes its event first, then puts
 * the bar or a word in place, and lockUpdates decides whether update() may draw over them. The
 * setters for empty, get ready and time's up close that lock, and setTimerStart() opens it. From
 * then on update() works out the time left from stageEndTime at each call, until the end has
 * passed.
 */
#include "features/battles/BattleTimerUIController.h"

#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleModeEvents.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/theme/GameColors.h"

namespace Game {

static const ComponentClass<BattleTimerUIController> battleTimerClass("BattleTimerUIController");

static constexpr Duration urgentFrom = 15s, half = 500ms;
static constexpr Seconds wordComes = 0.3s;

void BattleTimerUIController::describe(Fields<BattleTimerUIController>& f) {
    f("timerField", &BattleTimerUIController::timerField);
    f("timerFill", &BattleTimerUIController::timerFill);
    f("timerBar", &BattleTimerUIController::timerBar);
}

void BattleTimerUIController::setShare(float share, bool isUrgent) {
    timerFill->setShareAtOnce(std::clamp(share, 0.0f, 1.0f));
    timerBar->setColor(isUrgent ? GameColors::negativeRed : GameColors::hudGreen);
}

void BattleTimerUIController::say(const char* key, bool instant) {
    timerField->setText(translate("common", key));
    timerField->setAlpha(instant ? 1 : 0);
    if (!instant) timerField->fadeTo(1, wordComes);
}

void BattleTimerUIController::setTimerEmpty() {
    eventBus().Publish(BattleTimerEmptyEvent());
    lockUpdates = true;
    setShare(0, false);
    timerField->setText("");
}
void BattleTimerUIController::setTimerGetReady(bool instant) {
    eventBus().Publish(BattleTimerGetReadyEvent());
    lockUpdates = true;
    say("label-get-ready", instant);
}
void BattleTimerUIController::setTimerReadyGo() {
    eventBus().Publish(BattleTimerReadyGoEvent());
    setShare(1, false);
}
void BattleTimerUIController::setTimerTimesUp(bool instant) {
    eventBus().Publish(BattleTimerTimesUpEvent());
    lockUpdates = true;
    setShare(0, true);
    say("label-times-up", instant);
    GameSoundManager::play(SoundClipTypes::GP_TimerExpired);
}

void BattleTimerUIController::setTimerStart(Instant endTime, Duration duration) {
    BattleShowTimerEvent event;
    event.stageEndTime = endTime, event.stageDuration = duration;
    eventBus().Publish(event);
    stageEndTime = endTime, stageDuration = duration;
    // The old key is forgotten, so the first update() of the new stage sees a change and writes
    // the digits over any word.
    lastShotClockString.clear();
    lockUpdates = false;
}

void BattleTimerUIController::pauseTimer() {
    if (!pausedAt) pausedAt = TimeUtil::now();
}
void BattleTimerUIController::resumeTimer() {
    // With the end at 60 s, a pause from 20 s to 25 s moves it to 65 s, and 40 s are left as
    // before. exchange() also clears pausedAt, so a second resume adds nothing.
    if (pausedAt) stageEndTime += TimeUtil::now() - *std::exchange(pausedAt, std::nullopt);
}

// The digits change half a second before each whole one, so that the last one to be seen is "00:00" at the very end.
void BattleTimerUIController::update() {
    if (lockUpdates || pausedAt) return;
    const Duration left = stageEndTime - TimeUtil::now();
    const bool isUrgent = left <= urgentFrom;
    // The floor of one second keeps a zero duration from dividing by zero. 15 s left of 60 s give
    // 0.25, already in red.
    setShare(float(toSeconds(left) / std::max(toSeconds(stageDuration), 1.0)), isUrgent);
    const std::string key = TimeUtilFormatter::timeRemainingFormatMMS(left + half);
    // The key made from left + half only tells when to write. It is stored at each call, so the
    // countdown sound comes once per change and not once per frame.
    if (std::exchange(lastShotClockString, key) != key) {
        timerField->setText(TimeUtilFormatter::timeRemainingFormatMMS(left));
        if (isUrgent) GameSoundManager::play(SoundClipTypes::GP_TimerCountdown);
    }
    if (left < Duration()) lockUpdates = true;
}

}
