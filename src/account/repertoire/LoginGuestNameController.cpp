#include "account/repertoire/LoginGuestNameController.h"

#include "account/AccountManagementController.h"
#include "account/AuthServiceApi.h"
#include "account/UserNameController.h"
#include "core/Failures.h"
#include "features/social/FriendWindows.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<LoginGuestNameController> loginGuestNameControllerClass("LoginGuestNameController");
}

void LoginGuestNameController::describe(Fields<LoginGuestNameController>& f) {
    f.inherit<UIScreen>();
    f("inputField", &LoginGuestNameController::inputField);
    f.method("submit", &LoginGuestNameController::submit);
    f.method("cancel", &LoginGuestNameController::cancel);
    f.method("recoverAccountClicked", &LoginGuestNameController::recoverAccountClicked);
    f.method("onChangeImageButton", &LoginGuestNameController::onChangeImageButton);
}

void LoginGuestNameController::created() {
    UIScreen::created();
    UserNameController::keepToAllowedCharacters(*inputField, this);
}

void LoginGuestNameController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    if (auto* promise = data.as<Promise<>>()) setNamePromise = *promise;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void LoginGuestNameController::submit() {
    UserNameController::confirmAndSaveName(inputField->text(), {}, [promise = setNamePromise] {
        if (promise) promise->resolve();
    });
}

void LoginGuestNameController::cancel() { dismiss(); }

// Also called for the back key, and when another screen takes over.
void LoginGuestNameController::closed() {
    if (setNamePromise) setNamePromise->rejectIfPending(NonFatalException("cancelled"));
}

void LoginGuestNameController::recoverAccountClicked() {
    AccountManagementController::openPhoneModal(PhoneFor::Recovery);
}

void LoginGuestNameController::onChangeImageButton() { openWindow(setProfilePicModal); }

}
