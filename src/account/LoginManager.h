#pragma once
#include "account/AuthServiceApi.h"
#include "account/UserServiceApi.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/Window.h"

namespace Game {

// Takes each start from the game's scene to the point where the player is signed in and the menus have all their data.
// A player who has played on this device before is signed in again automatically, and a new player becomes a guest at
// once. The login screen only appears for players who signed out.
class LoginManager : public SceneBehaviourSingleton<LoginManager> {
public:
    // The lock is held from the login on. Whoever shows the first screen releases it.
    static constexpr const char* loginLockKey = "LOGIN_LOCK";
    static void addLoginLock(bool showLockVisual);

    // The start is not over until this returns true. For a feature whose data the first menu needs.
    void completesWhen(std::function<bool()> isReady) { conditions.push_back(std::move(isReady)); }

    // --- called by the buttons of the login screen. If one fails, the game starts anew.
    void loginAsGuest();
    void loginWithFacebook();
    void loginWithAppleSignin();

    // These ask the player what the law requires. The promise resolves at once if there is nothing to ask. Afterwards
    // the login lock is held again; code that asks in the middle of the game must remove it.
    static Promise<> showPrivacyModalIfNeeded();
    static Promise<> showTargetedAdsModalIfNeeded(const User& user);

    void created() override;
    void applicationPaused(bool isPaused) override;
    Routine startupInitializer();

private:
    void begin();
    Promise<> awaitNetwork();
    void autoLogin();
    void handleAutoLogin(const AutoLoginResponse& response);
    void tellLostAccount();
    void gotoLoginScreen();
    void loginWith(SNID network);
    void loginToGameServer();
    void handleLoginFailure(const Failure& failure);
    void sendAnalyticsLoginInfo() const;

    std::vector<std::function<bool()>> conditions;
    GameData globalGameData;  // none before the login has brought it
    bool isLoginComplete = false;
};

inline constexpr Window<> loginScreen{"Blueprints/Screens/LoginScreen", LayerType::Screen};

}
