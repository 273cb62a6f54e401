#include "ui/widgets/ProgressBarController.h"

#include <cmath>

#include "core/text/NumberExtensions.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {
const ComponentClass<ProgressBarController> progressBarControllerClass("ProgressBarController");
constexpr float leastFill = 40;  // units of a bar that is not empty
constexpr float smallRise = 2;   // in a toast, one tick is enough for less
constexpr std::string_view riseSound = "sfx_UI_rewards_meterRise", tickSound = "sfx_UI_Toaster_ScoreTick",
                           tickLoopSound = "sfx_UI_Toaster_ScoreTickLoop";

std::string wholeNumber(float amount) { return toText(std::llround(amount), NumberFormat::Thousands); }
}

void ProgressBarController::describe(Fields<ProgressBarController>& f) {
    f("upgradePotential", &ProgressBarController::upgradePotential);
    f("currentFill", &ProgressBarController::currentFill);
    f.optional("fillImage", &ProgressBarController::fillImage);
    f.optional("progressAmountLabel", &ProgressBarController::progressAmountLabel);
    f.optional("barFillAnimationLength", &ProgressBarController::barFillAnimationLength);
    f.optional("isNotification", &ProgressBarController::isNotification);
}

void ProgressBarController::endRise() {
    sequence.kill();
    if (!std::exchange(isHeard, false)) return;
    for (std::string_view sound : {riseSound, tickSound, tickLoopSound}) UISounds::stopSfx(sound);
}

float ProgressBarController::widthOf(float amount, float max) const {
    upgradePotential->layOutNow();  // the screen may have been built just now
    float track = upgradePotential->width(), width = std::min(amount, max) / max * track;
    return width > 0 ? std::min(std::max(width, leastFill), track) : width;
}

void ProgressBarController::setWidth(float width) {
    if (currentFill) currentFill->setSizeAlong(Element::X, width);
}

void ProgressBarController::setProgressText(const std::string& text) {
    if (progressAmountLabel) progressAmountLabel->setText(text);
}

void ProgressBarController::showAmount(float amount, float max, bool asPercent) {
    if (asPercent)
        setProgressText(UIUtil::fill("{0}%", {toCulturalInvariantString(max == 0 ? 0 : amount / max * 100)}));
    else
        setProgressText(UIUtil::fill("{0} / {1}", {wholeNumber(std::min(amount, max)), wholeNumber(max)}));
}

Promise<> ProgressBarController::setFillAmount(float endingProgressAmount, float maxProgressAmount,
                                               float startingProgressAmount, bool instantBarFill, Ease easeType,
                                               bool showAsPercent) {
    endRise();
    float max = maxProgressAmount, end = std::min(endingProgressAmount, max),
          start = std::min(startingProgressAmount, max);
    float endWidth = widthOf(end, max), startWidth = widthOf(start, max);
    if (std::isnan(endWidth)) return Promise<>::resolved();
    if (instantBarFill) {
        showAmount(end, max, showAsPercent);
        setWidth(endWidth);
        return Promise<>::resolved();
    }

    float rise = end - start;
    if (isNotification && rise > smallRise) barFillAnimationLength = 2;
    if (!isNotification) UISounds::playSfx(riseSound);
    float duration = easeType == Ease::linear ? std::abs(rise) / max * barFillAnimationLength : barFillAnimationLength;
    Promise<> done;
    sequence = tween(this, 0.0f, 1.0f, Seconds(duration),
                     [=, this](float share) {
                         setWidth(mix(startWidth, endWidth, share));
                         setProgressText(UIUtil::fill(
                             "{0} / {1}", {wholeNumber(std::trunc(mix(start, end, share))), wholeNumber(max)}));
                     })
                   .ease(easeType)
                   .onRealTime();
    if (isNotification) sequence.onStart([rise] { UISounds::playSfx(rise < smallRise ? tickSound : tickLoopSound); });
    isHeard = true;
    sequence.onComplete([this, done] {
        endRise();  // first: who waits may start the next one
        done.resolve();
    });
    return done;
}

void ProgressBarController::setFillAmountInstant(float endingProgressAmount, float maxProgressAmount,
                                                 bool showAsPercent, bool useFillTech) {
    showAmount(endingProgressAmount, maxProgressAmount, showAsPercent);
    if (useFillTech && !fillImage && currentFill) fillImage = currentFill->node().findBelow<Picture>(Inactive::Include);
    if (useFillTech && fillImage) {
        float share = endingProgressAmount / maxProgressAmount;
        return fillImage->setFillAmount(std::isnan(share) ? 0 : std::clamp(share, 0.0f, 1.0f));
    }
    float width = widthOf(endingProgressAmount, maxProgressAmount);
    setWidth(std::isnan(width) ? 0 : width);
}

}
