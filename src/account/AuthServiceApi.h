#pragma once
#include "account/AccountVerification.h"
#include "account/AuthCredentials.h"

namespace Game {

struct AutoLoginResponse {
    enum class Code { LOGGED_IN, NEVER_LOGGED_IN, LOGGED_OUT };
    std::optional<SNID> snid;  // the network with which the player was signed in again
    Code code{};
};

// The player's identity on a network that is to be linked.
struct NetworkUserInfo {
    std::string socialId, fullName, imageUrl;
    bool networkIdentityAvailable = false;  // no other account of the game uses it
};

enum class AfterLogout { StayHere, StartAnew };

// Signs the player in and out, and knows as whom they are signed in.
class AuthServiceApi {
public:
    virtual ~AuthServiceApi() = default;

    virtual Promise<> init() = 0;                           // must come first; asks the server which sign-ins it offers
    virtual Promise<AutoLoginResponse> tryAutoLogin() = 0;  // signs in as last time, without asking the player
    virtual Promise<> login(SNID network, const std::optional<std::string>& networkUserId = {}) = 0;
    virtual Promise<> logout(AfterLogout then) = 0;

    virtual std::optional<SNID> getActiveNetworkId() const = 0;  // none while nobody is signed in
    virtual bool isAccountSecured() const = 0;                   // the player can get it back without this device
    // The name and picture of the last login with the network, if that account is signed in there now. For the login
    // screen.
    virtual std::optional<SocialUserInfo> getAuthenticatedSocialUserInfo(SNID network) = 0;
    virtual const AuthState& getAuthState() const = 0;

    // --- linking this account to a network. If the server refuses, the promise is rejected with a NonFatalException.
    virtual Promise<NetworkUserInfo> getNetworkUserInfo(SNID network) = 0;
    virtual Promise<> connectToNetwork(const NetworkIdentity& identity) = 0;

    // --- phone numbers. All promises resolve with the same status object, whose code says what went wrong.
    virtual const AccountVerificationPointer& getUserAccountVerificationStatus() const = 0;
    virtual void setUserAccountVerificationStatus(const std::string& userId, AccountVerificationCode status) = 0;
    virtual Promise<AccountVerificationPointer> startVerification(const std::string& countryCode,
                                                                  const std::string& phoneNumber) = 0;
    virtual Promise<AccountVerificationPointer> completeVerification(const std::string& code) = 0;
    virtual Promise<AccountVerificationPointer> startRecovery(const std::string& countryCode,
                                                              const std::string& phoneNumber) = 0;
    // After this the next start signs in as the recovered account.
    virtual Promise<AccountVerificationPointer> completeRecovery(const std::string& code) = 0;
    virtual Promise<AccountVerificationPointer> unverifyAccount() = 0;

    // --- for the networks' own services, tests and debug screens
    virtual Promise<AuthCredentials> upgradeAuthCredentials(const AuthCredentials& credentials) = 0;
    virtual Promise<AuthCredentials> generateTestJwt(const NetworkIdentity& identity) = 0;
    virtual void handleCredentialsRevoked(const std::function<bool(const NetworkIdentity&)>& isRevoked) = 0;
    virtual void resetAuthState() = 0;  // deletes this device's sign-ins; takes effect with the next start
};

}
