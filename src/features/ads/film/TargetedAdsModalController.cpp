#include "features/ads/film/TargetedAdsModalController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/news/WebPages.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TargetedAdsModalController> targetedAdsModalClass("TargetedAdsModalController");

void TargetedAdsModalController::describe(Fields<TargetedAdsModalController>& f) {
    using M = TargetedAdsModalController;
    f.inherit<UIScreen>();
    f.method("onAllowPressed", &M::onAllowPressed), f.method("onNoThanksPressed", &M::onNoThanksPressed);
    f.method("onTermsAndConditionsPressed", &M::onTermsAndConditionsPressed);
    f.method("onPrivacyPolicyPressed", &M::onPrivacyPolicyPressed);
}

static void openLegalPage(const char* setting, bool isPrivacy) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (const auto page = gameData ? gameData->getSetting(setting) : std::nullopt)
        openWindow(webViewModal, {.rulesURL = *page, .isPrivacy = isPrivacy});
}
void TargetedAdsModalController::onTermsAndConditionsPressed() { openLegalPage("termsURL", false); }
void TargetedAdsModalController::onPrivacyPolicyPressed() { openLegalPage("privacyURL", true); }

// The window closes even when the server does not answer: the film goes on, and the player is asked again next time.
void TargetedAdsModalController::answer(bool isAllowed) {
    lockedWhile("TARGETED_ADS", getService<UserServiceApi>()
                                    .updateTargetedAdsConsentState(isAllowed, SeenConsentQuestion::Yes)
                                    .ifPossible()
                                    .then(this, [this] { dismiss(); }));
}

}
