/*
 * Opens a window with one row for each currency the player is short of, and settles a promise with
 * the answer. beginLoad keeps the shared question and builds the rows from it; a press on a row's
 * button stores that row's currency and dismisses the window. The promise is settled only in
 * closed, which resolves it with the stored currency or rejects it if none was stored.
 */
#include "core/AnalyticsServiceApi.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/StoreWindows.h"
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

// One missing currency.
class OOCRowController : public Component {
public:
    Ref<Button> getMoreButton;

    void setCurrencyInNeed(const CurrencyPrice& currencyInNeed) {
        const std::string key = currencyInNeed.currency == CurrencyType::Premium   ? "cash"
                                : currencyInNeed.currency == CurrencyType::Virtual ? "coins"
                                                                                   : "";
        const std::string sprite = StoreUIUtil::getSpriteByCurrencyType(currencyInNeed.currency);
        if (!sprite.empty()) icon->setSprite("inline/" + sprite);
        getMoreLabel->setText(translate("store", "get-more", {{"currency", translate("store", key)}}));
        // Halves are rounded to the even number.
        const std::string price = toText(std::int64_t(std::nearbyint(currencyInNeed.price)), NumberFormat::Thousands);
        // The amount goes in twice, once for the sentence and once for the currency's own text, so
        // that the word for the currency can follow the number.
        descriptionLabel->setText(
            translate("store", "ooc", {{"amount", price}, {"currency", translate("store", key, {{"amount", price}})}}));
    }

    static void describe(Fields<OOCRowController>& f) {
        f("getMoreButton", &OOCRowController::getMoreButton);
        f("descriptionLabel", &OOCRowController::descriptionLabel);
        f("getMoreLabel", &OOCRowController::getMoreLabel);
        f("icon", &OOCRowController::icon);
    }

private:
    Ref<Label> descriptionLabel, getMoreLabel;
    Ref<Picture> icon;
};
const ComponentClass<OOCRowController> oocRowClass("OOCRowController");

// Tells the player that something costs too much ("out of currency"). Each missing currency has a button that leads to
// more of it. Closing the window in any other way gives up.
class OOCModalController : public UIScreen {
public:
    using LoadData = OutOfCurrencyLoadData;

    void getCurrencyAction(const CurrencyPrice& currencyPrice) {
        // The first press wins. A second one, on this row or another while the window is going
        // away, must not replace the choice.
        if (currencyPriceSelected) return;
        currencyPriceSelected = currencyPrice;
        dismiss();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        question = data.shared<LoadData>();
        // Without data no row is built and the question stays null, so closed has nothing to
        // settle.
        if (!question) return loadPromise.reject(NonFatalException("Nothing is missing"));
        for (const CurrencyPrice& missing : question->currenciesInNeed) {
            // The first row is recognised by the container still being empty, so the blueprint
            // must not put children of its own into it. Three currencies give firstRow, row, row.
            auto& made = *(rows->children().empty() ? firstRow : row).instantiate(rows.get()).get<OOCRowController>();
            made.setCurrencyInNeed(missing);
            // The handler holds its own copy of the price, because the loop variable is gone when
            // the button is pressed.
            made.getMoreButton->onClick.subscribe(this, [this, missing] { getCurrencyAction(missing); });
        }
        tellAnalytics();
        // The base class gets the load promise last, when the rows are in place.
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void closed() override {
        // Taking the question out of the field makes a second call harmless, and the local pointer
        // keeps the data alive until the promise is settled.
        const auto asked = std::exchange(question, nullptr);
        if (!asked || !asked->currencyToPurchasePromise.isPending()) return;
        if (currencyPriceSelected)
            asked->currencyToPurchasePromise.resolve(*currencyPriceSelected);
        else
            asked->currencyToPurchasePromise.reject(NonFatalException("user cancelled OOC modal"));
    }

    static void describe(Fields<OOCModalController>& f) {
        f.inherit<UIScreen>();
        f("rows", &OOCModalController::rows);
        f("firstRow", &OOCModalController::firstRow);
        f("row", &OOCModalController::row);
    }

private:
    // Reads the question, so beginLoad has to store it first. The parameters are a copy; the
    // asker's dictionary stays as it was.
    void tellAnalytics() const {
        Json::Object parameters = question->analyticDictionary;
        const auto& missing = question->currenciesInNeed;
        // Only the first currency counts: premium before virtual gives "pc", the reverse order
        // "vc", and an empty list "vc" too. A type that is already in the dictionary is kept.
        const bool isPremium = !missing.empty() && missing[0].currency == CurrencyType::Premium;
        if (!parameters.contains("CURRENCY_TYPE")) parameters["CURRENCY_TYPE"] = isPremium ? "pc" : "vc";
        AnalyticsUtils::post("insufficient-funds", parameters);
    }

    std::shared_ptr<LoadData> question;
    std::optional<CurrencyPrice> currencyPriceSelected;
    Ref<Node> rows;
    BlueprintRef firstRow, row;  // the flag leads to the currency that is missing first
};
const ComponentClass<OOCModalController> oocModalClass("OOCModalController");

// Two currencies, so that both row blueprints can be seen: 1200 premium in firstRow, 35000 virtual
// in row.
const ViewExample oocModalExample(oocModal, [] {
    OutOfCurrencyLoadData question;
    question.currenciesInNeed = {{1200, CurrencyType::Premium}, {35000, CurrencyType::Virtual}};
    return ViewData(std::move(question));
});

}

}
