#pragma once
#include "account/AuthServiceApi.h"
#include "account/UserServiceApi.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// Takes each start from the game's scene to a player who is signed in and has all that the menus need. Who has played
// on this device before comes back by himself, and who is new is a guest at once; the login screen is for those who
// signed out.
class LoginManager : public SceneBehaviourSingleton<LoginManager> {
public:
    // Held from the login on. Whoever shows the first screen gives it back.
    static constexpr const char* loginLockKey = "LOGIN_LOCK";
    static void addLoginLock(bool showLockVisual);

    // The start is not over before this holds: for a feature whose data the first menu needs.
    void completesWhen(std::function<bool()> isReady) { conditions.push_back(std::move(isReady)); }

    // --- for the buttons of the login screen. Whatever fails leads to a new start.
    void loginAsGuest();
    void loginWithFacebook();
    void loginWithAppleSignin();

    // Ask the player what the law wants him to be asked; resolved at once when that is nothing. Afterwards the login
    // lock is held again: whoever asks in the middle of the game removes it.
    static Promise<> showPrivacyModalIfNeeded(const User& user);
    static Promise<> showTargetedAdsModalIfNeeded(const User& user);

    void created() override;
    void applicationPaused(bool isPaused) override;
    Routine startupInitializer();

private:
    struct Way;
    static const Way guest, facebook, apple;
    static const Way* wayOf(SNID network);

    void begin();
    Promise<> awaitNetwork();
    void autoLogin();
    void handleAutoLogin(const AutoLoginResponse& response);
    void tellLostAccount();
    void gotoLoginScreen();
    void loginWith(const Way& way);
    void handleSignInFailure(const Way& way, const Failure& failure);
    void loginToGameServer();
    void handleLoginFailure(const Failure& failure);
    void sendAnalyticsLoginInfo() const;

    std::vector<std::function<bool()>> conditions;
    GameData globalGameData;  // none before the login brought it
    bool isLoginComplete = false;
};

}
