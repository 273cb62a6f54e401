#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/UserSummary.h"

namespace Game {

// A button for one of the ways to sign in.
class LoginButton : public Component {
public:
    Ref<Button> button;
    Ref<Label> loginDetailsText;  // the account that it leads to, if that is known
    void initialize(const std::optional<SocialUserInfo>& socialUserInfo);
    static void describe(Fields<LoginButton>& f);
};

// Stands on the screen for players who have signed out. Every button leaves the screen: into the game, or to a restart.
class LoginController : public Component {
public:
    // True if the device has no sign-in of its own. The player has then been told.
    static bool showErrorIfAppleSigninNotSupported();

    void created() override;
    static void describe(Fields<LoginController>& f);

private:
    void OnClickLoginAsGuest();
    void OnClickLoginAsFacebook();
    void OnClickLoginAsApple();
    void closeButtons();

    Ref<LoginButton> guestLoginButton, facebookLoginButton, appleLoginButton;
};

}
