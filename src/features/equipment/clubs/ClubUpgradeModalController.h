/*
 * Declares a window that shows one store offer with the club it is for, and lets the player buy it
 * or open a comparison.
 */
#pragma once
#include "features/equipment/ClubWindows.h"
#include "features/equipment/clubs/InventoryItemPreviewController.h"
#include "features/store/PriceLabel.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A club that the store offers today: cards for the player's own, or the club itself.
class ClubUpgradeModalController : public UIScreen {
public:
    using LoadData = ClubUpgradeLoadData;

    void onUpgradePress();
    void onComparePress();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<ClubUpgradeModalController>& f);

private:
    void refresh();
    void buy();

    // offer can be replaced by a fresher one while the window is open, whereas club keeps the
    // level 1 entry it was loaded with.
    std::shared_ptr<DailyClubStoreItemDefn> offer;
    std::shared_ptr<ClubProgressionItem> club;
    Ref<Label> titleLabel, subTitleLabel, cardLimitLabel;
    Ref<PriceLabel> priceLabel;
    Ref<InventoryItemController> inventoryItem;
    Ref<Button> upgradeButton, compareButton;
    std::vector<Ref<ClubInfoRow>> rows;
};

}
