#pragma once
#include "account/AuthCredentials.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/object/Event.h"
#include "engine/object/OrderedMap.h"

namespace Game {

// The sign-in that some platforms have built in. Such a platform sets it in `world.part<PlatformSignIn>()` before the
// start; without it no button offers this sign-in.
class PlatformSignInSdk {
public:
    enum class CredentialState { Revoked, Authorized, NotFound, Transferred };
    virtual ~PlatformSignInSdk() = default;
    virtual Promise<CredentialState> credentialState(const std::string& userId) = 0;
    virtual Promise<AuthCredentials> signIn() = 0;  // asks the player
    virtual void update() = 0;                      // called once a frame
    Event<> credentialsRevoked;
};
struct PlatformSignIn {
    std::shared_ptr<PlatformSignInSdk> sdk;
};

class AppleSignInServiceApi {
public:
    virtual ~AppleSignInServiceApi() = default;
    // Signs in as a user who has signed in before, without asking if the platform still knows them. Without an id,
    // signs in whoever the player is now.
    virtual Promise<LoginResult> login(const std::optional<std::string>& networkUserId) = 0;
    virtual std::optional<LoginResult> getLoggedInUserInfo() const = 0;  // since this start of the game
};

class AppleSignInService final : public Object, public AppleSignInServiceApi {
public:
    static constexpr const char* SAVED_CREDENTIALS_KEY = "AppleSignInCredentials";
    static bool isAppleSigninSupported() { return World::current().part<PlatformSignIn>().sdk != nullptr; }

    AppleSignInService();
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId) override;
    std::optional<LoginResult> getLoggedInUserInfo() const override { return loggedInUserInfo; }

private:
    using Credentials = OrderedMap<std::string, AuthCredentials>;
    Promise<LoginResult> signInWithApple();
    void updateSavedCredentials(const std::function<void(Credentials&)>& change);

    std::optional<LoginResult> loggedInUserInfo;
    Credentials savedCredentials;  // by the user's id on the platform
};

// Notices when the player withdraws the game's right to sign in with this network, in the settings of the device.
class AppleSignInManager final : public SceneBehaviourSingleton<AppleSignInManager> {
public:
    void started() override;
    void update() override;

private:
    void handleCredentialsRevoked();
};

}
