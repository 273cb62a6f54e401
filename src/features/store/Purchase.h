#pragma once
#include "features/store/StoreServiceApi.h"
#include "ui/views/UIView.h"

namespace Game {

class StoreView;

// What the player is about to buy, and what is told about it.
struct PurchaseOrder {
    StoreItem item;                  // at its first price
    std::string itemType, location;  // for analytics
    Ref<StoreView> openStoreScreen;  // when that is what sells: who has too little is led to more within it
    Ref<UIView> fromView;
    enum class AfterFailure { TriesAgain, Closes } afterFailure = AfterFailure::TriesAgain;  // of a purchase
};
struct Purchased {
    RewardedItem rewardedItem;
    std::set<std::string> previousUserClubAndBallIds;  // all others are new
    Promise<> hasFlown;  // his coins have arrived, and the question has gone; settles in any case
};

// The one way to buy something: the player sees what it is and confirms, is led to more of a currency that he has too
// little of, pays, and has it. A failure tells him why, and he can try again or close the question. Rejected with a
// NonFatalException when nothing is bought.
//
// All of it ends with the buyer, usually a screen, and so do its locks. A store that is open only scrolls to where there
// is more of a currency; then nothing comes of this purchase, and he chooses again.
Promise<Purchased> purchase(Object* buyer, PurchaseOrder order);

}
