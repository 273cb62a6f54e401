/*
 * Declares a modal screen that loads an AccountValidationData, offers handlers for submitting a
 * code, asking for it again and entering another number, and keeps references to the elements that
 * it shows.
 */
#pragma once
#include "account/AccountVerification.h"
#include "engine/interface/TextField.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The modal in which the player enters the code that came to their phone.
class CompleteAccountValidationModalController : public UIScreen {
public:
    using LoadData = AccountValidationData;
    // Differs from both lock keys of the modal that asks for the number, so the locks of the two
    // screens cannot be taken for each other.
    static constexpr const char* lockKey = "COMPLETE_VALIDATION_MODAL_INPUT_LOCK";

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;

    // --- called by its buttons
    void onSubmitClicked();
    void onResendCodeClicked();
    void onNoCodeReceivedClicked();
    void onEnterNewNumberClicked();
    static void describe(Fields<CompleteAccountValidationModalController>& f);

private:
    void handleCompleted(const AccountVerificationStatus& status);
    void finish();
    void showWhenNumberMayChange();

    Ref<TextField> codeInputField;
    Ref<Label> submitInstructions, phoneNumberSentTo, newNumberCountdown;
    Ref<Button> submitBtn, noCodeReceivedBtn, enterNewNumberBtn;
    Ref<Element> codeSentToTransform, sentTo;
    LoadData loadData;
};

}
