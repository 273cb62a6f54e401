/*
 * Lists, for each message about the player's document, the keys under which its members are read
 * and written. Every describe function hands the visitor f pairs of a key and a member pointer,
 * and keeps no state of its own. Params are described apart from Result, because one is what the
 * client sends and the other is what comes back. The key is separate text, so renaming a member
 * does not change the message, but changing a key does.
 */
#include "account/UserCommands.h"

namespace Game {

void UserGameState::describe(Fields<UserGameState>& f) {
    using S = UserGameState;
    f("userId", &S::userId), f("socialInfo", &S::socialInfo), f("networkIdentity", &S::networkIdentity);
    f("trophies", &S::trophies), f("coins", &S::coins), f("premium", &S::premium), f("maxTour", &S::maxTour);
    f("createTime", &S::createTime), f("lastLoginTime", &S::lastLoginTime), f("dateJoined", &S::dateJoined);
}

void UserLoginCommand::Params::describe(Fields<Params>& f) { f("referralCode", &Params::referralCode); }
void UserLoginCommand::Result::describe(Fields<Result>& f) {
    f("user", &Result::user), f("userNotificationData", &Result::userNotificationData);
    f("maintenanceWindowId", &Result::maintenanceWindowId);
    f("accountVerificationStatus", &Result::accountVerificationStatus);
    f("isNewUser", &Result::isNewUser), f("resetCache", &Result::resetCache);
    f("targetedAdsConsentCode", &Result::targetedAdsConsentCode);
    f("forcingFtueMatchId", &Result::forcingFtueMatchId);
}

void UserSummaryCommand::Params::describe(Fields<Params>& f) { f("userIds", &Params::userIds); }
void UserSummaryCommand::Result::describe(Fields<Result>& f) { f("userSummaries", &Result::userSummaries); }

void UpdateClientSettingsCommand::Params::describe(Fields<Params>& f) { f("settings", &Params::settings); }
void UpdateTargetedAdsConsentStateCommand::Params::describe(Fields<Params>& f) {
    f("allow", &Params::allow), f("hasSeenGDPRModal", &Params::hasSeenGDPRModal);
}

void GameStatesRequest::Params::describe(Fields<Params>& f) { f("networkIdentities", &Params::networkIdentities); }
void GameStatesRequest::Result::describe(Fields<Result>& f) { f("userGameStates", &Result::userGameStates); }

void UserStateUpdatedMessage::describe(Fields<UserStateUpdatedMessage>& f) {
    // Adds the fields of the base message. Without this line, only sideband would be described.
    f.inherit<ApplicationMessage>();
    f("sideband", &UserStateUpdatedMessage::sideband);
}

}
