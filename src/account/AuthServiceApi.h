#pragma once
#include "account/AccountVerification.h"
#include "account/AuthState.h"

namespace Game {

struct AutoLoginResponse {
    enum class Code { LOGGED_IN, NEVER_LOGGED_IN, LOGGED_OUT };
    std::optional<SNID> snid;  // who was signed in again
    Code code{};
};

// Who the player is on a network that is to be linked.
struct NetworkUserInfo {
    std::string socialId, fullName, imageUrl;
    bool networkIdentityAvailable = false;  // no other account of the game has it
};

enum class AfterLogout { StayHere, StartAnew };

// Owns who the player is signed in as.
class AuthServiceApi {
public:
    virtual ~AuthServiceApi() = default;

    virtual Promise<> init() = 0;  // before anything else; asks the server which sign-ins there are
    virtual Promise<AutoLoginResponse> tryAutoLogin() = 0;  // as last time, without a question
    virtual Promise<> login(SNID network, const std::optional<std::string>& networkUserId = {}) = 0;
    virtual Promise<> logout(AfterLogout then) = 0;

    virtual std::optional<SNID> getActiveNetworkId() const = 0;  // none while nobody is signed in
    virtual bool isAccountSecured() const = 0;                   // it can be found again without this device
    // As of the last login with the network, if that account is signed in there now; for the login screen.
    virtual std::optional<SocialUserInfo> getAuthenticatedSocialUserInfo(SNID network) = 0;
    virtual const AuthState& getAuthState() const = 0;

    // --- linking this account to a network. A refusal of the server rejects with a NonFatalException.
    virtual Promise<NetworkUserInfo> getNetworkUserInfo(SNID network) = 0;
    virtual Promise<> connectToNetwork(const NetworkIdentity& identity) = 0;

    // --- phone numbers. All resolve with the one status object; what went wrong stands in its code.
    virtual const AccountVerificationPointer& getUserAccountVerificationStatus() const = 0;
    virtual void setUserAccountVerificationStatus(const std::string& userId, AccountVerificationCode status) = 0;
    virtual Promise<AccountVerificationPointer> startVerification(const std::string& countryCode,
                                                                  const std::string& phoneNumber) = 0;
    virtual Promise<AccountVerificationPointer> completeVerification(const std::string& code) = 0;
    virtual Promise<AccountVerificationPointer> startRecovery(const std::string& countryCode,
                                                              const std::string& phoneNumber) = 0;
    // After it, the next start signs in as the account that was found.
    virtual Promise<AccountVerificationPointer> completeRecovery(const std::string& code) = 0;
    virtual Promise<AccountVerificationPointer> unverifyAccount() = 0;

    // --- for the networks' own services, tests and debug screens
    virtual Promise<AuthCredentials> upgradeAuthCredentials(const AuthCredentials& credentials) = 0;
    virtual Promise<AuthCredentials> generateTestJwt(const NetworkIdentity& identity) = 0;
    virtual void handleCredentialsRevoked(const std::function<bool(const NetworkIdentity&)>& isRevoked) = 0;
    virtual void resetAuthState() = 0;  // on the device; takes effect with the next start
};

}
