#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "features/store/Interstitial.h"
#include "features/store/PriceLabel.h"
#include "features/store/Purchase.h"
#include "features/store/shop/StoreOffers.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// An offer that the server has sent: its picture, when it ends, and one button that buys it or leads to the store.
class InterstitialModalController : public UIScreen {
public:
    struct LoadData {
        std::shared_ptr<InterstitialItem> interstitialItem;
        Promise<bool> donePromise{"interstitial offer"};
        OfferOccasion occasion;
    };

    void onButton();
    void onClickableSpace();  // a tap on the picture: shows the ball that is in the offer

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void destroyed() override;
    static void describe(Fields<InterstitialModalController>& f);

private:
    template <class Kind>
    const Kind* offerAs() const {
        return offer ? dynamic_cast<const Kind*>(offer->interstitialItem.get()) : nullptr;
    }
    Promise<> loadPicture();
    void showContent();
    void updateTimer();
    void gotoStore();
    void buy();
    void showPurchasedItem(const Purchased& bought);
    void tell(const char* action) const;
    void settle(bool wentToStore);

    std::shared_ptr<LoadData> offer;
    StoreItem storeItem;
    std::optional<StoreItemDefn::ItemInfo> ball;
    std::optional<Instant> expiry;
    double shownSince = 0;  // real time

    Ref<WebImage> backgroundImage;
    Ref<Button> button;
    Ref<Label> buttonLabel, timerLabel, titleLabel, partsLabel, descriptionLabel;
    std::vector<Ref<StoreSpecialItemController>> specialItems;
    Ref<Node> timerBox;
    Ref<PriceLabel> price;
    Ref<Button> priceButton;
};
inline constexpr Window<InterstitialModalController::LoadData> interstitialModal{
    "Blueprints/Modals/OpenRewards/Interstitial"};

// The type of bag whose picture stands for the contents of an offer.
BagType determineDisplayBag(const StoreItemDefn& storeItemDefn);

}
