#pragma once
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "features/store/OpenStore.h"

namespace Game {

class StoreView;

// What a payment is for, as analytics is told.
struct Spending {
    std::string on, type;         // "tournament" and "entry_fee"; a club's id and "upgrade"
    std::string where = "Menus";  // the player pays
    Ref<StoreView> openStore;     // when that is what sells: it then only scrolls to where there is more
    Ref<UIView> fromView;
};

// The one way to pay in coins, gems or tickets. The server takes the price with whatever is paid for; this sees to it
// that the player has enough, at once or after a visit to the store, to which he is led:
//
//     spend(this, fee, {.on = "tournament", .type = "entry_fee"}).then(this, [this] { enter(); }).orTold();
//
// Rejected with a NonFatalException when he gives up on the way, or when it fails; then he was told. Ends with the
// payer. Never settles when he has too little and the store is open: there he chooses again.
Promise<> spend(Object* payer, const CurrencyPrice& price, const Spending& spending);

// Buys what stands for a price in real money, such as the token for a round. Rejected with a NonFatalException when it
// was not bought; then he was told.
Promise<> spendMoney(Object* payer, const std::shared_ptr<StoreItemDefn>& token, float price,
                     const std::string& lockKey);

// Those that he cannot pay. Real money is none of them, and what he has no balance of always is.
std::vector<CurrencyPrice> tooDear(std::vector<CurrencyPrice> prices);
inline bool isTooDear(const CurrencyPrice& price) { return !tooDear({price}).empty(); }

// The steps of the above. `told` is what analytics hears of the payment. All reject as `spend` does.
struct WayToMore {
    Json::Object told;
    Ref<StoreView> openStore;
    Ref<UIView> fromView;
};
Promise<> haveEnough(std::vector<CurrencyPrice> prices, WayToMore way);
// Asks without looking whether he needs it.
Promise<> getMore(std::vector<CurrencyPrice> missing, const WayToMore& way);
// Resolves when the store has closed after he has bought enough of `currencyInNeed`, rejected when it closes otherwise.
Promise<> visitStore(StoreLoadData store, const Ref<StoreView>& isOpen = {});

}
