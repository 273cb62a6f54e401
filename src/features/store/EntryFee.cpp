/*
 * Settles whether an entry is paid in coins or tickets and returns the chosen price without
 * charging it.
 */
#include "features/store/EntryFee.h"

#include "core/Failures.h"
#include "core/text/Translation.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "ui/views/UIManager.h"

namespace Game {

// Whether the player can afford the coins is not checked here.
Promise<CurrencyPrice> chooseFee(const CurrencyPrice& coins, const CurrencyPrice& tickets) {
    // Nobody is asked about what is free.
    if (coins.price <= 0 || tickets.price <= 0 || isTooDear(tickets)) return Promise<CurrencyPrice>::resolved(coins);
    auto question = std::make_shared<GenericModalData>(translate("common", "payment-options.title"),
                                                       translate("common", "payment-options.body"), true);
    question->marks = Marks::Read;
    question->addButton("coins", StoreUIUtil::getPriceText(coins)).setFees({coins});
    question->addButton("tickets", StoreUIUtil::getPriceText(tickets)).setFees({tickets});
    // Both prices are captured by value, because the caller's references may be gone when the
    // player answers.
    return UIManager::instance()->openGenericPopup(question).then(
        UIManager::instance(), [coins, tickets](const std::optional<std::string>& answer) {
            if (!answer) throw NonFatalException("The entry was not paid");
            // The answer is the id given to addButton above, so keep the two in step: any id other
            // than "tickets" means coins.
            return *answer == "tickets" ? tickets : coins;
        });
}

}
