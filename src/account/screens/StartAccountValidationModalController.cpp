/*
 * Asks for a country and a phone number, has a code sent there, and opens the modal in which the
 * code is entered. beginLoad() fills the country list and chooses a country, afterLoad() connects
 * the number field, and submit() sends both to the server. If the number belongs to another
 * account, two questions lead to recover(), which sends a code for that account instead. The
 * number entry and the country list share the screen, and showCountries() switches between them.
 */
#include "account/AccountVerification.h"
#include "account/AuthServiceApi.h"
#include "account/networks/GuestService.h"
#include "account/screens/CountryList.h"
#include "account/service/PhoneNumbers.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/interface/TextField.h"
#include "engine/text/PlainText.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

// Used both for enabling the submit button and for the error shown when editing ends, so the two
// agree.
constexpr std::size_t shortestNumber = 5;  // characters; a shorter one is not sent to the server
constexpr std::string_view defaultCountry = "united states";

std::string startText(const std::string& key, const Replacements& replacements = {}) {
    return translate("auth", "accountManagement.startValidation." + key, replacements);
}

// Asks for the phone number that secures this account, or that recovers another one.
class StartAccountValidationModalController : public UIScreen {
public:
    using LoadData = AccountValidationData;
    static constexpr const char* lockKey = "START_VALIDATION_MODAL_INPUT_LOCK";
    static constexpr const char* recoveryLockKey = "START_ACCOUNT_RECOVERY_INPUT_LOCK";

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (auto* given = data.as<LoadData>()) loadData = *given;
        CountryList::Data rows;
        for (const CountryCodes& country : CountryCodes::load())
            rows.push_back(std::make_shared<CountryListItemData>(
                country, [this](CountryListItemData& item) { onItemSelected(item, Scrolling::Smoothly); }));
        // Everything below needs a chosen country. Rejecting here, before the load dependency is
        // added, also leaves no promise waiting for a list that will never be filled.
        if (rows.empty()) return loadPromise.reject(std::runtime_error("there are no countries to choose from"));
        auto isDefault = [](auto& row) { return inLowerCase(row->country.country) == defaultCountry; };
        auto selected = std::ranges::find_if(rows, isDefault);
        // Without a row for the default country the first row is taken. The reference stays valid
        // after rows is moved into the list, because the items are held by shared pointers and
        // only the pointers move.
        CountryListItemData& first = selected == rows.end() ? *rows.front() : **selected;

        scrollToDefaultCountry.emplace("countries");
        // Makes the load wait until the list stands at the chosen country, so the player does not
        // see it jump there.
        addLoadDependency(*scrollToDefaultCountry);
        countryList->onListViewPopulated.subscribe(this, [this](ListViewControllerBase&) {
            // The list may be populated more than once. Taking the promise out lets only the first
            // time scroll and resolve; later ones leave the player's scroll position alone.
            auto waiting = std::exchange(scrollToDefaultCountry, {});
            if (!waiting) return;
            scrollToSelected(Scrolling::AtOnce);
            waiting->resolve();
        });
        countryList->setData(std::move(rows));
        // Sets selectedCountryData, which the handler above reads when the list has been laid out.
        onItemSelected(first, Scrolling::AtOnce);

        submitInstructions->setText(startText(purpose() + "instructions"));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        // Also sets the title, which depends on loadData and so on beginLoad() having run.
        showCountries(false);
        submitBtn->setInteractable(false);
        phoneNumberInputField->onValueChanged.subscribe(this, [this](const std::string& text) {
            const std::string number = phoneSignsOf(text);
            // Only a text that had to be corrected is written back, and silently, so that the
            // correction is not taken for new input.
            if (number != text) phoneNumberInputField->setTextSilently(number);
            // Counts what phoneSignsOf() left, so characters that it removed do not help to reach
            // the minimum.
            submitBtn->setInteractable(number.size() >= shortestNumber);
        });
        phoneNumberInputField->onEndEdit.subscribe(this, [this](const std::string& number) {
            // An empty field is no error, since the player may leave it before typing. A number of
            // 4 characters gets the message, one of 5 does not.
            if (!number.empty() && number.size() < shortestNumber)
                phoneNumberInputField->setError(startText("too-short"));
        });
    }

    void didShow() override { UIScreen::didShow(), phoneNumberInputField->focus(); }

    void submit() {
        // A refusal by the server arrives as a status and goes to handleStarted(); catchError is
        // for a request that failed altogether and so has no status to show.
        lockedWhile(lockKey, loadData.sendCode(selectedCountryData->country.code, phoneNumberInputField->text()))
            .then(this, [this](const AccountVerificationPointer& status) { handleStarted(*status); })
            .catchError(this, [] { tellVerificationFailed(); });
    }
    void OnCountryButtonPressed() { showCountries(true); }
    void OnCountryListCloseButtonPressed() { showCountries(false); }
    Promise<> onBackButton() override {
        // While the countries are shown, going back closes only the list and the modal stays.
        // Nothing has to be waited for then, hence the resolved promise.
        if (!selectCountryRect->node().isActive()) return UIScreen::onBackButton();
        showCountries(false);
        return Promise<>::resolved();
    }

    static void describe(Fields<StartAccountValidationModalController>& f) {
        using M = StartAccountValidationModalController;
        f.inherit<UIScreen>();
        f("title", &M::title);
        f("submitInstructions", &M::submitInstructions);
        f("curCountryText", &M::curCountryText);
        f("phoneNumberInputField", &M::phoneNumberInputField);
        f("submitBtn", &M::submitBtn);
        f("selectCountryRect", &M::selectCountryRect);
        f("numberEntry", &M::numberEntry);
        f("countryList", &M::countryList);
        f.method("submit", &M::submit);
        f.method("OnCountryButtonPressed", &M::OnCountryButtonPressed);
        f.method("OnCountryListCloseButtonPressed", &M::OnCountryListCloseButtonPressed);
    }

private:
    // Goes in front of a text key: for a recovery "title" becomes "recover-title", which
    // startText() looks up under accountManagement.startValidation.
    std::string purpose() const { return loadData.recoverAccount ? "recover-" : "verify-"; }

    void showCountries(bool isShown) {
        title->setText(startText(isShown ? "country" : purpose() + "title"));
        selectCountryRect->node().setActive(isShown);
        numberEntry->node().setActive(!isShown);
    }

    void onItemSelected(CountryListItemData& item, Scrolling how) {
        for (auto& row : countryList->getData()) {
            // The item itself is remembered, but the mark goes by the country's name, so entries
            // with the same name would be marked together. Every other row loses its mark in the
            // same pass.
            if (row.get() == &item) selectedCountryData = row;
            row->setSelected(row->country.country == item.country.country);
        }
        scrollToSelected(how);
        curCountryText->setText(item.country.code + "   " + item.country.shownName());
        // Smooth scrolling stands for a click by the player, which also closes the list. The
        // choice made while loading scrolls at once and leaves title and panels to afterLoad().
        if (how == Scrolling::Smoothly) showCountries(false);
    }

    // Scrolls the chosen country to the middle of the window, as far as the list allows.
    void scrollToSelected(Scrolling how) {
        const float window = countryList->scrollRect()->window().rect().height();
        const auto& row = *selectedCountryData;
        // Puts the middle of the row at the middle of the window. With a window of 600 and a row
        // of 80 at position 1000 the target is 1000 - 300 + 40 = 740, and the row's middle at 1040
        // is then 300 below the window's top.
        countryList->verticalScrollTo(row.position - window / 2 + row.size() / 2, how);
    }

    void handleStarted(const AccountVerificationStatus& status) {
        // Of the refusals, only a number in use has a way onward, the offer to recover its
        // account; the others end in a message.
        if (status.wasCodeSent())
            openCodeModal(loadData);
        else if (status.statusCode == AccountVerificationCode::PHONE_NUMBER_ALREADY_IN_USE)
            tellInUse();
        else
            tellVerificationFailed(&status);
    }

    // Takes the data by value: the status is added to a copy, so neither loadData nor the caller's
    // recovery data changes.
    void openCodeModal(LoadData data) {
        data.status = getService<AuthServiceApi>().getUserAccountVerificationStatus();
        // This modal is dismissed only after the next one has opened. If opening fails, the player
        // still has the number entry.
        openWindow(completeAccountVerification, std::move(data)).then(this, [this](const Ref<UIView>&) { dismiss(); });
    }

    // --- a number that already belongs to another account
    std::string fullPhoneNumber() const {
        return wholePhoneNumber(phoneNumberInputField->text(), selectedCountryData->country.code);
    }

    void tellInUse() {
        auto question = std::make_shared<GenericModalData>(
            translate("common", "alert"), startText("phoneNumberInUse", {{"fullPhoneNumber", fullPhoneNumber()}}), true,
            SoundClipTypes::popupEnterNegative);
        // The first argument is the answer that is compared below, the second the label. The
        // answers must not be translated, or the comparison would fail in other languages.
        question->addButton("OK", translate("common", "ok"));
        question->addButton("RECOVER", startText("button.recoverAccount"));
        UIManager::instance()->openGenericPopup(question).then(this, [this](const std::optional<std::string>& answer) {
            // Any other answer, or none, leaves the player at the number entry with the number
            // still in it.
            if (answer == "RECOVER") confirmRecovery();
        });
    }

    // Who was about to secure the present account has not done so.
    void confirmRecovery() {
        // Chooses only the wording of the question; a "yes" leads to the same recovery in both
        // cases.
        const bool isFirst = getService<GuestServiceApi>().isFirstAccount();
        auto question = std::make_shared<GenericModalData>(
            startText("button.recoverAccount"),
            startText(isFirst ? "confirmation" : "confirmation-for-good", {{"fullPhoneNumber", fullPhoneNumber()}}),
            true);
        question->addButton("no", translate("common", "no"), ActionType::REJECT);
        question->addButton("yes", startText("confirmation.yes"));
        UIManager::instance()->openGenericPopup(question).then(this, [this](const std::optional<std::string>& answer) {
            if (answer == "yes") recover();
        });
    }

    void recover() {
        // Made afresh because loadData may say that the present account is to be verified. Leaving
        // loadData alone means that after a failed recovery the screen still serves the purpose it
        // was opened for.
        const AccountValidationData recovery{.recoverAccount = true};
        lockedWhile(recoveryLockKey,
                    recovery.sendCode(selectedCountryData->country.code, phoneNumberInputField->text()))
            .then(this,
                  [this, recovery](const AccountVerificationPointer& status) {
                      // A number in use gets no branch of its own as in handleStarted(), since
                      // recovery starts from just that case.
                      if (status->wasCodeSent())
                          openCodeModal(recovery);
                      else
                          tellVerificationFailed(status.get());
                  })
            .catchError(this, [] {
                UIManager::instance()->openGenericPopup(translate("common", "alert"), startText("error"));
            });
    }

    Ref<Label> title, submitInstructions, curCountryText;
    Ref<TextField> phoneNumberInputField;
    Ref<Button> submitBtn;
    Ref<Element> selectCountryRect, numberEntry;  // only one of them is shown
    Ref<CountryList> countryList;
    LoadData loadData;
    // submit(), scrollToSelected() and fullPhoneNumber() use this without a check, so a country
    // must have been chosen before any of them runs.
    std::shared_ptr<CountryListItemData> selectedCountryData;
    std::optional<Promise<>> scrollToDefaultCountry;  // waits until the countries are laid out
};
const ComponentClass<StartAccountValidationModalController> startAccountValidationClass(
    "StartAccountValidationModalController");

const ViewExample startAccountValidationExample(startAccountVerification, [] {
    return ViewData(AccountValidationData{.status = std::make_shared<AccountVerificationStatus>()});
});

}

}
