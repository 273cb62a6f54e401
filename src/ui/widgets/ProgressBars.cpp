#include "ui/widgets/ProgressBars.h"

#include <cmath>

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

const ComponentClass<ProgressBarController> progressBarControllerClass("ProgressBarController");
const ComponentClass<RadialProgressBar> radialProgressBarClass("RadialProgressBar");
constexpr float smallRise = 2;  // in a toast, a smaller rise gets a single tick
constexpr std::string_view riseSound = "sfx_UI_rewards_meterRise", tickSound = "sfx_UI_Toaster_ScoreTick",
                           tickLoopSound = "sfx_UI_Toaster_ScoreTickLoop";

static std::string wholeNumber(float amount) { return toText(std::llround(amount), NumberFormat::Thousands); }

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

void RadialProgressBar::TweenSettings::describe(Fields<TweenSettings>& f) {
    f("tweenDuration", &TweenSettings::tweenDuration);
    f("easeMethod", &TweenSettings::easeMethod);
    f.event("onTweenStart", &TweenSettings::onTweenStart);
    f.event("onTweenComplete", &TweenSettings::onTweenComplete);
    f.event("onValueChanged", &TweenSettings::onValueChanged);
    f.event("onValueHitMax", &TweenSettings::onValueHitMax);
}
void RadialProgressBar::describe(Fields<RadialProgressBar>& f) {
    f("maxValue", &RadialProgressBar::maxValue);
    f("radialFillImage", &RadialProgressBar::radialFillImage);
    f.optional("tipRotationRect", &RadialProgressBar::tipRotationRect);
    f.optional("valueLabel", &RadialProgressBar::valueLabel);
    f("showAsPercentage", &RadialProgressBar::showAsPercentage);
    f("colorMode", &RadialProgressBar::_colorMode);
    f("inProgressColor", &RadialProgressBar::inProgressColor);
    f("maxColor", &RadialProgressBar::maxColor);
    f("gradient", &RadialProgressBar::gradient);
    f.optional("tweenSettings", &RadialProgressBar::tweenSettings);
    f.event("onValueChanged", &RadialProgressBar::onValueChanged);
    f("testTargetValue", &RadialProgressBar::testTargetValue);
    f.method("SetMaxValue", &RadialProgressBar::SetMaxValue);
    f.method("TweenToTargetValue", &RadialProgressBar::TweenToTargetValue);
    f.method("TestSetValueTo", &RadialProgressBar::TestSetValueTo);
    f.method("KillEmAll", &RadialProgressBar::KillEmAll);
}

void RadialProgressBar::created() {
    if (tipRotationRect) tipRectRotation = eulerAngles(tipRotationRect->rotation());
}

void RadialProgressBar::UpdateProgress(float newValue, int maximumValue, bool tweenRequested) {
    if (!radialFillImage || maximumValue <= 0) return;
    maxValue = maximumValue;
    const float to = std::clamp(newValue / float(maximumValue), 0.0f, 1.0f);
    auto fillTo = [this](float share) {
        radialFillImage->setFillAmount(share);
        UpdateDependents();
    };
    if (!tweenRequested) {
        KillEmAll();  // otherwise a running tween would go on
        fillTo(to);
        if (to == 1) tweenSettings.onValueHitMax();
        return;
    }
    tweenSettings.onValueChanged();
    fillAmountTween = tween(this, radialFillImage->fillAmount(), to, Seconds(tweenSettings.tweenDuration), fillTo)
                          .ease(tweenSettings.easeMethod)
                          .onStart([this] { tweenSettings.onTweenStart(); })
                          .onComplete([this] {
                              tweenSettings.onTweenComplete();
                              if (radialFillImage && radialFillImage->fillAmount() == 1) tweenSettings.onValueHitMax();
                          });
}

void RadialProgressBar::UpdateDependents() {
    updateRotation();
    updateLabel();
    updateColor();
    onValueChanged(radialFillImage->fillAmount());
}

void RadialProgressBar::updateRotation() {
    if (!tipRotationRect) return;
    tipRectRotation.z = radialFillImage->fillAmount() * -360;
    tipRotationRect->setRotation(eulerRotation(tipRectRotation));
}

// The digits are the same in every language. A half is rounded to the even number.
void RadialProgressBar::updateLabel() {
    if (!valueLabel) return;
    const float share = radialFillImage->fillAmount();
    valueLabel->setText(showAsPercentage ? inPercent(std::to_string(int(std::nearbyint(share * 100))))
                                         : std::to_string(int(std::floor(share * float(maxValue)))));
}

void RadialProgressBar::updateColor() {
    const float share = radialFillImage->fillAmount();
    if (_colorMode == colorMode::doNotColor) return;
    radialFillImage->setColor(share == 1                             ? maxColor
                              : _colorMode == colorMode::useGradient ? gradient.at(share)
                                                                     : inProgressColor);
}

}
