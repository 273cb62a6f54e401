/*
 * Declares the modal that asks whether an account shall be deleted, together with the data that
 * opens it and the answer that it gives. The opener passes a promise in LoadData, the handlers
 * gather the answer in currentResolution, and closing the screen resolves the promise with it.
 */
#pragma once
#include "engine/interface/TextField.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// The last question before an account is deleted.
class ConfirmAccountDeleteModalController : public UIScreen {
public:
    enum class Resolution { Canceled, ConfirmedDelete };
    struct ResolutionData {
        Resolution resolution = Resolution::Canceled;  // also if the modal is closed otherwise
        // Keeps "NA" until onConfirmInputChanged first reports a text.
        std::string enteredEmail = "NA";
    };
    struct LoadData {
        Promise<ResolutionData> resolutionPromise{"account deletion"};
        bool showInputBox = false;
        std::string bodyText;
        std::string titleText{};  // empty: the usual title
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;

    // --- called by its buttons
    void onContinueBtn();
    void onCancelBtn();
    void onConfirmDeleteBtn();
    void onConfirmInputChanged(const std::string& text) { currentResolution.enteredEmail = text; }
    static void describe(Fields<ConfirmAccountDeleteModalController>& f);

private:
    Ref<Label> titleText, bodyText;
    Ref<Element> inputBox;
    // Empty before the modal is loaded and again once the answer has been given.
    std::optional<Promise<ResolutionData>> resolutionPromise;
    ResolutionData currentResolution;
};
inline constexpr Window<ConfirmAccountDeleteModalController::LoadData> confirmAccountDeleteModal{
    "Blueprints/Modals/ConfirmAccountDeleteModal"};

}
