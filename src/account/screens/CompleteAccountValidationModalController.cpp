/*
 * Runs the last step of verifying or recovering an account by phone: the player enters the code,
 * asks for another one, or goes back to change the number. loadData, copied in beginLoad(), steers
 * it all: recoverAccount picks the texts and the service call, status supplies number and expiry,
 * and promise is resolved after success. Submitting leads through handleCompleted() to a popup and
 * then finish(), while failures leave the modal open for another try. A periodic ping keeps the
 * countdown to a new number up to date.
 */
#include "account/AccountVerification.h"
#include "account/AuthServiceApi.h"
#include "app/ReloadManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/TextField.h"
#include "net/PeriodicPing.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

// Compared with text.size(), which counts bytes, so it fits codes of single-byte characters such
// as digits.
constexpr std::size_t codeLength = 6;

std::string codeText(const std::string& key, const Replacements& replacements = {}) {
    return translate("auth", "verification." + key, replacements);
}

// The modal in which the player enters the code that came to their phone.
class CompleteAccountValidationModalController : public UIScreen {
public:
    using LoadData = AccountValidationData;
    // Submitting and resending share this key for their input lock.
    static constexpr const char* lockKey = "COMPLETE_VALIDATION_MODAL_INPUT_LOCK";

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        auto* given = data.as<LoadData>();
        // The other methods dereference loadData.status, so the modal refuses to load without
        // data; the base class is then not called at all.
        if (!given) return loadPromise.reject(std::invalid_argument("no code is awaited"));
        loadData = *given;
        // The field starts without a code, and the button follows each change from here on:
        // "12345" leaves it disabled, "123456" enables it, and a seventh character disables it
        // again.
        submitBtn->setInteractable(false);
        codeInputField->onValueChanged.subscribe(
            this, [this](const std::string& text) { submitBtn->setInteractable(text.size() == codeLength); });
        submitInstructions->setText(codeText(loadData.recoverAccount ? "recover-instructions" : "verify-instructions"));
        // The expiry passes without any action by the player, so the ping is what swaps the
        // countdown for the button while the modal stays open.
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { showWhenNumberMayChange(); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void didShow() override { UIScreen::didShow(), codeInputField->focus(); }

    void onSubmitClicked() {
        auto& auth = getService<AuthServiceApi>();
        const std::string code = codeInputField->text();
        // Both calls deliver a status, and a delivered status is not yet a success:
        // handleCompleted() checks its code. catchError covers the calls that fail outright.
        lockedWhile(lockKey, loadData.recoverAccount ? auth.completeRecovery(code) : auth.completeVerification(code))
            .then(this, [this](const AccountVerificationPointer& status) { handleCompleted(*status); })
            .catchError(this, [this] { handleFailure(); });
    }

    // Sends to the number in loadData.status, not to one entered here. An answer can arrive and
    // still say that no code was sent, which is why wasCodeSent() is checked.
    void onResendCodeClicked() {
        lockedWhile(lockKey, loadData.sendCode(loadData.status->countryCode, loadData.status->phoneNumber))
            .then(this,
                  [this](const AccountVerificationPointer& status) {
                      if (status->wasCodeSent()) {
                          UIManager::instance()->openGenericPopup(codeText("resent-title"), codeText("resent-body"));
                          return;
                      }
                      tellVerificationFailed(status.get());
                      // Undoes what onNoCodeReceivedClicked() did, so the player is back at the
                      // button that opens this part.
                      codeSentToTransform->node().setActive(false);
                      noCodeReceivedBtn->node().setActive(true);
                  })
            .catchError(this, [] { tellVerificationFailed(); });
    }

    // Swaps the button for the part that shows where the code went and what else can be done.
    void onNoCodeReceivedClicked() {
        const AccountVerificationStatus& status = *loadData.status;
        noCodeReceivedBtn->node().setActive(false);
        codeSentToTransform->node().setActive(true);
        sentTo->node().setActive(!status.phoneNumber.empty());  // unknown if the game was restarted during a recovery
        // "+44" and "20 7946 0000" give "(+44) 20 7946 0000"; without a country code the number
        // stands alone, without empty brackets.
        phoneNumberSentTo->setText((status.countryCode.empty() ? "" : "(" + status.countryCode + ") ") +
                                   status.phoneNumber);
        // Called directly so that the countdown is right at once and not only after the next ping.
        showWhenNumberMayChange();
    }

    void onEnterNewNumberClicked() {
        // This modal is dismissed only after the other window has been delivered, so a failed
        // opening leaves the player here. loadData goes along with its promise, which dismissing
        // does not settle.
        openWindow(startAccountVerification, loadData).then(this, [this](const Ref<UIView>&) { dismiss(); });
    }

    static void describe(Fields<CompleteAccountValidationModalController>& f) {
        using M = CompleteAccountValidationModalController;
        f.inherit<UIScreen>();
        f("codeInputField", &M::codeInputField);
        f("submitInstructions", &M::submitInstructions);
        f("phoneNumberSentTo", &M::phoneNumberSentTo);
        f("newNumberCountdown", &M::newNumberCountdown);
        f("submitBtn", &M::submitBtn);
        f("noCodeReceivedBtn", &M::noCodeReceivedBtn);
        f("enterNewNumberBtn", &M::enterNewNumberBtn);
        f("codeSentToTransform", &M::codeSentToTransform);
        f("sentTo", &M::sentTo);
        f.method("onSubmitClicked", &M::onSubmitClicked);
        f.method("onResendCodeClicked", &M::onResendCodeClicked);
        f.method("onNoCodeReceivedClicked", &M::onNoCodeReceivedClicked);
        f.method("onEnterNewNumberClicked", &M::onEnterNewNumberClicked);
    }

private:
    void handleCompleted(const AccountVerificationStatus& status) {
        if (status.statusCode != AccountVerificationCode::VERIFIED) return handleFailure(&status);
        // Set before the popup opens, so that a late failure of a second submission stays silent
        // while the success is on display.
        isConfirmed = true;
        UIManager::instance()
            ->openGenericPopup(codeText("success-title"),
                               codeText(loadData.recoverAccount ? "success-recover" : "success-verify"))
            .then(this, [this](const std::optional<std::string>&) { finish(); });  // however the player closed it
    }

    // Whoever has sent the code twice, without waiting, gets an answer to the second one as well: it is used up.
    void handleFailure(const AccountVerificationStatus* status = nullptr) const {
        if (!isConfirmed) tellVerificationFailed(status);
    }

    // The one place in this modal that resolves the promise. The reload is requested for the next
    // frame, which lets the promise be resolved and the modal dismissed first. Exchanging the
    // promise for an empty one prevents a second resolve.
    void finish() {
        if (loadData.recoverAccount) ReloadManager::reloadNextFrame("Reloading due to account recovery");
        if (auto promise = std::exchange(loadData.promise, {})) promise->resolve();
        dismiss();
    }

    // Only once the code for this one has expired.
    void showWhenNumberMayChange() {
        const Duration left = loadData.status->expireTime - TimeUtil::now();
        // Whole seconds, rounded down: 0.5 s left becomes 0 and counts as over, as does any
        // negative rest.
        const auto seconds = std::chrono::floor<std::chrono::seconds>(left).count();
        const bool isOver = seconds < 1;
        enterNewNumberBtn->node().setActive(isOver);
        newNumberCountdown->node().setActive(!isOver);
        // Shows started minutes, so the text never says 0: 59 s gives 1, 60 s gives 2, and 479 s
        // gives 479 / 60 + 1 = 8.
        if (!isOver)
            newNumberCountdown->setText(codeText("wrong-number", {{"time", std::to_string(seconds / 60 + 1)}}));
    }

    Ref<TextField> codeInputField;
    Ref<Label> submitInstructions, phoneNumberSentTo, newNumberCountdown;
    Ref<Button> submitBtn, noCodeReceivedBtn, enterNewNumberBtn;
    Ref<Element> codeSentToTransform, sentTo;
    LoadData loadData;
    // Never reset: once a code was accepted, handleFailure() tells the player nothing more.
    bool isConfirmed = false;
};
const ComponentClass<CompleteAccountValidationModalController> completeAccountValidationClass(
    "CompleteAccountValidationModalController");

// The expiry lies ahead of the present time, so the example shows the countdown and not the button
// for a new number.
const ViewExample completeAccountValidationExample(completeAccountVerification, [] {
    auto status = std::make_shared<AccountVerificationStatus>();
    status->countryCode = "+44", status->phoneNumber = "20 7946 0000";
    status->expireTime = TimeUtil::now() + std::chrono::minutes(8);
    return ViewData(AccountValidationData{.status = status});
});

}

}
