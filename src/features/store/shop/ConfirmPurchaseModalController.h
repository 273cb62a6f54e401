#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "features/store/PriceLabel.h"
#include "features/store/shop/PurchaseContents.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The currency that an item is nothing else but, and that flies into the wallet when it is bought.
std::optional<CurrencyType> flyingCurrency(const StoreItemDefn& item);

// Asks whether the player wants to buy something, and shows what is in it. It sells nothing itself: see Purchase.h.
class ConfirmPurchaseModalController : public UIScreen {
public:
    using LoadData = ConfirmPurchaseLoadData;

    void onPurchaseButton();
    void enableButton() { purchaseButton->setInteractable(true); }  // for another try
    // Coins and gems fly to where the player has them, then it closes. Settles in any case.
    void playAnimationAndDismiss(const Promise<>& animationPromise);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;
    void destroyed() override;
    static void describe(Fields<ConfirmPurchaseModalController>& f);

private:
    void show(const PurchaseContents& contents);
    void showInside(const BagContents& bag);
    void land();

    std::shared_ptr<LoadData> purchase;
    std::optional<Promise<>> animation;  // while coins fly

    Ref<Label> titleLabel, bodyLabel, partsLabel;
    Ref<WebImage> picture, ballPicture;
    Ref<Node> inside, chances, cards;
    Ref<Label> cardsLabel, commonLabel, rareLabel, epicLabel, ballLabel, coinsLabel, gemsLabel;
    Ref<Button> purchaseButton;
    Ref<PriceLabel> priceLabel;
    BlueprintRef flyingIcon;
};

}
