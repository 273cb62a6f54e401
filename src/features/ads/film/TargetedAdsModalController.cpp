#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/news/WebPages.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

void openLegalPage(const char* setting, bool isPrivacy) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (const auto page = gameData ? gameData->getSetting(setting) : std::nullopt)
        openWindow(webViewModal, {.rulesURL = *page, .isPrivacy = isPrivacy});
}

// Asks before the first film, where the law wants it, whether films may be chosen by what the player has played.
class TargetedAdsModalController : public UIScreen {
public:
    void onTermsAndConditionsPressed() { openLegalPage("termsURL", false); }
    void onPrivacyPolicyPressed() { openLegalPage("privacyURL", true); }
    void onAllowPressed() { answer(true); }
    void onNoThanksPressed() { answer(false); }

    static void describe(Fields<TargetedAdsModalController>& f) {
        using M = TargetedAdsModalController;
        f.inherit<UIScreen>();
        f.method("onAllowPressed", &M::onAllowPressed), f.method("onNoThanksPressed", &M::onNoThanksPressed);
        f.method("onTermsAndConditionsPressed", &M::onTermsAndConditionsPressed);
        f.method("onPrivacyPolicyPressed", &M::onPrivacyPolicyPressed);
    }

private:
    // The window closes even when the server does not answer: the film goes on, and the player is asked again next time.
    void answer(bool isAllowed) {
        lockedWhile("TARGETED_ADS", getService<UserServiceApi>()
                                        .updateTargetedAdsConsentState(isAllowed, SeenConsentQuestion::Yes)
                                        .ifPossible()
                                        .then(this, [this] { dismiss(); }));
    }
};
const ComponentClass<TargetedAdsModalController> targetedAdsModalClass("TargetedAdsModalController");

}

}
