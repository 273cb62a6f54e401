#pragma once
#include <memory>
#include <optional>

#include "engine/async/Promise.h"
#include "engine/describe/Fields.h"
#include "models/Model.h"
#include "ui/views/Window.h"

namespace Game {

// How far an account is with its phone number, and the server's reasons when a step fails.
enum class AccountVerificationCode {
    VERIFIED,
    NOT_VERIFIED,
    IN_PROGRESS,
    ACCOUNT_RECOVERY_IN_PROGRESS,
    UNKNOWN,
    MAX_SMS_SEND_ATTEMPTS,
    MAX_CODE_ATTEMPTS,
    INCORRECT_CODE,
    VERIFICATION_NOT_STARTED_OR_EXPIRED,
    VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER,
    PHONE_NUMBER_ALREADY_IN_USE,
    INVALID_PHONE_NUMBER,
    USER_ALREADY_VERIFIED,
    PHONE_NUMBER_NOT_FOUND,
    USER_NOT_VERIFIED,
    ANOTHER_VERIFICATION_IN_PROGRESS,
    INVALID_ACCOUNT_TYPE,
};

// The phone verification of the signed-in player. There is only one of these objects, and screens hold it while it
// changes.
struct AccountVerificationStatus {
    enum class Mode { VERIFICATION, RECOVERY };  // secures this account, or recovers another one

    AccountVerificationCode statusCode{};
    std::string phoneNumber;  // as the player typed it
    std::string countryCode;  // "+44"
    Instant expireTime{};     // when the code that was sent expires
    Mode mode{};
    bool hasNumber = false;  // this account's, as the server has said; not stored

    // True if a phone number secures this account, whatever has come of looking for another one since.
    bool isVerified() const { return hasNumber; }
    bool requiresStartAccountVerification() const;
    bool wasCodeSent() const;  // by the latest step
    // A code has been sent, and the player may enter it.
    bool requiresCompleteAccountVerification() const;
    bool requiresRecoveryCompleteAccountVerification() const;
    static void describe(Fields<AccountVerificationStatus>& f);
};
using AccountVerificationPointer = std::shared_ptr<AccountVerificationStatus>;

// The data with which the modals for a phone number and for its code are opened.
struct AccountValidationData {
    AccountVerificationPointer status{};
    std::optional<Promise<>> promise{};  // resolves when the code was right and the player has read that
    bool recoverAccount = false;

    // To that number; it then secures this account, or recovers the one that it secures.
    Promise<AccountVerificationPointer> sendCode(const std::string& countryCode, const std::string& phoneNumber) const;
};
void tellVerificationFailed(const AccountVerificationStatus* status = nullptr);
inline constexpr Window<AccountValidationData> startAccountVerification{
    "Blueprints/Modals/AccountValidation/StartAccountVerification"};
inline constexpr Window<AccountValidationData> completeAccountVerification{
    "Blueprints/Modals/AccountValidation/CompleteAccountVerification"};

}
