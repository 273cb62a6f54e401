/*
 * Implements the two modals declared in the header, and a component whose button starts linking
 * the account. Each modal takes its load data in beginLoad() and answers through a promise in
 * closed(), so every way of closing that reaches closed() gives the opener an answer. The deletion
 * modal only collects the player's decision; deleting is left to whoever holds the promise.
 */
#include "account/screens/AccountModals.h"

#include "account/AccountManagementController.h"
#include "core/text/Translation.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

// Stands on a part of the interface that offers to link the account with the social network.
class FacebookConnectController : public Component {
public:
    void connectToFacebook() { AccountManagementController().connectToNetwork(SNID::FACEBOOK); }
    void created() override {
        fbConnectButton->onClick.subscribe(this, [this] { connectToFacebook(); });
    }
    static void describe(Fields<FacebookConnectController>& f) {
        f("fbConnectButton", &FacebookConnectController::fbConnectButton);
    }

private:
    Ref<Button> fbConnectButton;
};
const ComponentClass<FacebookConnectController> facebookConnectControllerClass("FacebookConnectController");

class FBConnectModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Without load data the default stays, which has no promise, and closing then reports
        // nothing.
        if (auto* given = data.as<FBConnectLoadData>()) loadData = *given;
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void closed() override {
        // Taking the promise out of loadData first means that a second closed() finds none and
        // cannot resolve it again.
        if (auto promise = std::exchange(loadData.onClosePromise, {})) promise->resolve();
    }
    static void describe(Fields<FBConnectModalController>& f) { f.inherit<UIScreen>(); }

private:
    FBConnectLoadData loadData;
};
const ComponentClass<FBConnectModalController> fbConnectModalControllerClass("FBConnectModalController");

// Gathers the answer in currentResolution while the modal is open and hands it over once, in
// closed(). The buttons never touch the promise themselves.
class ConfirmAccountDeleteModalController : public UIScreen {
public:
    using LoadData = ConfirmAccountDeleteLoadData;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (auto* question = data.as<LoadData>()) {
            resolutionPromise = question->resolutionPromise;
            const bool hasTitle = !question->titleText.empty();
            // An empty titleText selects the translated standard title, while bodyText is shown as
            // given, even when empty.
            titleText->setText(hasTitle ? question->titleText : translate("auth", "delete-account.confirm.title"));
            bodyText->setText(question->bodyText);
            inputBox->node().setActive(question->showInputBox);
        }
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void closed() override {
        // If no button was pressed, currentResolution still has its initial Canceled, so closing
        // the modal in another way never counts as consent.
        if (auto promise = std::exchange(resolutionPromise, {})) promise->resolve(currentResolution);
    }

    // Does not confirm anything yet: it reveals the input box, which beginLoad() hides unless
    // showInputBox is set.
    void onContinueBtn() { inputBox->node().setActive(true); }
    void onCancelBtn() { end(LoadData::Resolution::Canceled); }
    void onConfirmDeleteBtn() { end(LoadData::Resolution::ConfirmedDelete); }
    void onConfirmInputChanged(const std::string& text) { currentResolution.enteredEmail = text; }
    static void describe(Fields<ConfirmAccountDeleteModalController>& f) {
        using M = ConfirmAccountDeleteModalController;
        f.inherit<UIScreen>();
        f("titleText", &M::titleText);
        f("bodyText", &M::bodyText);
        f("inputBox", &M::inputBox);
        f.method("onContinueBtn", &M::onContinueBtn);
        f.method("onCancelBtn", &M::onCancelBtn);
        f.method("onConfirmDeleteBtn", &M::onConfirmDeleteBtn);
        f.method("onConfirmInputChanged", &M::onConfirmInputChanged);
    }

private:
    // The resolution must be stored before dismiss(), because closed() sends whatever
    // currentResolution holds at that moment.
    void end(LoadData::Resolution resolution) {
        currentResolution.resolution = resolution;
        dismiss();
    }

    Ref<Label> titleText, bodyText;
    Ref<Element> inputBox;
    std::optional<Promise<LoadData::ResolutionData>> resolutionPromise;
    LoadData::ResolutionData currentResolution;
};
const ComponentClass<ConfirmAccountDeleteModalController> confirmAccountDeleteModalClass(
    "ConfirmAccountDeleteModalController");

const ViewExample confirmAccountDeleteExample(confirmAccountDeleteModal, [] {
    return ViewData(ConfirmAccountDeleteLoadData{.bodyText = translate("auth", "delete-account.confirm.body")});
});

}

}
