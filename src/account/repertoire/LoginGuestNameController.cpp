/*
 * Shows the screen where a guest types a name, and reports the outcome through an optional
 * promise. beginLoad() stores the promise, submit() resolves it once the name is saved, and
 * closed() rejects it if it is still pending. It registers its class under a name, with its field
 * and button methods listed in describe().
 */
#include "account/AccountManagementController.h"
#include "account/AuthServiceApi.h"
#include "account/UserNameController.h"
#include "core/Failures.h"
#include "engine/interface/TextField.h"
#include "features/social/FriendWindows.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

// Asks a guest for a name. It is opened with a promise, which is rejected if the guest gives none.
class LoginGuestNameController : public UIScreen {
public:
    void created() override {
        UIScreen::created();
        UserNameController::keepToAllowedCharacters(*inputField, this);
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // The promise is optional: opened with other data, the screen works the same and reports
        // to nobody.
        if (auto* promise = data.as<Promise<>>()) setNamePromise = *promise;
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void submit() {
        // The lambda holds its own copy of the promise and not `this`, so the answer can arrive
        // after the screen is gone.
        UserNameController::confirmAndSaveName(inputField->text(), {}, [promise = setNamePromise] {
            if (promise) promise->resolve();
        });
    }

    void cancel() { dismiss(); }

    // Also called for the back key, and when another screen takes over.
    void closed() override {
        // A saved name may have settled the promise before the screen closes, so only a pending
        // one is rejected.
        if (setNamePromise) setNamePromise->rejectIfPending(NonFatalException("cancelled"));
    }

    void recoverAccountClicked() { AccountManagementController::openPhoneModal(PhoneFor::Recovery); }

    void onChangeImageButton() { openWindow(setProfilePicModal); }

    static void describe(Fields<LoginGuestNameController>& f) {
        f.inherit<UIScreen>();
        f("inputField", &LoginGuestNameController::inputField);
        f.method("submit", &LoginGuestNameController::submit);
        f.method("cancel", &LoginGuestNameController::cancel);
        f.method("recoverAccountClicked", &LoginGuestNameController::recoverAccountClicked);
        f.method("onChangeImageButton", &LoginGuestNameController::onChangeImageButton);
    }

private:
    Ref<TextField> inputField;
    std::optional<Promise<>> setNamePromise;
};
const ComponentClass<LoginGuestNameController> loginGuestNameControllerClass("LoginGuestNameController");

}

}
