/*
 * Offers a restart of a round, free or for a price, and settles the opener's promise with the
 * choice. beginLoad copies the load data and fills in texts and prices from it. A button calls
 * restart, which spends the fee if there is one, stores the choice and dismisses the window.
 * closed then resolves the promise with the chosen price, or rejects it if nothing was chosen.
 */
#include "account/UserServiceApi.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Button.h"
#include "features/store/PriceLabel.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Asks whether the player wants to begin a round anew, and how they pay. The opener gets the answer when it has closed.
class RestartModalController final : public UIScreen {
public:
    void onRestart() { restart(loadData.restartCost); }
    void onRestartSponsorship() { restart(loadData.sponsorshipCost); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* given = data.as<RestartLoadData>()) loadData = *given;
        showTexts();
        showPrices();
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void closed() override {
        // The promise can be settled only once, so one that already has its answer is left alone.
        if (!loadData.resultPromise.isPending()) return;
        // The flag is needed beside the price: a free restart has no price, and an empty
        // restartSelected alone would look like a cancelled window.
        if (selectedOption)
            loadData.resultPromise.resolve(restartSelected);
        else
            loadData.resultPromise.reject(NonFatalException("Cancelled"));
    }

    static void describe(Fields<RestartModalController>& f) {
        using Window = RestartModalController;
        f.inherit<UIScreen>();
        f("title", &Window::title), f("body", &Window::body);
        f("replaysRemainingField", &Window::replaysRemainingField);
        f("currencyBalanceField", &Window::currencyBalanceField), f("freeButton", &Window::freeButton);
        f("restartButton", &Window::restartButton), f("restartButtonSponsorship", &Window::restartButtonSponsorship);
        f.method("onRestart", &Window::onRestart), f.method("onRestartSponsorship", &Window::onRestartSponsorship);
    }

private:
    void showTexts() {
        // An unfinished round of a challenge gives "incomplete-challenge", and so the key
        // "restart-title-incomplete-challenge".
        const std::string which = std::string(loadData.hasActiveMatch ? "incomplete" : "completed") +
                                  (loadData.isChallenge ? "-challenge" : "");
        title->setText(translate("tournaments", "restart-title-" + which));
        body->setText(translate("tournaments", "restart-body-" + which));
        replaysRemainingField->setText(
            translate("tournaments", "replays-remaining",
                      {{"quantity", toText(loadData.replaysRemaining, NumberFormat::Thousands)}}));
    }

    // Tickets can be paid instead, where the price is in the game's own money.
    void showPrices() {
        const auto& cost = loadData.restartCost;
        const bool isInGame = cost && cost->currency != CurrencyType::RealMoney;
        // A missing price counts as free. Wherever isFree is false, cost therefore has a value and
        // may be read.
        const bool isFree = loadData.isFreeForUser || !cost;
        freeButton->setActive(isFree);
        restartButton->node().setActive(!isFree);
        if (!isFree) {
            // Only a price in real money needs a store item; which one depends on whether this is
            // a challenge.
            const auto token = isInGame               ? nullptr
                               : loadData.isChallenge ? TournamentUtils::getChallengeTokenStoreItem(cost->price)
                                                      : entryToken(*cost);
            restartButton->setEntry(*cost, token.get());
            // A price in real money without its store item cannot be paid, so the button is shown
            // but locked.
            restartButton->node().getOrAdd<Button>().setInteractable(isInGame || token);
        }
        const bool takesTickets = !isFree && isInGame && loadData.sponsorshipCost;
        restartButtonSponsorship->node().setActive(takesTickets);
        if (takesTickets) restartButtonSponsorship->setCosts({*loadData.sponsorshipCost});

        // isInGame is true only if there is a price, which makes the reads of cost below valid.
        const bool showsBalance = loadData.showCurrencyBalance && isInGame && !isFree;
        currencyBalanceField->node().setActive(showsBalance);
        if (!showsBalance) return;
        const std::string balance =
            toText(getService<UserServiceApi>().getCurrency(cost->currency), NumberFormat::Thousands) + " " +
            StoreUIUtil::getSpriteTagByCurrencyType(cost->currency, false);
        const char* key = cost->currency == CurrencyType::Premium ? "golf-cash-balance" : "coin-balance";
        currencyBalanceField->setText(translate("common", key, {{"quantity", balance}}), Marks::Read);
    }

    // The server takes the fee when the round begins. Players who have too little are offered more, and may choose
    // again.
    void restart(const std::optional<CurrencyPrice>& fee) {
        // The fee is captured as a copy, because the reference may no longer hold when the
        // spending is done.
        auto close = [this, fee] {
            selectedOption = true;
            restartSelected = fee;
            dismiss();
        };
        // Nothing is spent here, but a player who restarts free of charge still passes on the
        // price, if one was set.
        if (!fee || loadData.isFreeForUser) return close();
        // The window closes only after the spending has succeeded; until then no choice is stored,
        // and closing it counts as cancelling.
        spend(this, *fee, {.on = "tournament_restart", .type = "entry_fee", .where = loadData.whereOpened})
            .then(this, close)
            .orTold();
    }

    RestartLoadData loadData;
    std::optional<CurrencyPrice> restartSelected;
    bool selectedOption = false;

    Ref<Label> title, body, replaysRemainingField, currencyBalanceField;
    Ref<Node> freeButton;  // in place of the prices
    Ref<PriceLabel> restartButton, restartButtonSponsorship;
};
static const ComponentClass<RestartModalController> restartModalClass("RestartModalController");

}
