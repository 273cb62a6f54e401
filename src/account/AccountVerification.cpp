/*
 * Turns the status code of a phone verification into the question that the modals ask: start with
 * a number, or enter a code that was sent. Verification and recovery share several failure codes,
 * so for those the mode tells which of the two is meant. Sending a code and telling a failure are
 * passed on to the auth service and the flow manager.
 */
#include "account/AccountVerification.h"

#include "account/AuthServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "ui/views/FlowManager.h"

namespace Game {

using enum AccountVerificationCode;

// True if the last step failed but the code that was sent still counts.
static bool isCodeStillOut(AccountVerificationCode code) {
    return code == MAX_SMS_SEND_ATTEMPTS || code == INCORRECT_CODE ||
           code == VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER;
}

bool AccountVerificationStatus::requiresStartAccountVerification() const {
    // Too many wrong codes mean starting over with the number, whereas MAX_SMS_SEND_ATTEMPTS
    // leaves the last code in force.
    return statusCode == NOT_VERIFIED || statusCode == MAX_CODE_ATTEMPTS ||
           statusCode == VERIFICATION_NOT_STARTED_OR_EXPIRED;
}
bool AccountVerificationStatus::wasCodeSent() const {
    // True only right after a successful sending: INCORRECT_CODE gives false here although its
    // code still counts.
    return statusCode == IN_PROGRESS || statusCode == ACCOUNT_RECOVERY_IN_PROGRESS;
}
bool AccountVerificationStatus::requiresCompleteAccountVerification() const {
    return statusCode == IN_PROGRESS || (mode == Mode::VERIFICATION && isCodeStillOut(statusCode));
}
bool AccountVerificationStatus::requiresRecoveryCompleteAccountVerification() const {
    // INCORRECT_CODE in RECOVERY mode gives true here and false in the method above.
    return statusCode == ACCOUNT_RECOVERY_IN_PROGRESS || (mode == Mode::RECOVERY && isCodeStillOut(statusCode));
}

Promise<AccountVerificationPointer> AccountValidationData::sendCode(const std::string& countryCode,
                                                                    const std::string& phoneNumber) const {
    auto& auth = getService<AuthServiceApi>();
    return recoverAccount ? auth.startRecovery(countryCode, phoneNumber)
                          : auth.startVerification(countryCode, phoneNumber);
}

void tellVerificationFailed(const AccountVerificationStatus* status) {
    FlowManager::instance()->showAccountVerificationError(status);
}

void AccountVerificationStatus::describe(Fields<AccountVerificationStatus>& f) {
    using S = AccountVerificationStatus;
    f("statusCode", &S::statusCode);
    f("phoneNumber", &S::phoneNumber);
    f("countryCode", &S::countryCode);
    f("expireTime", &S::expireTime);
    f("mode", &S::mode);
}

}
