#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"

namespace Game {

using namespace engine;

// A bar that fills to an amount, with its text: "120 / 400". While it rises it is heard.
class ProgressBarController : public Component {
public:
    Ref<Element> upgradePotential;  // the track: as wide as a full bar
    Ref<Element> currentFill;
    Ref<Picture> fillImage;  // for bars that fill a picture instead; the one of the fill when none is named
    Ref<Label> progressAmountLabel;
    float barFillAnimationLength = 2;  // seconds
    bool isNotification = false;       // in a toast: ticks instead of the rising sound

    // Resolves when the bar is there. A call during an animation takes its place, and the earlier promise never
    // settles.
    Promise<> setFillAmount(float endingProgressAmount, float maxProgressAmount, float startingProgressAmount = 0,
                            bool instantBarFill = true, Ease easeType = Ease::outQuint, bool showAsPercent = false);
    void setFillAmountInstant(float endingProgressAmount, float maxProgressAmount, bool showAsPercent = false,
                              bool useFillTech = false);
    void setProgressText(const std::string& text);

    void destroyed() override { endRise(); }
    static void describe(Fields<ProgressBarController>& f);

private:
    float widthOf(float amount, float max) const;  // not a number when there is nothing to reach
    void setWidth(float width);
    void showAmount(float amount, float max, bool asPercent);
    void endRise();
    Tween sequence;
    bool isHeard = false;
};

}
