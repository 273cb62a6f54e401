#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "features/store/PriceLabel.h"
#include "features/store/shop/PurchaseContents.h"
#include "features/store/shop/StoreOffers.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The currency that flies into the wallet when this item is bought. None if the item holds anything else.
std::optional<CurrencyType> flyingCurrency(const StoreItemDefn& item);

// Asks whether the player wants to buy something, and shows what is in it. The purchase itself is in Purchase.h.
class ConfirmPurchaseModalController : public UIScreen {
public:
    using LoadData = ConfirmPurchaseLoadData;

    void onPurchaseButton();
    void enableButton() { purchaseButton->setInteractable(true); }  // for another try
    // Coins and gems fly to the player's wallet, then the window closes. The promise is settled in any case.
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
    std::vector<Ref<StoreSpecialItemController>> specialItems;
    Ref<Node> things;  // these, in place of the picture
    Ref<Node> inside, chances, cards, ballRow, coinsRow, gemsRow;
    Ref<Label> cardsLabel, commonLabel, rareLabel, epicLabel, ballLabel, coinsLabel, gemsLabel;
    Ref<Button> purchaseButton;
    Ref<Label> verbLabel;
    Ref<PriceLabel> priceLabel;
    BlueprintRef flyingIcon;
};

}
