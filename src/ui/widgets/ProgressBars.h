#pragma once
#include "engine/interface/Look.h"

namespace Game {

using namespace engine;

// Shows an amount and its bar, such as "120 / 400". A sound plays while it rises.
class ProgressBarController : public Component {
public:
    Ref<BarLook> bar;
    Ref<Label> progressAmountLabel;
    float barFillAnimationLength = 2;  // seconds
    bool isNotification = false;       // in a toast: ticks instead of the rising sound

    // Resolves when the bar has arrived. A call during an animation replaces it, and the earlier promise never settles.
    Promise<> setFillAmount(float endingProgressAmount, float maxProgressAmount, float startingProgressAmount = 0,
                            bool instantBarFill = true, Ease easeType = Ease::outQuint, bool showAsPercent = false);
    void setFillAmountInstant(float endingProgressAmount, float maxProgressAmount, bool showAsPercent = false);
    void setProgressText(const std::string& text);

    void destroyed() override { endRise(); }
    static void describe(Fields<ProgressBarController>& f);

private:
    void showAmount(float amount, float max, bool asPercent);
    void endRise();
    Tween sequence;
    bool isHeard = false;
};

// A ring that fills with a value, with the number in its middle. Its picture must have `fill=clockwise`.
class RadialProgressBar : public Component {
public:
    enum class colorMode { useProgressAndMaxColors, useGradient, doNotColor };
    struct TweenSettings {
        float tweenDuration = 1;  // seconds
        Ease easeMethod = Ease::outQuint;
        Event<> onTweenStart, onTweenComplete;
        Event<> onValueChanged;  // before it moves
        Event<> onValueHitMax;   // also fired without a tween
        static void describe(Fields<TweenSettings>& f);
    };
    int maxValue = 100;
    Ref<Picture> radialFillImage;
    Ref<Node> tipRotationRect;  // turns with the end of the filled part
    Ref<Label> valueLabel;
    bool showAsPercentage = true;
    colorMode _colorMode = colorMode::useProgressAndMaxColors;
    Color inProgressColor{1, 1, 1, 1}, maxColor{1, 1, 1, 1};
    Gradient gradient;
    TweenSettings tweenSettings;
    Event<float> onValueChanged;  // with the filled share, at each step
    float testTargetValue = 1;    // for blueprints, which can pass one value at most

    void UpdateProgress(float newValue, int maximumValue, bool tweenRequested);
    void SetMaxValue(int maximumValue) { maxValue = maximumValue; }
    void UpdateDependents();
    void KillEmAll() { fillAmountTween.kill(); }
    void TweenToTargetValue() { UpdateProgress(testTargetValue, maxValue, true); }
    void TestSetValueTo() { UpdateProgress(testTargetValue, maxValue, false); }

    void created() override;
    void disabled() override { KillEmAll(); }
    static void describe(Fields<RadialProgressBar>& f);

private:
    void updateRotation();
    void updateLabel();
    void updateColor();
    Vec3 tipRectRotation{0};
    Tween fillAmountTween;
};

}
