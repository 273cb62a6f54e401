#include "ui/modals/NotificationController.h"

#include "ui/views/UILayer.h"

namespace Game {

namespace {
const ComponentClass<NotificationController> notificationControllerClass("NotificationController");

void fillOrHide(const Ref<Label>& label, const std::optional<std::string>& text) {
    if (!label) return;
    label->node().setActive(text && !text->empty());
    if (text) label->setText(*text);
}
}

void NotificationController::describe(Fields<NotificationController>& f) {
    f.inherit<UIScreen>();
    f.optional("titleText", &NotificationController::titleText);
    f.optional("messageText", &NotificationController::messageText);
}

void NotificationController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    modalData = data.shared<LoadData>();
    if (modalData) {
        fillOrHide(titleText, modalData->title);
        fillOrHide(messageText, modalData->message);
        if (modalData->delaySeconds > 0) {
            loadState = LoadState::LOADING;
            startRoutine(beginLoadLater(loadPromise, data, restoreState));
            return;
        }
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

Routine NotificationController::beginLoadLater(ViewPromise loadPromise, ViewData data, ViewData restoreState) {
    co_await waitReal(Seconds(modalData->delaySeconds));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void NotificationController::didShow() {
    UIScreen::didShow();
    if (modalData) showForStepper = startRoutine(dismissAfterTimeout());
}

Routine NotificationController::dismissAfterTimeout() {
    co_await wait(Seconds(modalData->showForSeconds));
    dismiss();
}

void NotificationController::dismiss() {
    if (!showForStepper) return;
    if (layer) layer->unloadAndHideView(this, false);
    cleanup();
}

void NotificationController::cleanup() {
    if (showForStepper) stopRoutine(std::exchange(showForStepper, 0));
}

void NotificationController::afterUnload() {
    cleanup();
    UIScreen::afterUnload();
}

void NotificationController::didHide() {
    UIScreen::didHide();
    answer();
}

// Who waits for it to hide goes on also when it ends otherwise.
void NotificationController::destroyed() {
    cleanup();
    answer();
    UIScreen::destroyed();
}

void NotificationController::answer() {
    if (modalData && modalData->hidePromise) modalData->hidePromise->resolveIfPending();
}

}
