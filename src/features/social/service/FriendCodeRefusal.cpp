/*
 * Picks the translated text that tells a player why a friend code failed, by the error code of the
 * refusal.
 */
#include "features/social/FriendCodeRefusal.h"

#include "core/text/Translation.h"

namespace Game {

std::string whyFriendCodeFailed(const ServiceException& refusal, const std::string& code) {
    const std::string& why = refusal.errorCode;
    if (why == "UNKNOWN_USER") return translate("common", "referral-code-error-own-code");
    if (why == "PREVIOUS_REFERRAL_CODE") return translate("friends", "connect-known-body");
    if (why == "MAX_FRIENDS") return translate("friends", "connect-full-body");
    if (why == "MAX_REQUESTS") return translate("friends", "connect-requests-body");
    // Every other error code ends here, and only this text gets the code that was tried.
    return translate("friends", "connect-error-body", {{"code", code}});
}

}
