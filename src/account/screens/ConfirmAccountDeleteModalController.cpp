/*
 * Fills the question from its load data and hands the player's answer back through a promise. The
 * cancel and confirm handlers do not resolve it themselves: they record a resolution and dismiss
 * the screen, and closed() delivers what was recorded. A closing that touches neither button
 * therefore answers too, with the default Canceled.
 */
#include "account/screens/ConfirmAccountDeleteModalController.h"

#include "core/text/Translation.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {
using Modal = ConfirmAccountDeleteModalController;
const ComponentClass<Modal> confirmAccountDeleteModalClass("ConfirmAccountDeleteModalController");

// Gives only the body text, so the example shows the usual title and starts with the input box
// hidden.
const ViewExample confirmAccountDeleteExample(confirmAccountDeleteModal, [] {
    return ViewData(Modal::LoadData{.bodyText = translate("auth", "delete-account.confirm.body")});
});
}

void ConfirmAccountDeleteModalController::describe(Fields<ConfirmAccountDeleteModalController>& f) {
    f.inherit<UIScreen>();
    f("titleText", &Modal::titleText);
    f("bodyText", &Modal::bodyText);
    f("inputBox", &Modal::inputBox);
    f.method("onContinueBtn", &Modal::onContinueBtn);
    f.method("onCancelBtn", &Modal::onCancelBtn);
    f.method("onConfirmDeleteBtn", &Modal::onConfirmDeleteBtn);
    f.method("onConfirmInputChanged", &Modal::onConfirmInputChanged);
}

void ConfirmAccountDeleteModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                    const ViewData& restoreState) {
    // With data of another type the texts stay as they are and there is no promise to resolve
    // later.
    if (auto* question = data.as<LoadData>()) {
        resolutionPromise = question->resolutionPromise;
        const bool hasTitle = !question->titleText.empty();
        titleText->setText(hasTitle ? question->titleText : translate("auth", "delete-account.confirm.title"));
        bodyText->setText(question->bodyText);
        inputBox->node().setActive(question->showInputBox);
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// Does not close the modal: it reveals the box that showInputBox = false had kept hidden.
void ConfirmAccountDeleteModalController::onContinueBtn() { inputBox->node().setActive(true); }
void ConfirmAccountDeleteModalController::onCancelBtn() {
    currentResolution.resolution = Resolution::Canceled;
    dismiss();
}
void ConfirmAccountDeleteModalController::onConfirmDeleteBtn() {
    currentResolution.resolution = Resolution::ConfirmedDelete;
    dismiss();
}

void ConfirmAccountDeleteModalController::closed() {
    // The member is emptied before the promise resolves, so a second call finds nothing and the
    // answer is given once at most.
    if (auto promise = std::exchange(resolutionPromise, {})) promise->resolve(currentResolution);
}

}
