#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/UserSummary.h"

namespace Game {

// One of the ways to sign in.
class LoginButton : public Component {
public:
    Ref<Button> button;
    Ref<Label> loginDetailsText;  // whose account it leads to, when that is known
    void initialize(const std::optional<SocialUserInfo>& socialUserInfo);
    static void describe(Fields<LoginButton>& f);
};

// On the screen for players who have signed out. Whatever they press leaves it: into the game, or to a new start.
class LoginController : public Component {
public:
    // True when the device has no sign-in of its own, and the player has been told.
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
