/*
 * Drives what a player sees around the hole in a battle: the clock, the points that fly up, and
 * the panels. The `setTimer` methods and `updatePointsUI` publish their event before they change
 * state or widgets. The clock rests on an end time, a lock and the instant of a pause:
 * `setTimerStart` opens the lock, `update` draws in each frame while it is open, and the words
 * before and after the stage close it. Points share one label and one sequence, so a new flight
 * has to end the one before it.
 */
#include "features/battles/BattleHud.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/BattleModeEvents.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/theme/GameColors.h"
#include "ui/widgets/UIUtil.h"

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
    // Without the clamp the last `update` would pass a share below 0, and an end further off than
    // the duration one above 1.
    timerFill->setShareAtOnce(std::clamp(share, 0.0f, 1.0f));
    timerBar->setColor(isUrgent ? GameColors::negativeRed : GameColors::hudGreen);
}

void BattleTimerUIController::say(const char* key, bool instant) {
    timerField->setText(translate("common", key));
    // The fade begins from 0, so the alpha has to be reset even when an earlier word is still
    // visible.
    timerField->setAlpha(instant ? 1 : 0);
    if (!instant) timerField->fadeTo(1, wordComes);
}

void BattleTimerUIController::setTimerEmpty() {
    eventBus().Publish(BattleTimerEmptyEvent());
    // Without the lock the next `update` would draw the bar and the digits of the old end time
    // again.
    lockUpdates = true;
    setShare(0, false);
    timerField->setText("");
}
void BattleTimerUIController::setTimerGetReady(bool instant) {
    eventBus().Publish(BattleTimerGetReadyEvent());
    // Only the updates stop here; the bar keeps the share it had.
    lockUpdates = true;
    say("label-get-ready", instant);
}
void BattleTimerUIController::setTimerReadyGo() {
    eventBus().Publish(BattleTimerReadyGoEvent());
    // Neither the lock nor the text changes. After `setTimerGetReady` the updates are still
    // locked, so the full bar stays until `setTimerStart`.
    setShare(1, false);
}
void BattleTimerUIController::setTimerTimesUp(bool instant) {
    eventBus().Publish(BattleTimerTimesUpEvent());
    lockUpdates = true;
    setShare(0, true);
    say("label-times-up", instant);
    // Plays with `instant` as well, which only spares the text its fade.
    GameSoundManager::play(SoundClipTypes::GP_TimerExpired);
}

void BattleTimerUIController::setTimerStart(Instant endTime, Duration duration) {
    BattleShowTimerEvent event;
    event.stageEndTime = endTime, event.stageDuration = duration;
    eventBus().Publish(event);
    stageEndTime = endTime, stageDuration = duration;
    // With no string to compare with, the first `update` writes the digits even if the stage
    // before ended on the same ones.
    lastShotClockString.clear();
    lockUpdates = false;
}

void BattleTimerUIController::pauseTimer() {
    // A second call keeps the first instant, so that the whole pause counts.
    if (!pausedAt) pausedAt = TimeUtil::now();
}
void BattleTimerUIController::resumeTimer() {
    // The exchange takes the instant and clears it in one step. A pause from second 100 to second
    // 104 moves the end by 4 seconds; without a pause nothing moves.
    if (pausedAt) stageEndTime += TimeUtil::now() - *std::exchange(pausedAt, std::nullopt);
}

// The digits change half a second before each whole one, so that the last one to be seen is "00:00" at the very end.
void BattleTimerUIController::update() {
    if (lockUpdates || pausedAt) return;
    const Duration left = stageEndTime - TimeUtil::now();
    const bool isUrgent = left <= urgentFrom;
    // The divisor is at least one second, so a duration of 0 can't divide by zero. With 15 of 60
    // seconds left the share is 0.25, and the bar is already red.
    setShare(float(toSeconds(left) / std::max(toSeconds(stageDuration), 1.0)), isUrgent);
    // The string with the half second added only tells when to change; the digits themselves are
    // written from `left`. Comparing it also keeps the label from being set, and the countdown
    // sound from playing, in every frame.
    const std::string key = TimeUtilFormatter::timeRemainingFormatMMS(left + half);
    if (std::exchange(lastShotClockString, key) != key) {
        timerField->setText(TimeUtilFormatter::timeRemainingFormatMMS(left));
        if (isUrgent) GameSoundManager::play(SoundClipTypes::GP_TimerCountdown);
    }
    // Comes after the drawing, so the empty bar and the last digits remain. Only `setTimerStart`
    // opens the lock again.
    if (left < Duration()) lockUpdates = true;
}

static const ComponentClass<BattlePointsUIController> battlePointsClass("BattlePointsUIController");

static constexpr Seconds flightBegins = 0.5s, comes = 0.2s, flies = 1s, counts = 0.5s;
static constexpr float sizeAtTheEnd = 0.55f;

void BattlePointsUIController::describe(Fields<BattlePointsUIController>& f) {
    f("pointsField", &BattlePointsUIController::pointsField);
    f("pointsFieldAnim", &BattlePointsUIController::pointsFieldAnim);
}

void BattlePointsUIController::started() {
    // Kept once, before any flight has moved the label; every later flight begins from here.
    startOfFlight = Element::on(pointsFieldAnim->node()).anchoredPosition();
    pointsFieldAnim->setAlpha(0);
}

// Takes text rather than a number, so that a placeholder can go through the translation as well as
// a finished number.
static std::string textOf(std::string quantity) {
    return translate("battle", "ingame-points-popup", {{"quantity", std::move(quantity)}});
}

void BattlePointsUIController::setPointsUI(int stagePoints) {
    pointsField->setText(textOf(toText(stagePoints, NumberFormat::Thousands)));
}

Promise<> BattlePointsUIController::updatePointsUI(int targetStagePoints, int stagePoints) {
    // Without a change there is no event and no flight, and the caller can go on at once.
    if (targetStagePoints == stagePoints) return Promise<>::resolved();
    BattlePointsUpdateEvent event;
    event.targetStagePoints = targetStagePoints, event.stagePoints = stagePoints;
    eventBus().Publish(event);
    // Both flights would move the same label, so the old one has to end before the text and the
    // tweens are replaced.
    pointsTween.finish();
    const Promise<> counted("the points of a stage");
    // What flies is the difference: from 1000 to 1200 points the label reads 200.
    pointsFieldAnim->setText(toText(targetStagePoints - stagePoints, NumberFormat::Thousands));
    // These refer to the widgets, not to locals, so the tweens can still use them after this
    // method has returned.
    Label& flying = *pointsFieldAnim;
    Element& place = Element::on(flying.node());
    // Read anew for each flight, unlike the start.
    const Vec2 header = Element::on(pointsField->node()).anchoredPosition();
    const auto size = [&flying](float scale) { flying.node().setLocalScale(Vec3(scale)); };
    pointsTween = Sequence();
    // Everything begins at 0.5 seconds: the label is opaque at 0.7, and lands at 1.5 with 0.55 of
    // its size.
    pointsTween.at(flightBegins, tween(this, 0.0f, 1.0f, comes, [&flying](float alpha) { flying.setAlpha(alpha); }))
        .at(flightBegins,
            tween(this, startOfFlight, header, flies, [&place](Vec2 at) { place.setAnchoredPosition(at); })
                .ease(Ease::inCubic))
        .at(flightBegins, tween(this, 1.0f, sizeAtTheEnd, flies, size).ease(Ease::inCubic))
        .cue(this, flightBegins, [] { GameSoundManager::play(SoundClipTypes::Golf_GP_Royale_PointsAdded); })
        .onRealTime();
    pointsTween.onComplete(this, [this, counted, targetStagePoints, stagePoints] {
        pointsFieldAnim->setAlpha(0);
        // The translated text around "{0}" is the pattern for each number on the way. Counting
        // takes another 0.5 seconds, for which the promise doesn't wait.
        UIUtil::tweenBetweenValues(stagePoints, targetStagePoints, counts, *pointsField, textOf("{0}"));
        counted.resolveIfPending();
    });
    return counted;
}

static const ComponentClass<BattlePanels> battlePanelsClass("BattlePanels");

static constexpr Seconds fadeTime{0.18};

void BattlePanels::describe(Fields<BattlePanels>& f) {
    f("canvasGroup", &BattlePanels::canvasGroup), f("roundField", &BattlePanels::roundField);
    f("totalShotsField", &BattlePanels::totalShotsField), f("lowestShotField", &BattlePanels::lowestShotField);
    f("topShotHeaderContainer", &BattlePanels::topShotHeaderContainer);
}

void BattlePanels::beginStage(const std::string& division, const std::string& round) {
    roundField->show({division, round});
}

void BattlePanels::writeShots(int shots, int mostShots, int lowest) {
    topShotHeaderContainer->setActive(mostShots > 0);
    const auto number = [](int value) { return toText(value, NumberFormat::Thousands); };
    totalShotsField->setText(
        translate("battle", "ingame-shots-taken", {{"shotCount", number(shots)}, {"maxShots", number(mostShots)}}));
    lowestShotField->setText(translate("battle", "ingame-lowest", {{"quantity", number(lowest)}}));
}

void BattlePanels::show(bool isWanted) {
    // The flag begins as true, so the panels are taken to be visible at first: an opening
    // `show(true)` does nothing.
    if (std::exchange(isShown, isWanted) == isWanted) return;
    canvasGroup->fadeTo(isWanted ? 1 : 0, fadeTime);
    // Set at once and not after the fade, so panels that are fading out no longer catch input.
    canvasGroup->interactable = canvasGroup->blocksRaycasts = isWanted;
}

}
