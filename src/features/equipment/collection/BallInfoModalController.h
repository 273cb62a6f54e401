#pragma once
#include "engine/interface/Button.h"
#include "features/equipment/BallInfoLoadData.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/balls/BallAttributesController.h"
#include "features/equipment/balls/UIBall3D.h"
#include "features/equipment/collection/RarityDots.h"
#include "features/store/PurchaseBallsItemController.h"
#include "features/store/StoreServiceApi.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The window about one ball: what it does, how many of it the player has, the flag that puts it into the bag, and packs
// of it to buy. Its back says in words what the ball does.
class BallInfoModalController : public UIScreen {
public:
    using LoadData = BallInfoLoadData;

    void selectBall();
    void onClickInfoButton();  // turns it over
    void refreshUI();
    void dismiss() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BallInfoModalController>& f);

private:
    void showPurchaseOptions();
    void buy(const StoreItem& option);
    const std::string& ballId() const { return loadData->ballProgressionItem->ballId; }

    std::shared_ptr<const BallInfoLoadData> loadData;
    bool isInfoButtonEnabled = false;  // its back is seen

    Ref<Label> ballNameLabel, quantityLabel;
    Ref<RarityDots> rarity;
    Ref<UIBall3D> ball3D;
    Ref<BallAttributesController> ballAttributes, ballAttributesBack;
    Ref<Node> sides, ballInfoButton, buttonGroup, selectedLabel, purchaseBallsContainer;
    Ref<Button> selectButton;
    std::vector<Ref<PurchaseBallsItemController>> purchaseOptions;
};

}
