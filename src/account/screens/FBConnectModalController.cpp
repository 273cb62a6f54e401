/*
 * Holds two components for linking the account with Facebook: one passes clicks on its button to
 * AccountManagementController, the other is a modal that tells its opener when it has closed. The
 * modal's promise carries no value, so it says that the window is gone, not whether an account was
 * linked.
 */
#include "account/screens/FBConnectModalController.h"

#include "account/AccountManagementController.h"

namespace Game {

namespace {
const ComponentClass<FacebookConnectController> facebookConnectControllerClass("FacebookConnectController");
const ComponentClass<FBConnectModalController> fbConnectModalControllerClass("FBConnectModalController");
}

void FacebookConnectController::describe(Fields<FacebookConnectController>& f) {
    f("fbConnectButton", &FacebookConnectController::fbConnectButton);
}
void FacebookConnectController::created() {
    fbConnectButton->onClick.subscribe(this, [this] { connectToFacebook(); });
}
void FacebookConnectController::connectToFacebook() { AccountManagementController().connectToNetwork(SNID::FACEBOOK); }

void FBConnectModalController::describe(Fields<FBConnectModalController>& f) { f.inherit<UIScreen>(); }
void FBConnectModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    if (auto* given = data.as<LoadData>()) loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}
void FBConnectModalController::closed() {
    // Taking the promise out first makes it resolve once at most; an opener may also have given
    // none.
    if (auto promise = std::exchange(loadData.onClosePromise, {})) promise->resolve();
}

}
