#pragma once
#include "account/AccountVerification.h"
#include "account/screens/CountryList.h"
#include "engine/interface/TextField.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Asks for the phone number that secures this account, or that recovers another one.
class StartAccountValidationModalController : public UIScreen {
public:
    using LoadData = AccountValidationData;
    static constexpr const char* lockKey = "START_VALIDATION_MODAL_INPUT_LOCK";
    static constexpr const char* recoveryLockKey = "START_ACCOUNT_RECOVERY_INPUT_LOCK";

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;

    // --- called by its buttons
    void submit();
    void OnCountryButtonPressed() { showCountries(true); }
    void OnCountryListCloseButtonPressed() { showCountries(false); }
    static void describe(Fields<StartAccountValidationModalController>& f);

private:
    void showCountries(bool isShown);
    void onItemSelected(CountryListItemData& item, Scrolling how);
    void scrollToSelected(Scrolling how);
    void handleStarted(const AccountVerificationStatus& status);
    void openCodeModal(LoadData data);
    std::string fullPhoneNumber() const;
    void tellInUse();
    void confirmRecovery();
    void recover();

    Ref<Label> title, submitInstructions, curCountryText;
    Ref<TextField> phoneNumberInputField;
    Ref<Button> submitBtn;
    Ref<Element> selectCountryRect, numberEntry;  // only one of them is shown
    Ref<CountryList> countryList;
    LoadData loadData;
    std::shared_ptr<CountryListItemData> selectedCountryData;
    std::optional<Promise<>> scrollToDefaultCountry;  // waits until the countries are laid out
};

}
