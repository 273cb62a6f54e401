#pragma once
#include "features/store/PriceLabel.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Asks whether the player wants to begin a round anew, and how they pay. The opener gets the answer when it has closed.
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
