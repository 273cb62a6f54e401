#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/store/shop/OutOfCurrency.h"
#include "ui/views/UIScreen.h"

namespace Game {

// One missing currency.
class OOCRowController : public Component {
public:
    Ref<Button> getMoreButton;
    void setCurrencyInNeed(const CurrencyPrice& currencyInNeed);
    static void describe(Fields<OOCRowController>& f);

private:
    Ref<Label> descriptionLabel, getMoreLabel;
    Ref<Picture> icon;
};

// Tells the player that something costs too much ("out of currency"). Each missing currency has a button that leads to
// more of it. Closing the window in any other way gives up.
class OOCModalController : public UIScreen {
public:
    using LoadData = OutOfCurrencyLoadData;

    void getCurrencyAction(const CurrencyPrice& currencyPrice);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;
    static void describe(Fields<OOCModalController>& f);

private:
    void tellAnalytics() const;

    std::shared_ptr<LoadData> question;
    std::optional<CurrencyPrice> currencyPriceSelected;
    Ref<Node> rows;
    BlueprintRef firstRow, row;  // the flag leads to the currency that is missing first
};

}
