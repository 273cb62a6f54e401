#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// Asks the player to accept the terms, when the host wants that before anybody plays. There is no other way on, so it
// also closes when the server does not answer, and comes again at the next login.
class PrivacyPolicyModalController : public UIScreen {
public:
    void onAcceptPressed();
    void onTermsAndConditionsPressed();
    void onPrivacyPolicyPressed();
    static void describe(Fields<PrivacyPolicyModalController>& f);
};

}
