#pragma once
#include "engine/async/Failure.h"
#include "features/store/StoreServiceApi.h"
#include "ui/views/UIView.h"

namespace Game {

class StoreView;

// What the player is about to buy, and what analytics is told about it.
struct PurchaseOrder {
    StoreItem item;                  // at its first price
    std::string itemType, location;  // for analytics
    Ref<StoreView> openStoreScreen;  // if the store itself sells it; it then leads to more of the currency
    Ref<UIView> fromView;
    enum class AfterFailure { TriesAgain, Closes };
    AfterFailure afterFailure = AfterFailure::TriesAgain;  // what the player can do with the question then
};
struct Purchased {
    RewardedItem rewardedItem;
    std::set<std::string> previousUserClubAndBallIds;  // all others are new
    Promise<> hasFlown;  // the coins have arrived and the question has closed; always settled
};

// Buys something; all purchases go through this. The player sees the item and confirms, is led to more of a currency if
// there is too little of it, pays, and gets the item. If it fails, the player is told why, and can try again or close
// the question. Rejected with a NonFatalException if nothing is bought.
//
// Everything ends with the buyer, which is usually a screen, and so do its locks. A store that is already
// open only scrolls to where more of the currency is sold. This purchase then ends without a result, and the
// player chooses again.
Promise<Purchased> purchase(Object* buyer, PurchaseOrder order);

// Tells the player that a purchase did not happen, and why, if the failure says so. Every screen that sells something
// calls it. Shows nothing if the purchase was cancelled, or while the game has a more serious message to show.
void showTransactionError(const engine::Failure& failure = {});
// What was to be bought has changed or gone since the game heard of it. Another try would fail, too.
bool isNoLongerSold(const engine::Failure& failure);

}
