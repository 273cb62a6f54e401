#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Look.h"
#include "features/store/PriceLabel.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/shop/OfferPart.h"
#include "features/store/shop/StoreCurrencyController.h"

namespace Game {

// One thing that the store sells, on a card: its picture, its name, how much of it there is, and its price.
class StoreItemController : public Component {
public:
    void setItemDefn(const StoreItem& item);
    void buy();  // tells the store; called by the blueprint
    void created() override;
    static void describe(Fields<StoreItemController>& f);

private:
    void showCard(const OfferPart& card);
    void showPack(const StoreItemDefn& item);
    void showOwned();  // how many cards of a club the player has for its next level

    StoreItem storeItemDefn;
    Ref<Face> ground;
    Ref<WebImage> itemImage;
    Ref<Label> itemName, bottomLabel, ownedLabel;
    Ref<Node> owned;
    Ref<BarLook> ownedBar;
    Ref<PriceLabel> price;
    Ref<StoreCurrencyController> storeCurrencyController;  // on the same card
};

}
