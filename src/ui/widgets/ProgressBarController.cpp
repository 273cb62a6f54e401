#include "ui/widgets/ProgressBars.h"

#include <cmath>

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {
const ComponentClass<ProgressBarController> progressBarControllerClass("ProgressBarController");
constexpr float smallRise = 2;  // in a toast, a smaller rise gets a single tick
constexpr std::string_view riseSound = "sfx_UI_rewards_meterRise", tickSound = "sfx_UI_Toaster_ScoreTick",
                           tickLoopSound = "sfx_UI_Toaster_ScoreTickLoop";

std::string wholeNumber(float amount) { return toText(std::llround(amount), NumberFormat::Thousands); }
}

void ProgressBarController::describe(Fields<ProgressBarController>& f) {
    f("bar", &ProgressBarController::bar);
    f.optional("progressAmountLabel", &ProgressBarController::progressAmountLabel);
    f.optional("barFillAnimationLength", &ProgressBarController::barFillAnimationLength);
    f.optional("isNotification", &ProgressBarController::isNotification);
}

void ProgressBarController::endRise() {
    sequence.kill();
    if (!std::exchange(isHeard, false)) return;
    for (std::string_view sound : {riseSound, tickSound, tickLoopSound}) UISounds::stopSfx(sound);
}

void ProgressBarController::setProgressText(const std::string& text) {
    if (progressAmountLabel) progressAmountLabel->setText(text);
}

void ProgressBarController::showAmount(float amount, float max, bool asPercent) {
    if (asPercent)
        setProgressText(inPercent(toCulturalInvariantString(max == 0 ? 0 : amount / max * 100)));
    else
        setProgressText(UIUtil::fill("{0} / {1}", {wholeNumber(std::min(amount, max)), wholeNumber(max)}));
}

Promise<> ProgressBarController::setFillAmount(float endingProgressAmount, float maxProgressAmount,
                                               float startingProgressAmount, bool instantBarFill, Ease easeType,
                                               bool showAsPercent) {
    endRise();
    float max = maxProgressAmount, end = std::min(endingProgressAmount, max),
          start = std::min(startingProgressAmount, max);
    if (max == 0) return Promise<>::resolved();
    if (instantBarFill) {
        setFillAmountInstant(end, max, showAsPercent);
        return Promise<>::resolved();
    }

    float rise = end - start;
    if (isNotification && rise > smallRise) barFillAnimationLength = 2;
    if (!isNotification) UISounds::playSfx(riseSound);
    float duration = easeType == Ease::linear ? std::abs(rise) / max * barFillAnimationLength : barFillAnimationLength;
    Promise<> done;
    sequence = tween(this, 0.0f, 1.0f, Seconds(duration),
                     [=, this](float share) {
                         const float now = mix(start, end, share);
                         if (bar) bar->setShareAtOnce(now / max);
                         showAmount(std::round(now), max, false);
                     })
                   .ease(easeType)
                   .onRealTime();
    if (isNotification) sequence.onStart([rise] { UISounds::playSfx(rise < smallRise ? tickSound : tickLoopSound); });
    isHeard = true;
    sequence.onComplete([this, done] {
        endRise();  // first, because the waiting code may start the next rise
        done.resolve();
    });
    return done;
}

void ProgressBarController::setFillAmountInstant(float endingProgressAmount, float maxProgressAmount,
                                                 bool showAsPercent) {
    showAmount(endingProgressAmount, maxProgressAmount, showAsPercent);
    if (bar) bar->setShareAtOnce(maxProgressAmount == 0 ? 0 : endingProgressAmount / maxProgressAmount);
}

}
