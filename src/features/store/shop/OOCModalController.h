#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/store/shop/OutOfCurrency.h"
#include "ui/views/UIScreen.h"

namespace Game {

// One currency that is missing.
class OOCRowController : public Component {
public:
    Ref<Button> getMoreButton;
    void setCurrencyInNeed(const CurrencyPrice& currencyInNeed);
    static void describe(Fields<OOCRowController>& f);

private:
    Ref<Label> descriptionLabel, getMoreLabel;
    Ref<Picture> icon;
};

// Something costs more than the player has. Each missing currency has a button that leads to more of it; any other way
// out gives up.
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
    BlueprintRef firstRow, row;  // the flag leads to what is missing first
};

}
