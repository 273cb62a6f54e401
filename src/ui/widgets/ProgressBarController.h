#pragma once
#include "engine/async/Promise.h"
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

}
