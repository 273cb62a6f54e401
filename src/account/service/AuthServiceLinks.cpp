/*
 * Links an account to a phone number or a network, and finds it again through either. The phone
 * methods share one status object: the server's reply is written into it and the callers get that
 * object back. A copy in the preferences carries a running verification over a restart; its key
 * contains userId, which setUserAccountVerificationStatus sets. The network methods first sign in
 * with Apple or Facebook or read who is signed in there, and then ask the game server.
 */
#include "account/FacebookServiceApi.h"
#include "account/networks/AppleSignInService.h"
#include "account/networks/GuestService.h"
#include "account/service/AuthCommands.h"
#include "account/service/AuthService.h"
#include "account/service/PhoneNumbers.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/files/Preferences.h"

// The part of the auth service that finds an account without its device: by a phone number, or by a network.
namespace Game {

using enum AccountVerificationCode;
using Mode = AccountVerificationStatus::Mode;

// A code that only a newer server knows becomes UNKNOWN. Throws if the server gave no reason at all.
static AccountVerificationCode parseAccountVerificationCode(const std::optional<ServiceException>& exception) {
    if (!exception) throw std::runtime_error("The server refused without a reason");
    return enumValue<AccountVerificationCode>(exception->errorCode).value_or(UNKNOWN);
}

static ConnectionServiceApi& gameServer() { return getService<ConnectionServiceApi>(); }

// The user's id is part of the key, so that two accounts on one device do not load each other's
// number and expiry time.
std::string AuthService::getAccountVerificationStatusUserKey() const {
    return ACCOUNT_VERIFICATION_STATUS_KEY_PREFIX + userId;
}
// Writes the status as it stands at this moment, so the fields must be filled before the call.
void AuthService::keepAccountVerificationStatus() {
    auto& preferences = world.part<Preferences>();
    preferences.set(getAccountVerificationStatusUserKey(), writeJson(*status));
    preferences.save();
}
// Without an entry it returns early, which spares a save that would change nothing.
void AuthService::forgetAccountVerificationStatus() {
    auto& preferences = world.part<Preferences>();
    if (!preferences.has(getAccountVerificationStatusUserKey())) return;
    preferences.remove(getAccountVerificationStatusUserKey());
    preferences.save();
}

// Loads the status that an earlier start has saved, if its code has not expired.
void AuthService::loadAccountVerificationStatus() {
    const auto stored =
        world.part<Preferences>().record<AccountVerificationStatus>(getAccountVerificationStatusUserKey());
    // A missing entry and an expired one both leave the status untouched. A code that expires
    // exactly now counts as expired.
    if (!stored || stored->expireTime <= TimeUtil::now()) return;
    // Whether the account has a number follows from the server's answer at login, so it must
    // survive the overwriting by the older stored copy.
    const bool hasNumber = status->hasNumber;
    *status = *stored, status->hasNumber = hasNumber;
}

// Starts from the code that the login reply brought. The rest of the status, such as the number
// and the expiry time, is known only to this device and comes from the preferences.
void AuthService::setUserAccountVerificationStatus(const std::string& id, AccountVerificationCode code) {
    userId = id;
    status->statusCode = code;
    status->hasNumber = code == VERIFIED;
    status->mode = code == ACCOUNT_RECOVERY_IN_PROGRESS ? Mode::RECOVERY : Mode::VERIFICATION;
    // The saved entry is read for these four codes. With another one, VERIFIED for example, the
    // fields set above are the whole result.
    if (code != IN_PROGRESS && code != MAX_SMS_SEND_ATTEMPTS && code != INCORRECT_CODE &&
        code != VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER)
        return;
    loadAccountVerificationStatus();
    // The loaded copy has brought the code from the time it was saved. If IN_PROGRESS was stored
    // and the server now says INCORRECT_CODE, the status must end as INCORRECT_CODE.
    status->statusCode = code;
}

// Shared by verification and recovery: C is the command to send, and begun is the code that the
// status gets on success. The server gets the whole number, the status keeps it as typed: "0151
// 234-5678" with "+49" is sent as "+491512345678".
template <class C>
Promise<AccountVerificationPointer> AuthService::start(Mode mode, AccountVerificationCode begun,
                                                       const std::string& countryCode, const std::string& phoneNumber) {
    // The texts are captured by value, because the reply may come after the caller's strings are
    // gone.
    auto take = [this, mode, begun, countryCode, phoneNumber](const PhoneNumberCommand::Result& result) {
        status->mode = mode;
        // The old entry goes before the result is looked at, so that a refused start does not
        // leave an earlier attempt to be loaded later.
        forgetAccountVerificationStatus();
        if (!result.success) {
            status->statusCode = parseAccountVerificationCode(result.exception);
            return status;
        }
        status->expireTime = result.expireTime;
        status->phoneNumber = phoneNumber;
        // A number such as "+49 151 ..." overrides the chosen country, so the chosen code is left
        // empty rather than contradicting it.
        status->countryCode = namesItsCountry(phoneNumber) ? "" : countryCode;
        status->statusCode = begun;
        // Comes after all the assignments, since it stores the status as it is now.
        keepAccountVerificationStatus();
        return status;
    };
    return gameServer().runCommand<C>({wholePhoneNumber(phoneNumber, countryCode)}).then(this, std::move(take));
}
Promise<AccountVerificationPointer> AuthService::startVerification(const std::string& countryCode,
                                                                   const std::string& phoneNumber) {
    return start<StartAccountVerificationCommand>(Mode::VERIFICATION, IN_PROGRESS, countryCode, phoneNumber);
}
Promise<AccountVerificationPointer> AuthService::startRecovery(const std::string& countryCode,
                                                               const std::string& phoneNumber) {
    return start<StartAccountRecoveryCommand>(Mode::RECOVERY, ACCOUNT_RECOVERY_IN_PROGRESS, countryCode, phoneNumber);
}

Promise<AccountVerificationPointer> AuthService::completeVerification(const std::string& code) {
    return gameServer().runCommand<CompleteAccountVerificationCommand>({code}).then(
        this, [this](const CompleteAccountVerificationCommand::Result& result) {
            // Here the exception alone decides between success and failure. After a failure the
            // saved entry stays, so that another code can still be entered after a restart.
            status->statusCode = result.exception ? parseAccountVerificationCode(result.exception) : VERIFIED;
            if (result.exception) return status;
            status->hasNumber = true;
            forgetAccountVerificationStatus();
            // Published once the status is complete, so that a subscriber who reads it finds
            // VERIFIED and hasNumber set.
            credentialsUpdated.publishState();
            return status;
        });
}

Promise<AccountVerificationPointer> AuthService::completeRecovery(const std::string& code) {
    return gameServer().runCommand<CompleteAccountRecoveryCommand>({code}).then(
        this, [this](const CompleteAccountRecoveryCommand::Result& result) {
            // A token in the reply is the sign of success; without one the exception must give the
            // reason.
            const bool isFound = !result.recoveredGuestToken.empty();
            status->statusCode = isFound ? VERIFIED : parseAccountVerificationCode(result.exception);
            if (!isFound) return status;
            // Hands the recovered account's token to the guest service. This method does not
            // itself sign in with it.
            getService<GuestServiceApi>().setGuestCredentials(result.recoveredGuestToken);
            forgetAccountVerificationStatus();
            return status;
        });
}

Promise<AccountVerificationPointer> AuthService::unverifyAccount() {
    return gameServer().runCommand<UnverifyAccountCommand>().then(
        this, [this](const UnverifyAccountCommand::Result& result) {
            status->statusCode = result.success ? NOT_VERIFIED : parseAccountVerificationCode(result.exception);
            if (!result.success) return status;
            // Changed only after the server has agreed; a refusal leaves hasNumber and the saved
            // entry as they were.
            status->hasNumber = false;
            forgetAccountVerificationStatus();
            return status;
        });
}

static std::string unsupported(SNID network) { return "Unsupported network " + std::string(enumText(network)); }

// Signs in on the network, reads the profile and lets withAvailability ask the server about the
// identity. A network other than these two gives a rejected promise instead of an exception, so
// callers have one way to handle errors.
Promise<NetworkUserInfo> AuthService::getNetworkUserInfo(SNID network) {
    if (network == SNID::APPLE)
        return getService<AppleSignInServiceApi>().login({}).then(this, [this](const LoginResult& result) {
            // Only the id is filled in for Apple; the name and the picture keep their defaults.
            return withAvailability(SNID::APPLE, {.socialId = result.networkUserId});
        });
    if (network != SNID::FACEBOOK) return Promise<NetworkUserInfo>::rejected(std::runtime_error(unsupported(network)));
    return loginFacebook()
        .then(this,
              [](const LoginResult& result) {
                  return getService<FacebookServiceApi>().getSocialUser(result.networkUserId);
              })
        .then(this, [this](const FacebookSocialUser& user) {
            return withAvailability(SNID::FACEBOOK,
                                    {.socialId = user.socialId, .fullName = user.fullName, .imageUrl = user.imageUrl});
        });
}

// The lambda is mutable because it completes its own copy of info, which outlives this call.
Promise<NetworkUserInfo> AuthService::withAvailability(SNID network, NetworkUserInfo info) {
    const CheckNetworkIdentityCommand::Params asked{network, info.socialId};
    return gameServer().runCommand<CheckNetworkIdentityCommand>(asked).then(
        this, [info](const CheckNetworkIdentityCommand::Result& result) mutable {
            info.networkIdentityAvailable = result.available;
            return info;
        });
}

// The credentials of the account that is signed in on the network. Rejected if that is not the one that was asked for.
Promise<AuthCredentials> AuthService::getLoggedInCredentials(const NetworkIdentity& identity) {
    auto refused = [](const std::string& why) { return Promise<AuthCredentials>::rejected(std::runtime_error(why)); };
    const std::string& wanted = identity.socialNetworkUserId;
    if (identity.socialNetworkId == SNID::APPLE) {
        const auto user = getService<AppleSignInServiceApi>().getLoggedInUserInfo();
        if (!user || user->networkUserId != wanted)
            return refused("Not signed in with Apple or mismatch in requested Apple user ID");
        return Promise<AuthCredentials>::resolved(user->primaryCredentials);
    }
    if (identity.socialNetworkId != SNID::FACEBOOK) return refused(unsupported(identity.socialNetworkId));
    auto& facebook = getService<FacebookServiceApi>();
    // The wanted id is checked before the user is read, so that a session of somebody else counts
    // as not signed in.
    const auto user = facebook.isLoggedIn(wanted) ? facebook.getLoggedInUser() : std::nullopt;
    if (!user) return refused("Not logged into Facebook or mismatch in requested Facebook user ID");
    return Promise<AuthCredentials>::resolved(AuthCredentials{SNID::FACEBOOK, user->userId, user->authToken});
}

// Runs in a fixed order: check the credentials, connect them on the server, sign in through the
// network, then tidy the login history.
Promise<> AuthService::connectToNetwork(const NetworkIdentity& identity) {
    return getLoggedInCredentials(identity)
        .then(this,
              [](const AuthCredentials& credentials) {
                  return gameServer().runCommand<ConnectToNetworkCommand>({credentials});
              })
        .then(this,
              [this, identity](const ConnectToNetworkCommand::Result& result) {
                  // Throwing ends the chain here, so a refused connection leads neither to a login
                  // nor to a changed history.
                  if (result.exception) throw NonFatalException(result.exception->message);
                  return login(identity.socialNetworkId, identity.socialNetworkUserId);
              })
        .then(this, [this] {
            updateAuthState([](AuthState& state) {
                // Done last, so that the ANONYMOUS_DEVICE entries are still there if connecting or
                // signing in fails.
                std::erase_if(state.loginHistory,
                              [](const LoginInfo& login) { return login.network == SNID::ANONYMOUS_DEVICE; });
            });
        });
}

}
