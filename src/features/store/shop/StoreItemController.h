#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "engine/interface/Look.h"
#include "features/store/PriceLabel.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/shop/OfferPart.h"
#include "models/StoreItemDefn.h"

namespace Game {

// A pack of coins or gems: its name and its picture. The card around it shows what it holds and costs.
class StoreCurrencyController : public Component {
public:
    void setItemDefn(const StoreItemDefn& item);
    static void describe(Fields<StoreCurrencyController>& f);

private:
    Ref<Label> itemName;  // hidden for a pack without a name
    Ref<WebImage> itemImage;
};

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
