#include "account/UserServiceApi.h"
#include "menu/SettingsScreenController.h"

namespace Game {

// Asks the player to accept the terms, when the host wants that before anybody plays. There is no other way on, so it
// also closes when the server does not answer, and comes again at the next login.
class PrivacyPolicyModalController : public UIScreen {
public:
    // New terms leave what the player has decided about advertising.
    void onAcceptPressed() {
        const bool isAllowed = player().targetedAdsConsentState->allow.value_or(true);
        getService<UserServiceApi>()
            .updateTargetedAdsConsentState(isAllowed, SeenConsentQuestion::No)
            .ifPossible()
            .then(this, [this] { dismiss(); });
    }
    void onTermsAndConditionsPressed() { SettingsScreenController::goToTerms(); }
    void onPrivacyPolicyPressed() { SettingsScreenController::goToPrivacy(); }

    static void describe(Fields<PrivacyPolicyModalController>& f) {
        f.inherit<UIScreen>();
        f.method("onAcceptPressed", &PrivacyPolicyModalController::onAcceptPressed);
        f.method("onTermsAndConditionsPressed", &PrivacyPolicyModalController::onTermsAndConditionsPressed);
        f.method("onPrivacyPolicyPressed", &PrivacyPolicyModalController::onPrivacyPolicyPressed);
    }
};
static const ComponentClass<PrivacyPolicyModalController> privacyPolicyModalClass("PrivacyPolicyModalController");

}
