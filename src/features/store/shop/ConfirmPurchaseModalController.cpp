/*
 * Shows what a store item holds and asks the player to confirm, but buys nothing itself. The
 * answer travels through the promise in purchase: the button resolves it, and closing the window
 * rejects it if it is still open. The code that waits for it makes the purchase, then calls
 * enableButton for another try or playAnimationAndDismiss to finish. A second promise, animation,
 * tells when the coins have landed; land settles it, either after the flight or when the window is
 * destroyed before that.
 */
#include "features/store/shop/ConfirmPurchaseModalController.h"

#include "analytics/AnalyticsUtils.h"
#include "core/tasks/InTime.h"
#include "core/text/Translation.h"
#include "engine/interface/Pictures.h"
#include "features/store/StoreServiceApi.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/AudioStateManager.h"
#include "ui/widgets/GolfUIUtil.h"
#include "ui/widgets/OwnCurrency.h"

namespace Game {

namespace {

const ComponentClass<ConfirmPurchaseModalController> confirmPurchaseClass("ConfirmPurchaseModalController");

// at(0) throws when the store has no club pack or the pack has no cost, so this example needs a
// store that is already filled.
const ViewExample confirmPurchaseExample(confirmPurchaseModal, [] {
    ConfirmPurchaseLoadData purchase;
    purchase.storeItemDefn = getService<StoreServiceApi>().getItemsByStoreType(StoreItemType::CLUB_PACK).at(0);
    purchase.cost = purchase.storeItemDefn->costs.at(0);
    return ViewData(std::move(purchase));
});

constexpr Seconds beforeFlight = 0.1s;
constexpr int flyingIcons = 8;

// Null means that the type has no sound of its own. beginLoad then leaves the button with the
// sound it already has.
const char* soundOf(const std::string& storeItemType) {
    if (storeItemType == StoreItemType::PREMIUM_PACK) return "Golf_UI_StoreBuyCash";
    if (storeItemType == StoreItemType::VIRTUAL_PACK) return "Golf_UI_PurchaseCoins";
    if (storeItemType == StoreItemType::LUCKY_SHOT || storeItemType == StoreItemType::MINI_GOLF ||
        storeItemType == StoreItemType::REWARD_SEASON)
        return "Golf_UI_Lucky_BuyShots";
    return nullptr;
}

void showOrHide(const Ref<Label>& label, const std::string& text) {
    label->node().setActive(!text.empty());
    label->setText(text);
}
std::string countOf(const std::optional<int>& cards) { return cards ? std::to_string(*cards) : "?"; }

}

// A special offer counts only when it holds exactly one entry: gems alone give Premium, while gems
// and a bag are two entries and give none. The interstitial window asks this too, to choose
// between waiting for the flight and showing a bag.
std::optional<CurrencyType> flyingCurrency(const StoreItemDefn& item) {
    using enum StoreItemDefn::ItemType;
    if (item.storeItemType == StoreItemType::PREMIUM_PACK) return CurrencyType::Premium;
    if (item.storeItemType == StoreItemType::VIRTUAL_PACK) return CurrencyType::Virtual;
    // The metadata is tested before its items are counted, because an offer may come without it.
    // After this line there is exactly one entry, so items[0] exists.
    if (item.storeItemType != StoreItemType::SPECIAL_OFFER || !item.metadata || item.metadata->items.size() != 1)
        return std::nullopt;
    if (item.metadata->items[0].itemType == Premium) return CurrencyType::Premium;
    if (item.metadata->items[0].itemType == Virtual) return CurrencyType::Virtual;
    return std::nullopt;
}

// Gives the labels, nodes and the button's handler their text names. purchase and animation are
// left out, as they are the state of one showing and are filled in by the code.
void ConfirmPurchaseModalController::describe(Fields<ConfirmPurchaseModalController>& f) {
    f.inherit<UIScreen>();
    using M = ConfirmPurchaseModalController;
    f("titleLabel", &M::titleLabel), f("bodyLabel", &M::bodyLabel), f("partsLabel", &M::partsLabel);
    f("picture", &M::picture), f("ballPicture", &M::ballPicture);
    f("specialItems", &M::specialItems), f("things", &M::things);
    f("inside", &M::inside), f("chances", &M::chances), f("cards", &M::cards), f("cardsLabel", &M::cardsLabel);
    f("ballRow", &M::ballRow), f("coinsRow", &M::coinsRow), f("gemsRow", &M::gemsRow);
    f("commonLabel", &M::commonLabel), f("rareLabel", &M::rareLabel), f("epicLabel", &M::epicLabel);
    f("ballLabel", &M::ballLabel), f("coinsLabel", &M::coinsLabel), f("gemsLabel", &M::gemsLabel);
    f("purchaseButton", &M::purchaseButton), f("verbLabel", &M::verbLabel), f("priceLabel", &M::priceLabel);
    f("flyingIcon", &M::flyingIcon);
    f.method("onPurchaseButton", &M::onPurchaseButton);
}

void ConfirmPurchaseModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    purchase = data.shared<LoadData>();
    // The item is used again long after loading, when the coins fly, so the window refuses to load
    // without it.
    if (!purchase || !purchase->storeItemDefn) return loadPromise.reject(NonFatalException("There is nothing to buy"));
    const StoreItemDefn& item = *purchase->storeItemDefn;
    const PurchaseContents contents = contentsOf(*purchase);
    // This may add the picture to what the load waits for, so it comes before UIScreen::beginLoad.
    show(contents);
    // A rewardItem hides the button altogether. A gift has no price to show, so the label says
    // collect and the verb is emptied.
    purchaseButton->node().setActive(!purchase->rewardItem);
    if (contents.isGift)
        verbLabel->setText(""), priceLabel->setWord(translate("common", "collect"));
    else
        priceLabel->setCosts(item.costs);
    if (const char* sound = soundOf(item.storeItemType))
        if (auto* sounds = purchaseButton->node().get<AudioStateManager>()) sounds->releaseSound = sound;
    AnalyticsUtils::sendAnalyticsViewStoreItem(contents.name, item.storeItemType);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void ConfirmPurchaseModalController::show(const PurchaseContents& contents) {
    // An empty title leaves the label with the text it has, whereas an empty body or parts text
    // hides its label.
    if (!contents.title.empty()) titleLabel->setText(contents.title);
    showOrHide(bodyLabel, contents.body);
    showOrHide(partsLabel, contents.parts);
    things->setActive(contents.isOfParts);
    if (contents.isOfParts) showParts(purchase->storeItemDefn, specialItems, *partsLabel);
    // The node stays visible if either source is named. The built-in picture is set first, so that
    // there is something to fall back on.
    picture->node().setActive(!contents.picture.empty() || !contents.pictureUrl.empty());
    if (!contents.picture.empty()) picture->setResourceImageDefaultOnFail(contents.picture);
    if (!contents.pictureUrl.empty())  // it loads before the question appears, or the built-in one stays
        addLoadDependency(inTime(picture->replaceBy(contents.pictureUrl)));
    inside->setActive(contents.inside.has_value());
    if (contents.inside) showInside(*contents.inside);
}

// A count that is not known is shown as a question mark, which keeps it apart from a real 0. The
// rows for ball, coins and gems appear only with a text, and chances disappears when all three are
// empty.
void ConfirmPurchaseModalController::showInside(const BagContents& bag) {
    cardsLabel->setText(translate("preview", bag.arePins ? "bag-pins" : "bag-clubs"));
    commonLabel->setText(countOf(bag.common));
    rareLabel->setText(countOf(bag.rare));
    epicLabel->setText(countOf(bag.epic));
    const auto showRow = [](Node& row, Label& label, const std::string& text) {
        row.setActive(!text.empty());
        label.setText(text);
    };
    showRow(*ballRow, *ballLabel, bag.ball);
    showRow(*coinsRow, *coinsLabel, bag.coins);
    showRow(*gemsRow, *gemsLabel, bag.gems);
    chances->setActive(!bag.ball.empty() || !bag.coins.empty() || !bag.gems.empty());
    // Nothing waits for this picture, so the window may appear before it has loaded.
    if (!bag.ballId.empty()) (void)GolfUIUtil::loadBallImageSetDefaultOnFail(bag.ballId, ballPicture.get());
}

void ConfirmPurchaseModalController::onPurchaseButton() {
    // Keeps a second press from coming through while the purchase runs. It stays off until
    // enableButton is called.
    purchaseButton->setInteractable(false);
    purchase->promise.resolveIfPending();
}

// The promise is read only now, because it is replaced when the player gets another try.
void ConfirmPurchaseModalController::closed() {
    // After a press of the button the promise is already settled, and closing the window changes
    // nothing. purchase is null when the load was refused for want of data.
    if (purchase) purchase->promise.rejectIfPending(NonFatalException("user cancelled"));
}
void ConfirmPurchaseModalController::destroyed() {
    // A window that goes away in mid-flight still settles the promise, so nobody waits for coins
    // that will not land.
    land();
    UIScreen::destroyed();
}

void ConfirmPurchaseModalController::land() {
    // The member is emptied before the promise is resolved. Code that runs in answer to it, or a
    // later call from destroyed, then finds nothing left to settle.
    if (const auto flown = std::exchange(animation, std::nullopt); flown) flown->resolveIfPending();
}

// Finds where the currency is counted, on the screen below or in the menu bar.
static OwnCurrency* walletOf(CurrencyType currency) {
    // A count on the Popups layer wins over one in the HUD, as the first match is returned.
    for (LayerType level : {LayerType::Popups, LayerType::HUD}) {
        const UILayer* layer = UIManager::instance()->getUILayer(level);
        for (OwnCurrency* pill : layer->node().findAllBelow<OwnCurrency>())
            if (pill->currency == currency && pill->node().isActiveInTree()) return pill;
    }
    return nullptr;
}

void ConfirmPurchaseModalController::playAnimationAndDismiss(const Promise<>& animationPromise) {
    animation = animationPromise;
    // The short wait runs on real time, so it does not depend on the pace of the game's own clock.
    callLater(this, beforeFlight, [this] {
        const auto currency = flyingCurrency(*purchase->storeItemDefn);
        // The wallet is missing in two cases: the item is more than plain currency, or its counter
        // is not visible.
        const OwnCurrency* wallet = currency ? walletOf(*currency) : nullptr;
        const Promise<> flown("coins on their way");
        // This is set up before flown can be resolved, so the flight and the case without one end
        // alike: animation is settled first, then the window closes.
        flown.then(this, [this] {
            land();
            dismiss();
        });
        // Without a target the flight is skipped, and the step above closes the window.
        if (!wallet) return flown.resolve();
        const char* icon = *currency == CurrencyType::Premium ? "gem" : "coin";
        GolfUIUtil::playAnimationAndDismiss(flown, world().part<Pictures>().find(icon), flyingIcon,
                                            picture->node().position(), wallet->node().position(), flyingIcons, 1,
                                            &node());
    }).onRealTime();
}

}
