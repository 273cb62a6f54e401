#pragma once
#include "engine/interface/Button.h"
#include "features/store/shop/StoreRows.h"
#include "ui/lists/QorGeneralScrollSnap.h"
#include "ui/lists/ScrollModels.h"

namespace Game {

// One thing in an offer. A tap shows it alone.
class StoreSpecialItemController : public Component {
public:
    void setItemDefn(const StoreItem& offer, const StoreItemDefn::ItemInfo& item);
    void look();
    static void describe(Fields<StoreSpecialItemController>& f);

private:
    StoreItem storeItemDefn;
    StoreItemDefn::ItemInfo itemInfo;
    Ref<WebImage> itemImage;
    Ref<Label> itemName, itemQuantity;
};

// Shows the things in an offer, as far as there are places for them. The list below names them all. Without an offer,
// all of it is hidden.
void showParts(const StoreItem& offer, const std::vector<Ref<StoreSpecialItemController>>& places, Label& list);

struct StoreOfferModel : LazyGeneralItemModel {
    explicit StoreOfferModel(StoreItem offer) : LazyGeneralItemModel("OfferCard"), offer(std::move(offer)) {}
    StoreItem offer;
};

// A special offer: its contents, how long it lasts, what it saves and what it costs.
class StoreSpecialOfferController : public LazyItemOf<StoreOfferModel> {
public:
    void updateTimer();
    void buy();
    void created() override;
    static void describe(Fields<StoreSpecialOfferController>& f);

private:
    void show(StoreOfferModel& model) override;
    void showTag();

    StoreItem storeItemDefn;
    Ref<Node> discountBadge, offerEndsTimer, tag;
    Ref<Label> discountLabel, timerLabel, tagLabel, titleLabel, partsLabel;
    Ref<WebImage> backgroundImage;
    Ref<PriceLabel> price;
    std::vector<Ref<StoreSpecialItemController>> specialItems;
};

// All special offers. One of them is in sight, and the player turns them like pages.
class StoreOffersRow : public StoreRow {
public:
    void created() override;
    static void describe(Fields<StoreOffersRow>& f);

private:
    void UpdateImmediateData() override;
    Ref<QorGeneralScrollAdapter> offers;
    Ref<QorGeneralScrollSnap> snap;
    Ref<Node> dots;
    bool isTurning = false;  // by the program: without a sound, and not as the player's choice
};

}
