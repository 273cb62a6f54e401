/*
 * Leads the player through questions about their account, where an answer starts the next step. An
 * object reads once how the player is signed in, and the callbacks carry a copy of it, because the
 * object may be gone before an answer arrives. Requests such as linking or deleting run under a
 * named lock and then tell the result, ask something further or reload the app in the next frame.
 * The ways to a recovered account and to the first one of the device pass through leaveFor, which
 * warns a guest whose account nothing secures.
 */
#include "account/AccountManagementController.h"

#include "account/FacebookServiceApi.h"
#include "account/LoginManager.h"
#include "account/networks/GuestService.h"
#include "account/screens/AccountModals.h"
#include "account/screens/LoginController.h"
#include "account/service/DeletionService.h"
#include "app/ReloadManager.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/social/SocialUserServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

std::string text(std::string_view key) { return translate("auth", key); }
AuthServiceApi& auth() { return getService<AuthServiceApi>(); }

// A question with a button for each answer, which says what happens next. Closing the modal means that the player has
// changed their mind.
class Question {
public:
    enum class Buttons { BelowEachOther, SideBySide };
    Question(std::string title, std::string message, Buttons buttons = Buttons::BelowEachOther)
        : modal(std::make_shared<GenericModalData>(std::move(title), std::move(message), true,
                                                   SoundClipTypes::popupEnter, buttons == Buttons::BelowEachOther)) {}
    // The id of a button is its index in answers: the second button gets "1", and follow turns
    // that back into answers[1]. The modal's own action stays empty, since the answer is carried
    // out there.
    Question& button(std::string label, std::function<void()> then, ButtonType type = ButtonType::NONE) {
        const std::string id = std::to_string(answers.size());
        modal->addButton(id, std::move(label), GenericButtonData::Action(), type);
        answers.push_back(std::move(then));
        return *this;
    }
    void ask() { follow(UIManager::instance()->openGenericPopup(modal)); }
    Promise<> askOver(UIView& screen) {  // a player who has not asked for it: see openOver
        // The promise has to exist before the modal opens, because follow listens to it and the
        // modal data hands it on.
        modal->alertPromise.emplace();
        follow(*modal->alertPromise);
        return openOver(screen, genericModal, modal);
    }

private:
    // The callback holds a copy of answers, as a Question is often a temporary that ends right
    // after asking. Buttons must therefore be added before this point. No value means that the
    // modal was closed, and then nothing runs.
    void follow(const UIManager::Answer& chosen) {
        chosen.then(detached([answers = answers](const std::optional<std::string>& answer) {
            if (answer) answers.at(std::size_t(std::stoi(*answer)))();
        }));
    }
    std::shared_ptr<GenericModalData> modal;
    // In step with the modal's buttons; a different order would run the wrong answer.
    std::vector<std::function<void()>> answers;
};

void tell(const std::string& title, const std::string& message) {
    UIManager::instance()->openGenericPopup(title, message);
}
void alert(std::string_view key) { tell(translate("common", "alert"), text(key)); }

void signOut() { auth().logout(AfterLogout::StartAnew); }

bool isFacebookOffered() { return getService<FacebookServiceApi>().isOffered(); }
std::string facebookLabel() { return text("sign-in-with") + " " + text("fb-radioButton"); }

// Reports the visit as coming from the settings. Callers that use openPhoneModal directly leave no
// such event.
void openPhoneModalFromSettings(PhoneFor purpose) {
    AnalyticsUtils::post(
        "enter-menu",
        {{"MENU", "settings"}, {"WHAT", purpose == PhoneFor::Recovery ? "ACCOUNT_RECOVER" : "ACCOUNT_SECURE"}});
    AccountManagementController::openPhoneModal(purpose);
}

void tellLinkFailed(SNID network) {
    tell(inCapitals(translate("common", "error")),
         text(network == SNID::FACEBOOK ? "failedToRetrieveFBInfo" : "failedToRetrieveAppleInfo"));
}

}

// The three flags are a snapshot. A later change of the sign-in does not reach this object or the
// copies in its callbacks, so a new object is needed for a new look. The verification status must
// already be there, as it is read without a check.
AccountManagementController::AccountManagementController()
    : isLoggedIntoFacebook(auth().getActiveNetworkId() == SNID::FACEBOOK),
      isLoggedIntoApple(auth().getActiveNetworkId() == SNID::APPLE),
      isSecuredViaPhone(auth().getUserAccountVerificationStatus()->isVerified()) {}

// A network goes before a phone number: an account with both is described by its network.
const char* AccountManagementController::howItIsSecured() const {
    if (isLoggedIntoApple) return "accountManagement.secureApple.body";
    if (isLoggedIntoFacebook) return "accountManagement.secureFacebook.body";
    return isSecuredViaPhone ? "accountManagement.secureGuest.body" : "accountManagement.secureAccount.body-v2";
}

// The buttons depend on the snapshot. A guest with a phone number, on the first account and with
// Facebook on offer, gets three: change, sign out and unlink. Without the number it is secure,
// find by phone and sign out. An account linked to Facebook gets only the last of these.
void AccountManagementController::doAccountManagement() const {
    Question question(text("accountManagement.secureAccount.title-v2"), text(howItIsSecured()));
    // The callbacks take this copy and not the pointer, since the usual caller makes a temporary
    // object.
    const AccountManagementController self = *this;
    if (isGuest() && !isSecuredViaPhone) {
        question.button(translate("settings", "secured-button"), [self] { self.openSecurePopup(); });
        question.button(text("phone"), [self] { self.findAnotherAccount(); });
    } else if (canChangeAccount() && isFacebookOffered()) {
        question.button(text("switch-accounts-v4"), [self] { self.openChangePopup(); });
    }
    // On the first account already, there is nowhere to go back to.
    if (isGuest() && !getService<GuestServiceApi>().isFirstAccount())
        question.button(text("first-account"), [self] { self.goToFirstAccount(); });
    question.button(text("switch-accounts-v3"), signOut);
    if (isGuest() && isSecuredViaPhone) question.button(text("unlink-phone-title"), [self] { self.openUnlinkPopup(); });
    question.ask();
}

void AccountManagementController::openSecurePopup() const {
    if (!isFacebookOffered()) return openPhoneModalFromSettings(PhoneFor::Verification);  // there is no choice to make
    Question question(translate("settings", "unsecured-v2"), text("unsecured-profile-body"));
    question.button(
        facebookLabel(), [self = *this] { self.connectToNetwork(SNID::FACEBOOK); }, ButtonType::FACEBOOK);
    question.button(text("phone-unsecured"), [] { openPhoneModalFromSettings(PhoneFor::Verification); });
    question.ask();
}

void AccountManagementController::openChangePopup() const {
    Question question(text("switch-accounts-v4"), text("change-primary-body"));
    question.button(
        facebookLabel(), [self = *this] { self.connectToNetwork(SNID::FACEBOOK); }, ButtonType::FACEBOOK);
    question.ask();
}

void AccountManagementController::openPhoneModal(PhoneFor purpose) {
    const bool isRecovery = purpose == PhoneFor::Recovery;
    auto& status = auth().getUserAccountVerificationStatus();
    // Each purpose asks only about its own code. A code sent for recovery does not bring somebody
    // who wants to verify a number to the modal for entering it; they start with the number.
    const bool isCodeOut = isRecovery ? status->requiresRecoveryCompleteAccountVerification()
                                      : status->requiresCompleteAccountVerification();
    openWindow(isCodeOut ? completeAccountVerification : startAccountVerification,
               {.status = status, .recoverAccount = isRecovery});
}

Promise<> AccountManagementController::openFacebookModal() {
    // The window gets the same promise that the caller receives, which is how the caller learns
    // that it has closed.
    const Promise<> closed;
    openWindow(fbConnectModal, {closed});
    return closed;
}

void AccountManagementController::openUnlinkPopup() const {
    auto unlink = [] {
        lockedWhile("UNVERIFY_LOCK", auth().unverifyAccount())
            .then([](const AccountVerificationPointer& status) {
                // A request that succeeds can still carry a refusal, so the status decides. Only
                // NOT_VERIFIED means that the number is gone; other codes are explained to the
                // player, and a failed request ends in catchError.
                if (status->statusCode == AccountVerificationCode::NOT_VERIFIED)
                    ReloadManager::reloadNextFrame("Reloading due to account unverification");
                else
                    tellVerificationFailed(status.get());
            })
            .catchError([] { alert("unlink-phone-body-failed"); });
    };
    // The number may be the only way back to the account, so "No" comes first and has the flag.
    Question(text("unlink-phone-title"), text("unlink-phone-body-v2"))
        .button(translate("common", "no"), [] {})
        .button(translate("common", "yes"), unlink)
        .ask();
}

void AccountManagementController::findAnotherAccount() const {
    leaveFor([] { openPhoneModalFromSettings(PhoneFor::Recovery); });
}

// An account that nothing secures stays within reach only if it is the first one of this device.
void AccountManagementController::leaveFor(std::function<void()> another) const {
    // A phone number or a network leads back to the account, so there is nothing to warn about and
    // the step runs at once.
    if (isSecuredViaPhone || !isGuest()) return another();
    // The first account can be reached again through goToFirstAccount, so its text is a different
    // one from that for an account that would be lost.
    const bool isFirst = getService<GuestServiceApi>().isFirstAccount();
    Question(translate("settings", "unsecured-v2"), text(isFirst ? "leave-first-account" : "leave-for-good"))
        .button(translate("settings", "secured-button"), [self = *this] { self.openSecurePopup(); })
        .button(text("leave-anyway"), std::move(another))
        .ask();
}

void AccountManagementController::goToFirstAccount() const {
    leaveFor([] {
        // The credentials are reset before the reload, which would otherwise start with the
        // present account again.
        getService<GuestServiceApi>().resetGuestCredentials();
        ReloadManager::reloadNextFrame("Back to the first account of this device");
    });
}

// --- linking

void AccountManagementController::connectToNetwork(SNID network) const {
    // The check shows its own error, so nothing is left to do here.
    if (network == SNID::APPLE && LoginController::showErrorIfAppleSigninNotSupported()) return;
    // The lock covers only the fetching of the network's user. While the player thinks about the
    // question nothing is locked, and confirmLink takes the same key again for the linking itself.
    lockedWhile(LoginManager::loginLockKey, auth().getNetworkUserInfo(network))
        .then(UIManager::placeOfPlayer(),
              [self = *this, network](const NetworkUserInfo& info) {
                  // Available means that no account uses this identity yet. If one does, linking
                  // is impossible, and the player can only sign out to change over or close the
                  // question.
                  if (info.networkIdentityAvailable) return self.confirmLink(network, info);
                  Question(text("FB-account-already-exists-title"),
                           text(network == SNID::FACEBOOK ? "facebook-account-already-exists-body"
                                                          : "apple-account-already-exists-body"))
                      .button(text("switch-accounts-v2"), signOut)
                      .ask();
              })
        .catchError(detached([network](const Failure& failure) {
            // A NonFatalException ends the attempt without a message; other failures are told.
            if (!failure.as<NonFatalException>()) tellLinkFailed(network);
        }));
}

// Takes over the network's name and picture and drops the cached social entry, which would still
// show the old ones. Without a user that part is skipped, but the reload happens in either case.
static void finishLink(SNID network, const NetworkUserInfo& info) {
    if (auto user = getService<UserServiceApi>().getUser()) {
        user->username = info.fullName;
        user->profilePicURL = info.imageUrl;
        getService<SocialUserServiceApi>().invalidateSocialUserInfo(user->id);
        AnalyticsUtils::post("first-facebook-login");
    }
    ReloadManager::reloadNextFrame("Upgraded guest account to " + std::string(enumText(network)));
}

void AccountManagementController::confirmLink(SNID network, const NetworkUserInfo& info) const {
    const bool isFacebook = network == SNID::FACEBOOK;
    // Both values are captured as copies: info is a reference that need not last until the player
    // answers.
    auto link = [network, info] {
        lockedWhile(LoginManager::loginLockKey, auth().connectToNetwork({network, info.socialId}))
            .then(detached([network, info] { finishLink(network, info); }))
            .catchError(detached([network](const Failure&) { tellLinkFailed(network); }));
    };
    // Nothing is linked on this path. The guest account stays as it is, and the player signs in
    // from the start.
    auto signInAfresh = [] {
        AnalyticsUtils::post("first-facebook-login");
        signOut();
    };
    Question(
        text(isFacebook ? "linkExistingAccountConfirmation-title-v2" : "linkExistingAppleAccountConfirmation-title"),
        text(isFacebook ? "linkExistingAccountConfirmation-body-v2" : "linkExistingAppleAccountConfirmation-body"))
        .button(text("linkExistingAccountConfirmation.button.createNew-v2"), signInAfresh)
        .button(text("linkExistingAccountConfirmation.button.linkExisting-v2"), link)
        .ask();
}

// --- deletion

static constexpr const char* deleteLockKey = "ACCOUNT_DELETE_LOCK";

// Only builds the question; the caller chooses between ask and askOver. If the status has no
// scheduled time, the present day is shown.
static Question deletionNotice(const UserDeletionStatus& status) {
    const bool isWithApple = auth().getActiveNetworkId() == SNID::APPLE;
    return Question(
               text("delete-account.complete.title"),
               translate("auth", isWithApple ? "delete-account.complete.body-apple" : "delete-account.complete.body",
                         {{"date", shortDate(status.scheduledTime.value_or(TimeUtil::now()))}}),
               Question::Buttons::SideBySide)
        .button(text("delete-account.complete.cancel-button"), AccountManagementController::keepAccount)
        .button(translate("common", "ok"), [] {});
}

void AccountManagementController::doDeleteAccount() const {
    lockedWhile("ACCOUNT_DELETE_STATUS_LOCK", getService<DeletionServiceApi>().getUserDeletionStatus())
        .then(UIManager::placeOfPlayer(),
              [self = *this](const UserDeletionStatus& status) {
                  // A request already exists, so the player hears the date and may cancel, and is
                  // not asked for a second confirmation.
                  if (status.state != DeletionState::NONE) return deletionNotice(status).ask();
                  using Asked = ConfirmAccountDeleteLoadData;
                  const Asked question{.bodyText = text("delete-account.confirm.body")};
                  // Listens before the window opens, so no answer can be missed. Only
                  // ConfirmedDelete goes on; other resolutions leave the account untouched.
                  question.resolutionPromise.then(detached([self](const Asked::ResolutionData& answer) {
                      if (answer.resolution == Asked::Resolution::ConfirmedDelete) self.requestDeletion();
                  }));
                  openWindow(confirmAccountDeleteModal, question);
              })
        .catchError(tellFailure);
}

void AccountManagementController::requestDeletion() const {
    // On success doDeleteAccount runs again and fetches the status anew. It now finds the request
    // and shows the notice with its date, so the date need not come from this answer.
    lockedWhile(deleteLockKey, getService<DeletionServiceApi>().requestUserDeletion())
        .then(detached([self = *this] { self.doDeleteAccount(); }))  // which tells when it happens
        .catchError(detached([](const Failure& failure) {
            CrashManager::logNonFatalHandledException(failure);
            alert("delete-account.fail");
        }));
}

void AccountManagementController::keepAccount() {
    // Shares its lock key with requestDeletion, as both change the same request.
    lockedWhile(deleteLockKey, getService<DeletionServiceApi>().cancelUserDeletionRequest())
        .then([] { tell(text("delete-account.cancelled.title"), text("delete-account.cancelled.body")); })
        .catchError(tellFailure);
}

std::function<Promise<>(UIView&)> AccountManagementController::reminderOfDeletion() {
    // The flag starts as false and is shared, so copies of the returned function count as one
    // reminder. It is also set when no deletion is planned, which means that the status is asked
    // for only until one call succeeds. If the request fails, the flag stays false and the next
    // call tries again.
    return [isTold = std::make_shared<bool>()](UIView& home) {
        if (*isTold) return Promise<>::resolved();
        return getService<DeletionServiceApi>()
            .getUserDeletionStatus()
            .then(&home,
                  [&home](const UserDeletionStatus& status) {
                      return status.state == DeletionState::NONE ? Promise<>::resolved()
                                                                 : deletionNotice(status).askOver(home);
                  })
            .then(detached([isTold] { *isTold = true; }));  // who leaves home before that is told the next time
    };
}
}
