#pragma once
#include "features/store/RewardUtil.h"
#include "features/store/StoreWindows.h"

namespace Game {

class ConfirmPurchaseModalController;

// Names and pictures of prices, currencies and rewards, wherever the game shows them. Texts with prices contain
// pictures: a label shows them with Marks::Read. For a price alone use a PriceTag, see PriceLabel.h.
namespace StoreUIUtil {

inline constexpr std::string_view pinPackSpritePath = "Images/bags/pinBag_", bagSpritePath = "Images/bags/mysteryBag_";
inline constexpr std::string_view MYSTERY_BALL_ID = "mystery";  // the ball that chance chooses

std::string bagPicture(BagType type);  // the built-in one
std::string pinBagPicture(BagType type);

// The picture that stands among letters: its name, and the mark for a text. Empty for a currency without one.
std::string getSpriteByCurrencyType(CurrencyType currency);
std::string getSpriteTagByCurrencyType(CurrencyType currency, bool isDisabled);
std::string getNameByCurrencyType(CurrencyType currency);
std::string getRewardName(const IReward* reward);  // "NA" for a reward without a name
std::string timesText(std::int64_t number);        // "x1,200"

std::string getCurrencyPriceButtonText(const CurrencyPrice& currencyPrice, bool isDisabled);  // "1500 (coin)"
std::string getPriceText(const CurrencyPrice& cost);                 // "1,500 (coin)", or "Free"
std::string priceOnButton(const CurrencyPrice& cost);                // "(coin) 1,500", as on all buttons with a price
std::string getStoreItemButtonText(const StoreItemDefn& storeItem);  // with all its costs

// Asks whether the player wants to buy; the answer settles the promise in the data. Resolves with the modal once that
// is open. Rejected with a StoreException for real money, which cannot buy anything here.
Promise<Ref<ConfirmPurchaseModalController>> confirmPurchase(std::shared_ptr<ConfirmPurchaseLoadData> confirmLoadData);

}

}
