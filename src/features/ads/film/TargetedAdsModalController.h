#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// Asks before the first film, where the law wants it, whether films may be chosen by what the player has played.
class TargetedAdsModalController : public UIScreen {
public:
    void onAllowPressed() { answer(true); }
    void onNoThanksPressed() { answer(false); }
    void onTermsAndConditionsPressed();
    void onPrivacyPolicyPressed();
    static void describe(Fields<TargetedAdsModalController>& f);

private:
    void answer(bool isAllowed);
};

}
