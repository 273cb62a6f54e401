/*
 * Shows the balls of the bag as a list of cards that can be sorted. The list is built at load and
 * again when the sorting changes, and a tapped card leads to the window about its ball.
 */
#pragma once
#include "features/equipment/bag/InventoryList.h"
#include "features/equipment/balls/BallInventorySortController.h"
#include "ui/views/UIView.h"

namespace Game {

// The bag's balls: all that there are, or only the player's own.
class BagInventoryBallController : public UIView {
public:
    bool onlyOwned = false;
    std::string whereSelected = "Bag";  // for analytics

    void updateBallView();
    void onSortFilterChanged();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<BagInventoryBallController>& f);

private:
    void fillCard(InventoryItemController& card, const std::string& ballId);
    void openBallInfo(const std::string& ballId);

    Ref<InventoryList> ballContents;
    Ref<BallInventorySortController> ballInventorySortController;
    // Kept to tell which card has to lose its mark when another ball is selected.
    std::string selectedBallId;
};

}
