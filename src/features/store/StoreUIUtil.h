#pragma once
#include "features/store/ConfirmPurchase.h"
#include "features/store/RewardUtil.h"

namespace Game {

class ConfirmPurchaseModalController;

// How prices, currencies and rewards are called and drawn, wherever the game shows them. Texts with prices hold
// pictures: a label takes them with Marks::Read. A price alone stands in a PriceTag, see PriceLabel.h.
namespace StoreUIUtil {

inline constexpr std::string_view pinPackSpritePath = "Images/bags/pinBag_", bagSpritePath = "Images/bags/mysteryBag_";
inline constexpr std::string_view MYSTERY_BALL_ID = "mystery";  // the ball that chance chooses

// The picture between letters, by its name and as a mark. Empty for a currency without one.
std::string getSpriteByCurrencyType(CurrencyType currency);
std::string getSpriteTagByCurrencyType(CurrencyType currency, bool isDisabled);
std::string getNameByCurrencyType(CurrencyType currency);
std::string getRewardName(const IReward* reward);  // "NA" for what has none

std::string getCurrencyPriceButtonText(const CurrencyPrice& currencyPrice, bool isDisabled);  // "1500 (coin)"
std::string getPriceText(const CurrencyPrice& cost);                 // "1,500 (coin)", or "Free"
std::string getStoreItemButtonText(const StoreItemDefn& storeItem);  // of all its costs

// Asks whether the player wants to buy; his answer is the data's own promise. Resolves with the modal once that is
// there. Rejected with a StoreException for real money, which buys nothing here.
Promise<Ref<ConfirmPurchaseModalController>> confirmPurchase(std::shared_ptr<ConfirmPurchaseLoadData> confirmLoadData);

}

}
