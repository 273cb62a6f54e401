#pragma once
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "features/store/StoreWindows.h"
#include "models/GameDataVocabulary.h"

namespace Game {

class StoreView;

// What a payment is for, as it is reported to analytics.
struct Spending {
    std::string on, type;         // "tournament" and "entry_fee"; a club's id and "upgrade"
    std::string where = "Menus";  // the player pays
    Ref<StoreView> openStore;     // if the store itself sells it: then it only scrolls to where more is sold
    Ref<UIView> fromView;
};

// Call this before the player pays anything in coins, gems or tickets. It makes sure that the player has
// enough: at once, or after it has led the player to the store. The price itself is taken by the server,
// together with the purchase.
//
//     spend(this, fee, {.on = "tournament", .type = "entry_fee"}).then(this, [this] { enter(); }).orTold();
//
// Rejected with a NonFatalException if the player gives up, or if something fails; the player has then been told.
// Ends with the payer. If the player has too little and the store is already open, it never settles: the player
// chooses again there.
Promise<> spend(Object* payer, const CurrencyPrice& price, const Spending& spending);

// Buys the store item that stands for a price in real money, such as the token for a round. If it is not bought, the
// player is told, and this is rejected with a NonFatalException.
Promise<> spendMoney(Object* payer, const std::shared_ptr<StoreItemDefn>& token, float price,
                     const std::string& lockKey);

// Returns the prices that the player cannot pay. Prices in real money are never among them; prices in a currency
// without a balance always are.
std::vector<CurrencyPrice> tooDear(std::vector<CurrencyPrice> prices);
inline bool isTooDear(const CurrencyPrice& price) { return !tooDear({price}).empty(); }

// The steps of the functions above. `told` is what analytics hears of the payment. All of these reject as `spend` does.
struct WayToMore {
    Json::Object told;
    Ref<StoreView> openStore;
    Ref<UIView> fromView;
};
Promise<> haveEnough(std::vector<CurrencyPrice> prices, WayToMore way);
// Asks without checking whether the player needs it.
Promise<> getMore(std::vector<CurrencyPrice> missing, const WayToMore& way);
// Resolves when the store has closed after the player bought enough of `currencyInNeed`; rejected if
// it closes otherwise.
Promise<> visitStore(StoreLoadData store, const Ref<StoreView>& isOpen = {});

// Finds out how the player pays an entry that costs either coins or tickets. Only players who have the tickets are
// asked. Rejected with a NonFatalException if the question is closed.
Promise<CurrencyPrice> chooseFee(const CurrencyPrice& coins, const CurrencyPrice& tickets);

}
