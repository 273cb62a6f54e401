/*
 * Declares the service that owns the client's side of signing in: the present credentials, the
 * history of logins and the state of the phone verification. Callers use it through AuthServiceApi
 * and get promises for whatever needs a network or the server. The login history is kept in the
 * credential store, whereas the credentials in use are only a member and come back with the next
 * login. Verification and recovery each take two calls, a start with the phone number and a
 * completion with the code from the message.
 */
#pragma once
#include "account/AuthServiceApi.h"
#include "account/BootServiceApi.h"
#include "core/events/EventHub.h"
#include "features/social/SocialUserServiceApi.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/RequestServiceApi.h"

namespace Game {

// Allows logins to any account, which players must not have: `world.part<TestLogins>()`. The server must allow them
// too.
struct TestLogins {
    // Off unless somebody turns it on. AuthService asks for it each time a test token is wanted,
    // so it can also be changed later.
    bool areAllowed = false;
};

// Signs players in. It keeps the sign-ins in the credential store because they hold tokens, which must never get into a
// log.
class AuthService final : public Object, public AuthServiceApi {
public:
    // Sign-ins stored on devices are found by this text. With another one they would count as
    // missing, and players would have to log in again.
    static constexpr const char* authStateKey = "com.qorvane.crestalgolf.AuthState";
    static constexpr const char* ACCOUNT_VERIFICATION_STATUS_KEY_PREFIX = "AccountVerificationStatus_";

    AuthService();

    Promise<> init() override;
    Promise<AutoLoginResponse> tryAutoLogin() override;
    Promise<> login(SNID network, const std::optional<std::string>& networkUserId) override;
    Promise<> logout(AfterLogout then) override;
    std::optional<SNID> getActiveNetworkId() const override;
    bool isAccountSecured() const override;
    std::optional<SocialUserInfo> getAuthenticatedSocialUserInfo(SNID network) override;
    // A reference to the live state, which changes with logins and logouts. Whoever needs an older
    // value has to copy it.
    const AuthState& getAuthState() const override { return authState; }

    Promise<NetworkUserInfo> getNetworkUserInfo(SNID network) override;
    Promise<> connectToNetwork(const NetworkIdentity& identity) override;

    // The pointer stays the same for the life of the service, and what it points to changes.
    const AccountVerificationPointer& getUserAccountVerificationStatus() const override { return status; }
    void setUserAccountVerificationStatus(const std::string& userId, AccountVerificationCode code) override;
    Promise<AccountVerificationPointer> startVerification(const std::string& countryCode,
                                                          const std::string& phoneNumber) override;
    Promise<AccountVerificationPointer> completeVerification(const std::string& code) override;
    Promise<AccountVerificationPointer> startRecovery(const std::string& countryCode,
                                                      const std::string& phoneNumber) override;
    Promise<AccountVerificationPointer> completeRecovery(const std::string& code) override;
    Promise<AccountVerificationPointer> unverifyAccount() override;

    Promise<AuthCredentials> upgradeAuthCredentials(const AuthCredentials& credentials) override;
    Promise<AuthCredentials> generateTestJwt(const NetworkIdentity& identity) override;
    void handleCredentialsRevoked(const std::function<bool(const NetworkIdentity&)>& isRevoked) override;
    void resetAuthState() override;

private:
    void readAuthState();
    // The place for changes to authState: a change made directly to the member would not reach the
    // store.
    void updateAuthState(const AuthStateTransform& transform);
    // Takes none for a logout. Replaces the member before it tells the listeners, so they see the
    // same when they ask the service.
    void updateAuthCredentials(std::optional<AuthCredentials> credentials);
    // Only gets the credentials from the network. It is login that takes them over and records
    // them.
    Promise<LoginResult> loginWithProvider(SNID network, const std::optional<std::string>& networkUserId);
    Promise<LoginResult> loginFacebook();
    void handleCurrentSocialUserInfoUpdated(const CurrentUserSocialInfoUpdatedEvent& event);

    template <class C>
    Promise<AccountVerificationPointer> start(AccountVerificationStatus::Mode mode, AccountVerificationCode begun,
                                              const std::string& countryCode, const std::string& phoneNumber);
    std::string getAccountVerificationStatusUserKey() const;
    void loadAccountVerificationStatus();
    void keepAccountVerificationStatus();
    void forgetAccountVerificationStatus();
    Promise<NetworkUserInfo> withAvailability(SNID network, NetworkUserInfo info);
    Promise<AuthCredentials> getLoggedInCredentials(const NetworkIdentity& identity);

    // Taken once, when the service is constructed, and a reference: the world has to outlive the
    // service.
    World& world;
    RequestServiceApi& requests;
    std::optional<AuthCredentials> authCredentials;  // none: signed out
    // What the credential store holds as text under authStateKey.
    AuthState authState;
    // None until init is called for the first time; afterwards it holds the one request for the
    // settings.
    std::optional<Promise<BootConfig>> pendingBootConfig;
    // Tells the present credentials, and nothing at all while the player is signed out.
    Published<AuthCredentialsUpdatedEvent> credentialsUpdated{[this](auto& tell) {
        if (authCredentials) tell({.authCredentials = authCredentials});
    }};

    // Screens hold this object, so it is refilled and never replaced.
    const AccountVerificationPointer status = std::make_shared<AccountVerificationStatus>();
    std::string userId;  // the user of this status; empty before the first login
};

}
