#pragma once
#include "engine/interface/Button.h"
#include "features/store/StoreView.h"
#include "features/store/StoreWindows.h"
#include "features/store/shop/OfferRotation.h"
#include "features/store/shop/StoreRows.h"
#include "ui/views/UIScreen.h"

namespace Game {

struct Purchased;

// The store: everything that the player can buy, in sections below each other. Tabs lead to them and follow
// the scrolling. If the player came because there was too little of a currency, the store closes by itself
// once there is enough.
class StoreScreenController : public UIScreen, public StoreView {
public:
    using LoadData = StoreLoadData;

    Promise<> gotoSection(StoreSection section, Scrolling scrolling = Scrolling::Smoothly) override;
    void showTab(int tab);

    // --- for its rows
    void choose(const StoreItem& item);  // buys it, or opens the window that sells it
    void lookAt(const StoreItem& offer, const StoreItemDefn::ItemInfo& part);
    int firstOffer(const StoreItems& offers);  // the one of these that is seen first
    void offerTurned(int index) { seenOffer = index; }
    void offerPictureFailed(const StoreItem& offer);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginHide() override;
    void closed() override;
    void dismiss() override;
    void update() override;
    void destroyed() override;
    static void describe(Fields<StoreScreenController>& f);

private:
    void updateItems();
    void turnOffers(const StoreItems& offers);
    std::vector<std::shared_ptr<StoreRowData>> rowsOf(const std::vector<StoreShelf>& shelves) const;
    void exchangeRows(std::vector<std::shared_ptr<StoreRowData>> rows);
    const StoreRowData* rowAt(float offset) const;
    const StoreRowData* headOf(StoreSection section) const;
    void goTo(StoreSection section) { gotoSection(section).ifPossible(); }
    void followScrolling();
    void processDeepLink();

    void buy(const StoreItem& item);
    void showPurchasedItem(const StoreItem& item, const Purchased& bought);
    void settleNeed(const StoreItem& item);

    std::shared_ptr<LoadData> loadData;  // none if the store was opened without a reason
    StoreItems storeItems;
    enum class Stage { Loading, Open, Leaving } stage = Stage::Loading;
    bool isOld = false;  // what is shown is out of date; it is built again once, in the next frame
    int numberOfUpdates = 0;
    OfferRotation rotation;
    int seenOffer = -1;               // the one that the player has turned to
    std::string offerWithoutPicture;  // as long as it is the first one, all offers are hidden
    StoreItem purchasedItem;          // the one that answers the need
    Ref<UIView> screenBelow;
    Promise<> scrolling = Promise<>::resolved();

    Ref<StoreList> list;
    Ref<Element> top;  // what stands above the sections
    Ref<ToggleGroup> tabs;
};

}
