#pragma once
#include "ui/views/UIScreen.h"

namespace Game {

// Asks for the player's consent before the first game, where the law requires it, and says what the game stores. There
// is no other way on, so it also closes when the server does not answer.
class PrivacyPolicyModalController : public UIScreen {
public:
    void onAcceptPressed();
    void onTermsAndConditionsPressed();
    void onPrivacyPolicyPressed();
    static void describe(Fields<PrivacyPolicyModalController>& f);
};

}
