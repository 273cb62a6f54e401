#include "account/screens/CompleteAccountValidationModalController.h"

#include "account/AuthServiceApi.h"
#include "app/ReloadManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "net/PeriodicPing.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {
using CompleteModal = CompleteAccountValidationModalController;
const ComponentClass<CompleteModal> completeAccountValidationClass("CompleteAccountValidationModalController");

const ViewExample completeAccountValidationExample(completeAccountVerification, [] {
    auto status = std::make_shared<AccountVerificationStatus>();
    status->countryCode = "+44", status->phoneNumber = "20 7946 0000";
    status->expireTime = TimeUtil::now() + std::chrono::minutes(8);
    return ViewData(AccountValidationData{.status = status});
});

constexpr std::size_t codeLength = 6;

std::string codeText(const std::string& key, const Replacements& replacements = {}) {
    return translate("auth", "verification." + key, replacements);
}
}

void CompleteAccountValidationModalController::describe(Fields<CompleteAccountValidationModalController>& f) {
    f.inherit<UIScreen>();
    f("codeInputField", &CompleteModal::codeInputField);
    f("submitInstructions", &CompleteModal::submitInstructions);
    f("phoneNumberSentTo", &CompleteModal::phoneNumberSentTo);
    f("newNumberCountdown", &CompleteModal::newNumberCountdown);
    f("submitBtn", &CompleteModal::submitBtn);
    f("noCodeReceivedBtn", &CompleteModal::noCodeReceivedBtn);
    f("enterNewNumberBtn", &CompleteModal::enterNewNumberBtn);
    f("codeSentToTransform", &CompleteModal::codeSentToTransform);
    f("sentTo", &CompleteModal::sentTo);
    f.method("onSubmitClicked", &CompleteModal::onSubmitClicked);
    f.method("onResendCodeClicked", &CompleteModal::onResendCodeClicked);
    f.method("onNoCodeReceivedClicked", &CompleteModal::onNoCodeReceivedClicked);
    f.method("onEnterNewNumberClicked", &CompleteModal::onEnterNewNumberClicked);
}

void CompleteAccountValidationModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                         const ViewData& restoreState) {
    auto* given = data.as<LoadData>();
    if (!given) return loadPromise.reject(std::invalid_argument("no code is awaited"));
    loadData = *given;
    submitBtn->setInteractable(false);
    codeInputField->onValueChanged.subscribe(
        this, [this](const std::string& text) { submitBtn->setInteractable(text.size() == codeLength); });
    submitInstructions->setText(codeText(loadData.recoverAccount ? "recover-instructions" : "verify-instructions"));
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { showWhenNumberMayChange(); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void CompleteAccountValidationModalController::onSubmitClicked() {
    auto& auth = getService<AuthServiceApi>();
    const std::string code = codeInputField->text();
    lockedWhile(lockKey, loadData.recoverAccount ? auth.completeRecovery(code) : auth.completeVerification(code))
        .then(this, [this](const AccountVerificationPointer& status) { handleCompleted(*status); })
        .catchError(this, [] { tellVerificationFailed(); });
}

void CompleteAccountValidationModalController::handleCompleted(const AccountVerificationStatus& status) {
    if (status.statusCode != AccountVerificationCode::VERIFIED) return tellVerificationFailed(&status);
    UIManager::instance()
        ->openGenericPopup(codeText("success-title"),
                           codeText(loadData.recoverAccount ? "success-recover" : "success-verify"))
        .then(this, [this](const std::optional<std::string>&) { finish(); });  // however the player closed it
}

void CompleteAccountValidationModalController::finish() {
    if (loadData.recoverAccount) ReloadManager::reloadNextFrame("Reloading due to account recovery");
    if (auto promise = std::exchange(loadData.promise, {})) promise->resolve();
    dismiss();
}

void CompleteAccountValidationModalController::onResendCodeClicked() {
    lockedWhile(lockKey, loadData.sendCode(loadData.status->countryCode, loadData.status->phoneNumber))
        .then(this,
              [this](const AccountVerificationPointer& status) {
                  if (status->wasCodeSent()) {
                      UIManager::instance()->openGenericPopup(codeText("resent-title"), codeText("resent-body"));
                      return;
                  }
                  tellVerificationFailed(status.get());
                  codeSentToTransform->node().setActive(false);
                  noCodeReceivedBtn->node().setActive(true);
              })
        .catchError(this, [] { tellVerificationFailed(); });
}

void CompleteAccountValidationModalController::onNoCodeReceivedClicked() {
    const AccountVerificationStatus& status = *loadData.status;
    noCodeReceivedBtn->node().setActive(false);
    codeSentToTransform->node().setActive(true);
    sentTo->node().setActive(!status.phoneNumber.empty());  // unknown if the game was restarted during a recovery
    phoneNumberSentTo->setText((status.countryCode.empty() ? "" : "(" + status.countryCode + ") ") +
                               status.phoneNumber);
    showWhenNumberMayChange();
}

// Only once the code for this one has expired.
void CompleteAccountValidationModalController::showWhenNumberMayChange() {
    const Duration left = loadData.status->expireTime - TimeUtil::now();
    const auto seconds = std::chrono::floor<std::chrono::seconds>(left).count();
    const bool isOver = seconds < 1;
    enterNewNumberBtn->node().setActive(isOver);
    newNumberCountdown->node().setActive(!isOver);
    if (!isOver) newNumberCountdown->setText(codeText("wrong-number", {{"time", std::to_string(seconds / 60 + 1)}}));
}

void CompleteAccountValidationModalController::onEnterNewNumberClicked() {
    openWindow(startAccountVerification, loadData).then(this, [this](const Ref<UIView>&) { dismiss(); });
}

}
