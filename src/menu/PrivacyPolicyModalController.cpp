#include "menu/PrivacyPolicyModalController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "menu/SettingsScreenController.h"

namespace Game {

static const ComponentClass<PrivacyPolicyModalController> privacyPolicyModalClass("PrivacyPolicyModalController");

void PrivacyPolicyModalController::describe(Fields<PrivacyPolicyModalController>& f) {
    f.inherit<UIScreen>();
    f.method("onAcceptPressed", &PrivacyPolicyModalController::onAcceptPressed);
    f.method("onTermsAndConditionsPressed", &PrivacyPolicyModalController::onTermsAndConditionsPressed);
    f.method("onPrivacyPolicyPressed", &PrivacyPolicyModalController::onPrivacyPolicyPressed);
}

// New terms leave what the player has decided about advertising.
void PrivacyPolicyModalController::onAcceptPressed() {
    auto& users = getService<UserServiceApi>();
    const bool isAllowed = player().targetedAdsConsentState->allow.value_or(true);
    users.updateTargetedAdsConsentState(isAllowed, SeenConsentQuestion::No).ifPossible().then(this, [this] {
        dismiss();
    });
}

void PrivacyPolicyModalController::onTermsAndConditionsPressed() { SettingsScreenController::goToTerms(); }
void PrivacyPolicyModalController::onPrivacyPolicyPressed() { SettingsScreenController::goToPrivacy(); }

}
