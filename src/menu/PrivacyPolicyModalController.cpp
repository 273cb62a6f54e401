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

void PrivacyPolicyModalController::onAcceptPressed() {
    getService<UserServiceApi>()
        .updateTargetedAdsConsentState(true, SeenConsentQuestion::No)
        .ifPossible()
        .then(this, [this] { dismiss(); });
}

void PrivacyPolicyModalController::onTermsAndConditionsPressed() { SettingsScreenController::goToTerms(); }
void PrivacyPolicyModalController::onPrivacyPolicyPressed() { SettingsScreenController::goToPrivacy(); }

}
