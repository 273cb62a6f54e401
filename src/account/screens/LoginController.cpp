/*
 * Runs the sign-in screen: it pauses the timing, shows the ways to sign in that can be used here,
 * and passes the chosen one to LoginManager. Before a login starts, all three buttons are
 * disabled, so that no second one can be started beside it.
 */
#include "account/screens/LoginController.h"

#include "account/FacebookServiceApi.h"
#include "account/LoginManager.h"
#include "account/networks/AppleSignInService.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimingManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<LoginButton> loginButtonClass("LoginButton");
const ComponentClass<LoginController> loginControllerClass("LoginController");
}

void LoginButton::describe(Fields<LoginButton>& f) {
    f("button", &LoginButton::button);
    f("loginDetailsText", &LoginButton::loginDetailsText);
}
void LoginController::describe(Fields<LoginController>& f) {
    f("guestLoginButton", &LoginController::guestLoginButton);
    f("facebookLoginButton", &LoginController::facebookLoginButton);
    f("appleLoginButton", &LoginController::appleLoginButton);
    f.method("OnClickLoginAsGuest", &LoginController::OnClickLoginAsGuest);
    f.method("OnClickLoginAsFacebook", &LoginController::OnClickLoginAsFacebook);
    f.method("OnClickLoginAsApple", &LoginController::OnClickLoginAsApple);
}

void LoginButton::initialize(const std::optional<SocialUserInfo>& info) {
    // Without a known account the label is left untouched.
    if (!info) return;
    loginDetailsText->node().setActive(true);
    // An account without a name gets the guest text; for the name "Ann" the translated
    // "sign-in-as" is followed by a space and "Ann".
    loginDetailsText->setText(info->name.empty() ? translate("auth", "guest-radioButton")
                                                 : translate("auth", "sign-in-as") + " " + info->name);
}

void LoginController::created() {
    TimingManager::pause();
    AnalyticsUtils::post("show-login-screen");
    auto* sessions = serviceIfAny<AuthServiceApi>();
    // The buttons then keep the state in which they were laid out, since there is no service to
    // ask about accounts.
    if (!sessions) return;  // this is a preview
    guestLoginButton->initialize(sessions->getAuthenticatedSocialUserInfo(SNID::ANONYMOUS_DEVICE));
    facebookLoginButton->node().setActive(getService<FacebookServiceApi>().isOffered());
    appleLoginButton->node().setActive(AppleSignInService::isAppleSigninSupported());
}

void LoginController::closeButtons() {
    for (auto& each : {guestLoginButton, facebookLoginButton, appleLoginButton}) each->button->setInteractable(false);
}

void LoginController::OnClickLoginAsGuest() {
    closeButtons();
    LoginManager::instance()->loginAsGuest();
}
void LoginController::OnClickLoginAsFacebook() {
    closeButtons();
    LoginManager::instance()->loginWithFacebook();
}
void LoginController::OnClickLoginAsApple() {
    // Must come before closeButtons(): after a refusal the player stays here and needs the other
    // buttons.
    if (showErrorIfAppleSigninNotSupported()) return;
    closeButtons();
    LoginManager::instance()->loginWithAppleSignin();
}

bool LoginController::showErrorIfAppleSigninNotSupported() {
    // created() already hides the button where Apple's sign-in is not supported. The check is
    // repeated for the cases in which it was not hidden, such as a preview, where created()
    // returns earlier.
    if (AppleSignInService::isAppleSigninSupported()) return false;
    UIManager::instance()->openGenericPopup(translate("common", "sorry"),
                                            translate("auth", "alert.appleSignin-not-supported"));
    return true;
}

}
