#pragma once
#include "engine/interface/Button.h"
#include "features/store/OpenStore.h"
#include "features/store/StoreView.h"
#include "features/store/shop/OfferRotation.h"
#include "features/store/shop/StoreRows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Everything that the player can buy, in sections below each other. Tabs lead to them and follow the scrolling. Whoever
// came because he had too little of something goes back by himself once he has enough.
class StoreScreenController : public UIScreen, public StoreView {
public:
    using LoadData = StoreLoadData;

    Promise<> gotoSection(StoreSection section, Scrolling scrolling = Scrolling::Smoothly) override;
    void showTab(int tab);

    // --- for its rows
    void choose(const StoreItem& item);  // buys it, or opens the window that does
    void lookAt(const StoreItem& offer, const StoreItemDefn::ItemInfo& part);
    int firstOffer(const StoreItems& offers);  // the one that is seen first, of those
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
    std::vector<std::shared_ptr<StoreRowData>> rowsOf(const std::vector<StoreShelf>& shelves) const;
    void exchangeRows(std::vector<std::shared_ptr<StoreRowData>> rows);
    const StoreRowData* rowAt(float offset) const;
    const StoreRowData* headOf(StoreSection section) const;
    void goTo(StoreSection section) { gotoSection(section).ifPossible(); }
    void followScrolling();
    void processDeepLink();

    void buy(const StoreItem& item);
    void showPurchasedItem(const StoreItem& item, const RewardedItem& rewarded, const std::set<std::string>& owned);
    void settleNeed(const StoreItem& item);

    std::shared_ptr<LoadData> loadData;  // none when the store was only opened
    StoreItems storeItems;
    enum class Stage { Loading, Open, Leaving } stage = Stage::Loading;
    bool isOld = false;  // what is shown; built again in the next frame, however often it has changed until then
    int numberOfUpdates = 0;
    OfferRotation rotation;
    int seenOffer = -1;               // that the player has turned to
    std::string offerWithoutPicture;  // hides all offers as long as it leads them
    StoreItem purchasedItem;          // that answers the need
    Ref<UIView> screenBelow;
    Promise<> scrolling = Promise<>::resolved();

    Ref<StoreList> list;
    Ref<Element> top;  // what stands above the sections
    Ref<ToggleGroup> tabs;
};

}
