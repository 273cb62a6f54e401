/*
 * Shows three windows of a tournament round in a test UI, with load data built by hand, and reads
 * back their texts, buttons and promises. The restart window gets its data from restart(), which
 * asks the fixture's tournaments whether the price is free; pressing a button then settles the
 * promise in that data. A test sets up its state first and opens the window afterwards.
 */
#include "TournamentWindowsFixture.h"

#include "engine/interface/Button.h"
#include "features/store/StoreUIUtil.h"
#include "features/tournaments/EntryWindow.h"
#include "features/tournaments/TournamentWindows.h"

using namespace Game;

namespace {

struct RoundWindows : TournamentWindowsFixture {
    RestartLoadData restart(float price, CurrencyType currency, int tickets = 0) {
        RestartLoadData data{.hasActiveMatch = true, .replaysRemaining = 2};
        data.restartCost = CurrencyPrice{.price = price, .currency = currency};
        // Zero tickets leaves sponsorshipCost empty, which is not the same as a price of 0: the
        // window then has no ticket button.
        if (tickets)
            data.sponsorshipCost =
                CurrencyPrice{.price = float(tickets), .currency = CurrencyType::SponsorshipTicketsTournament};
        data.showCurrencyBalance = true;
        // Has to come after restartCost is filled, because it dereferences that optional.
        data.isFreeForUser = tournaments->isRoundFreeForUser(*data.restartCost);
        return data;
    }
};

}

// A free restart hides the other ways even when a ticket price is set, as in the first row, and
// real money shows neither tickets nor balance. The free button resolves the promise; closing a
// priced window rejects it as "Cancelled".
TEST_F(RoundWindows, TheRestartNamesEveryWayToPay) {
    const struct {
        RestartLoadData data;
        bool isFree, hasTickets, hasBalance;
    } cases[] = {
        {restart(0, CurrencyType::Virtual, 1), true, false, false},
        {restart(250, CurrencyType::Virtual), false, false, true},
        {restart(250, CurrencyType::Virtual, 1), false, true, true},
        {restart(4.99f, CurrencyType::RealMoney, 1), false, false, false},
    };
    for (auto& [data, isFree, hasTickets, hasBalance] : cases) {
        SCOPED_TRACE(std::to_string(data.restartCost->price));
        show(restartModal, data);
        EXPECT_EQ(has("freeButton"), isFree);
        EXPECT_EQ(has("restartButton"), !isFree);
        EXPECT_EQ(has("restartButtonSponsorship"), hasTickets);
        EXPECT_EQ(has("currencyBalanceField"), hasBalance);
        if (isFree) {
            press("freeButton");
            EXPECT_TRUE(data.resultPromise.isResolved());
        } else {
            press("closeButton");
            ASSERT_TRUE(data.resultPromise.isRejected());
            EXPECT_EQ(data.resultPromise.failure().message(), "Cancelled");
            data.resultPromise.catchError([] { return std::optional<CurrencyPrice>(); });
        }
    }
}

// Real money buys a token, which has a price of its own; where none is sold, there is nothing to press.
TEST_F(RoundWindows, ATokenHasThePriceOfTheStore) {
    // Looked up anew at each call, since the window is opened twice and the second need not have
    // the same button.
    const auto button = [&] { return named("restartButton").get<Button>(); };
    show(restartModal, restart(4.99f, CurrencyType::RealMoney));
    // textsIn ends each text with a bar, so this is the label followed by a question mark in place
    // of a price.
    EXPECT_EQ(textsIn(named("restartButton")), "tournaments.restart|?|");
    EXPECT_FALSE(button()->interactable());
    press("closeButton");
    tournaments->token = std::make_shared<StoreItemDefn>();
    tournaments->token->costs = {{40, CurrencyType::Premium}};
    show(restartModal, restart(4.99f, CurrencyType::RealMoney));
    EXPECT_EQ(textsIn(named("restartButton")),
              "tournaments.restart|" + StoreUIUtil::getStoreItemButtonText(*tournaments->token) + "|");
    EXPECT_TRUE(button()->interactable());
}

// The body depends on two fields: a stage with an index gets the specific text, a stage without
// one the general text for rounds, and anything else the plain one.
TEST_F(RoundWindows, TheEndSaysWhatHasEnded) {
    const struct {
        std::optional<int> stage;
        bool isStage;
        const char* body;
    } cases[] = {
        {1, true, "tournaments.times-up-body-round-specific-v2"},
        {{}, true, "tournaments.times-up-body-round"},
        {{}, false, "tournaments.times-up-body"},
    };
    for (auto& [stage, isStage, body] : cases) {
        const Promise<> read;
        show(tournamentTimesUpModal, TournamentTimesUpLoadData{.hidePromise = read,
                                                               .tournamentId = "open",
                                                               .isTournamentStage = isStage,
                                                               .tournamentStageIndex = stage});
        EXPECT_EQ(textsIn(named("body")), std::string(body) + "|");
        // Showing the window must not settle the promise; that is left to the press.
        EXPECT_TRUE(read.isPending());
        press("goOn");
        EXPECT_TRUE(read.isResolved());
    }
}

TEST_F(RoundWindows, ADivisionAboveThePlayerSaysHowItOpens) {
    auto& division = open->config->divisions[0];
    division.divisionType = DivisionType::Veteran;
    const auto alert = std::make_shared<TournamentAlertModalController::LoadData>(division);
    EXPECT_EQ(alert->division, DivisionType::Veteran);
    const auto shown = ui.showNotification(tournamentAlertModal, alert);
    run(1);
    EXPECT_EQ(textsIn(named("TournamentAlertModal")),
              "tournaments.division-alert-title|tournaments.division-alert-body|");
    // Nothing is pressed here: the alert goes by itself, and its promise resolves.
    run(3);
    EXPECT_TRUE(shown.isResolved());
    EXPECT_FALSE(has("TournamentAlertModal"));
}
