#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// Before the first game where the law asks for it: what the game keeps, and the player's consent. There is no other way
// on, so it closes also when the server does not answer.
class PrivacyPolicyModalController : public UIScreen {
public:
    void onAcceptPressed();
    void onTermsAndConditionsPressed();
    void onPrivacyPolicyPressed();
    static void describe(Fields<PrivacyPolicyModalController>& f);
};

}
