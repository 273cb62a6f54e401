/*
 * Shows a value as a share of a maximum on a radial image, with an optional rotating tip and
 * label, and a colour. UpdateProgress turns the value into a share from 0 to 1 and applies it at
 * once or through a tween. Either way each new fill passes through UpdateDependents, which reads
 * the share back from the image, so tip, label and colour agree with the fill during a tween too.
 */
#include "ui/widgets/RadialProgressBar.h"

#include "core/text/Translation.h"

namespace Game {

namespace {
const ComponentClass<RadialProgressBar> radialProgressBarClass("RadialProgressBar");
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
    // The tip's starting angles are kept because updateRotation replaces only z and reuses x and
    // y.
    if (tipRotationRect) tipRectRotation = eulerAngles(tipRotationRect->rotation());
}

void RadialProgressBar::UpdateProgress(float newValue, int maximumValue, bool tweenRequested) {
    // A maximum of zero or less is ignored before anything changes, which also keeps the division
    // below valid.
    if (!radialFillImage || maximumValue <= 0) return;
    maxValue = maximumValue;
    // With a maximum of 40, a value of 30 gives 0.75, while 50 is held at 1 and a negative value
    // at 0.
    const float to = std::clamp(newValue / float(maximumValue), 0.0f, 1.0f);
    auto fillTo = [this](float share) {
        radialFillImage->setFillAmount(share);
        UpdateDependents();
    };
    if (!tweenRequested) {
        KillEmAll();  // otherwise a running tween would go on
        fillTo(to);
        // An exact comparison works here, because a value at or above the maximum gives exactly 1.
        if (to == 1) tweenSettings.onValueHitMax();
        return;
    }
    // Fired once per tweened request, before the fill moves; the bar's own onValueChanged fires at
    // every fill step with the share.
    tweenSettings.onValueChanged();
    fillAmountTween = tween(this, radialFillImage->fillAmount(), to, Seconds(tweenSettings.tweenDuration), fillTo)
                          .ease(tweenSettings.easeMethod)
                          .onStart([this] { tweenSettings.onTweenStart(); })
                          .onComplete([this] {
                              tweenSettings.onTweenComplete();
                              // The image is checked again because it may have gone since the
                              // tween began. The test reads the fill actually shown, not the
                              // requested share.
                              if (radialFillImage && radialFillImage->fillAmount() == 1) tweenSettings.onValueHitMax();
                          });
}

// Needs radialFillImage to be set, as do the helpers it calls. The event comes last, so its
// listeners find the tip, label and colour already updated.
void RadialProgressBar::UpdateDependents() {
    updateRotation();
    updateLabel();
    updateColor();
    onValueChanged(radialFillImage->fillAmount());
}

void RadialProgressBar::updateRotation() {
    if (!tipRotationRect) return;
    // The angle is negative and grows with the fill: a share of 0.25 gives -90 degrees.
    tipRectRotation.z = radialFillImage->fillAmount() * -360;
    tipRotationRect->setRotation(eulerRotation(tipRectRotation));
}

// The digits are the same in every language. A half is rounded to the even number.
void RadialProgressBar::updateLabel() {
    if (!valueLabel) return;
    const float share = radialFillImage->fillAmount();
    // Percentages are rounded but plain values are cut down, so the maximum does not show early:
    // 0.75 of 5 is 3.75 and shows 3, or 75 as a percentage.
    valueLabel->setText(showAsPercentage ? inPercent(std::to_string(int(std::nearbyint(share * 100))))
                                         : std::to_string(int(std::floor(share * float(maxValue)))));
}

void RadialProgressBar::updateColor() {
    const float share = radialFillImage->fillAmount();
    if (_colorMode == colorMode::doNotColor) return;
    // A full bar takes maxColor even in gradient mode, so the gradient is read only for shares
    // other than 1.
    radialFillImage->setColor(share == 1                             ? maxColor
                              : _colorMode == colorMode::useGradient ? gradient.at(share)
                                                                     : inProgressColor);
}

}
