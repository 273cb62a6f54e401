/*
 * Makes sure that the player can pay before the caller goes on, and sends the player for more
 * where needed. spend describes the payment for analytics and hands over to haveEnough, which
 * filters the prices with tooDear, calls getMore if something is missing, and then checks again.
 * getMore asks which currency to get and opens the store through visitStore. Giving up at any of
 * these steps rejects the promise, which ends the round. Paying real money and choosing between
 * two fees are separate entry points.
 */
#include "features/store/Spending.h"

#include "account/UserServiceApi.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/store/Purchase.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/StoreView.h"
#include "features/store/StoreWindows.h"
#include "models/StoreSection.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

// They cannot be bought, so the text says how to win them.
Promise<> tellWhereTicketsAreWon(const CurrencyPrice& tickets) {
    const std::string quantity = toText(std::llround(tickets.price), NumberFormat::Thousands);
    auto message = std::make_shared<GenericModalData>(
        translate("common", "insufficient-funds-sponsorship.title"),
        translate("common", findCurrency(tickets.currency)->missing, {{"quantity", quantity}}), true);
    message->addButton("ok", translate("common", "ok"));
    // Whatever the player answers, this ends in a rejection: closing the popup brings no tickets,
    // so the payment must not go on.
    return UIManager::instance()->openGenericPopup(message).then(
        [](const std::optional<std::string>&) { throw NonFatalException("cancelled"); });
}

// Asks the player which of these currencies to get.
Promise<CurrencyPrice> askWhatToGet(std::vector<CurrencyPrice> missing, const Json::Object& told) {
    OutOfCurrencyLoadData question;
    question.currenciesInNeed = std::move(missing);
    question.analyticDictionary = told;
    // Taken before the question is moved into the window, because it is what the caller waits for.
    const Promise<CurrencyPrice> wanted = question.currencyToPurchasePromise;
    // If the window cannot be loaded, nobody will ever answer, so the failure is passed on to the
    // waiting caller.
    loadWindow(oocModal, std::move(question)).catchError(detached([wanted](const Failure& failure) {
        wanted.rejectIfPending(failure);
    }));
    return wanted;
}

// The caller only has to know that nothing was paid, not why.
void tellAndCallOff(const Failure& failure) {
    showTransactionError(failure);
    // Throwing keeps the promise rejected. If this returned normally, the steps that follow would
    // run as if the payment had worked.
    throw NonFatalException("Nothing was paid");
}

}

std::vector<CurrencyPrice> tooDear(std::vector<CurrencyPrice> prices) {
    const auto* users = serviceIfAny<UserServiceApi>();
    if (!users) return {};  // in a preview
    // Removes what can be paid. A balance equal to the price is enough: 100 coins pay a price of
    // 100, 99 do not. Real money is tested first, so its balance is not asked for.
    std::erase_if(prices, [&](const CurrencyPrice& price) {
        return price.currency == CurrencyType::RealMoney ||
               double(price.price) <= double(users->getCurrency(price.currency));
    });
    return prices;
}

Promise<> spend(Object* payer, const CurrencyPrice& price, const Spending& spending) {
    // The shortfall is worked out once, before the check: a price of 100 with 70 held gives 30.
    // With 120 held it is -20, but then haveEnough resolves at once and does not use it. It is not
    // updated after a visit to the store.
    const double held = double(getService<UserServiceApi>().getCurrency(price.currency));
    const Json::Object told{{"CURRENCY_SHORTFALL", double(price.price) - held},
                            {"ITEM_NAME", spending.on},
                            {"ITEM_TYPE", spending.type},
                            {"PURCHASE_LOCATION", spending.where}};
    // The empty step is there to tie the result to the payer.
    return haveEnough({price}, {told, spending.openStore, spending.fromView}).then(payer, [] {});
}

Promise<> spendMoney(Object* payer, const std::shared_ptr<StoreItemDefn>& token, float price,
                     const std::string& lockKey) {
    // Without an item there is nothing to buy, so the player is told and the store service is not
    // called.
    if (!token) {
        showTransactionError();
        return Promise<>::rejected(NonFatalException("Nothing is sold at this price"));
    }
    // The result of the purchase is dropped; callers learn only whether it succeeded.
    return lockedWhile(lockKey, getService<StoreServiceApi>().purchaseItem(*token, CurrencyType::RealMoney, price))
        .then(payer, [](const PurchaseItemCommand::Result&) {})
        .catchError(payer, tellAndCallOff);
}

// Checks again after the visit to the store: the player may have bought too little, or may have two prices to pay.
Promise<> haveEnough(std::vector<CurrencyPrice> prices, WayToMore way) {
    const auto missing = tooDear(prices);
    if (missing.empty()) return Promise<>::resolved();
    // Only the missing prices are asked about, but the full list is kept for the next check, since
    // getting one currency does not settle a second price.
    const Promise<> more = getMore(missing, way);
    // Cleared only after getMore has copied it, so that just the first visit to the store gets the
    // view.
    way.fromView = {};
    return more.then(detached([prices = std::move(prices), way = std::move(way)] { return haveEnough(prices, way); }));
}

Promise<> getMore(std::vector<CurrencyPrice> missing, const WayToMore& way) {
    if (!UIManager::instance()) return Promise<>::rejected(NonFatalException("The game ends"));
    if (!missing.empty() && missing[0].isTypeOfTicket()) return tellWhereTicketsAreWon(missing[0]);
    return askWhatToGet(std::move(missing), way.told)
        .then(detached([isOpen = way.openStore, fromView = way.fromView](const CurrencyPrice& wanted) {
            // Everything that is not premium currency leads to the coins section.
            const auto section = wanted.currency == CurrencyType::Premium ? StoreSection::PREMIUM : StoreSection::COINS;
            return visitStore({.startingSection = section, .currencyInNeed = wanted, .fromView = fromView}, isOpen);
        }))
        .catchError(tellAndCallOff);
}

Promise<> visitStore(StoreLoadData store, const Ref<StoreView>& isOpen) {
    if (!UIManager::instance()) return Promise<>::rejected(NonFatalException("The game ends"));
    if (isOpen) {  // purchases in the open store are handled there
        if (store.startingSection) isOpen->gotoSection(*store.startingSection).ifPossible();
        // Nothing here settles this promise. Resolving it would make haveEnough check at once,
        // find the same shortage and ask the player again.
        return Promise<>("purchase in the open store");
    }
    // The store window receives this promise and reports through it. It is also kept here, so that
    // a failure to load the window can reject it.
    const Promise<std::shared_ptr<StoreItemDefn>> purchase("purchase in the store");
    store.purchasePromise = purchase;
    loadWindow(storeScreen, std::move(store)).catchError(detached([purchase](const Failure& failure) {
        purchase.rejectIfPending(failure);
    }));
    return purchase.then([](const std::shared_ptr<StoreItemDefn>&) {}).catchError(tellAndCallOff);
}

// The result is only a choice. Coins are returned without checking that the player has enough of
// them, so the chosen price still has to go through spend.
Promise<CurrencyPrice> chooseFee(const CurrencyPrice& coins, const CurrencyPrice& tickets) {
    // Nobody is asked about what is free.
    if (coins.price <= 0 || tickets.price <= 0 || isTooDear(tickets)) return Promise<CurrencyPrice>::resolved(coins);
    auto question = std::make_shared<GenericModalData>(translate("common", "payment-options.title"),
                                                       translate("common", "payment-options.body"), true);
    question->marks = Marks::Read;
    // The names of the buttons come back as the answer, so "tickets" must match the comparison
    // below; any other button counts as coins.
    question->addButton("coins", StoreUIUtil::priceOnButton(coins)).setFees({coins});
    question->addButton("tickets", StoreUIUtil::priceOnButton(tickets)).setFees({tickets});
    return UIManager::instance()->openGenericPopup(question).then(
        UIManager::instance(), [coins, tickets](const std::optional<std::string>& answer) {
            // A closed question has no answer. It must not fall through to coins, which the player
            // did not choose.
            if (!answer) throw NonFatalException("The entry was not paid");
            return *answer == "tickets" ? tickets : coins;
        });
}

}
