#pragma once
#include "features/store/PriceLabel.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Whether the player wants to begin a round anew, and what he pays for it. The opener hears of it when it has closed.
class RestartModalController final : public UIScreen {
public:
    void onRestart() { restart(loadData.restartCost); }
    void onRestartSponsorship() { restart(loadData.sponsorshipCost); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;
    static void describe(Fields<RestartModalController>& f);

private:
    void showTexts();
    void showPrices();
    void restart(const std::optional<CurrencyPrice>& fee);

    RestartLoadData loadData;
    std::optional<CurrencyPrice> restartSelected;
    bool selectedOption = false;

    Ref<Label> title, body, replaysRemainingField, currencyBalanceField;
    Ref<Node> freeButton;  // in place of the prices
    Ref<PriceLabel> restartButton, restartButtonSponsorship;
};

}
