/*
 * Shows a window about a single ball, where the player can read its attributes, put it into the
 * bag or buy packs of it. Loading keeps the data given by the opener, fetches the packs on sale
 * and connects each pack slot to a purchase. After that, one refresh method derives all that
 * depends on the inventory; it runs again after a purchase and whenever the inventory reports a
 * change. Flags in the load data can hide the selling and selecting parts, replace the shown
 * amount or replace what selecting does. A small helper at the end opens the same window as a mere
 * preview.
 */
#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/balls/BallAttributesController.h"
#include "features/equipment/balls/UIBall3D.h"
#include "features/equipment/collection/RarityDots.h"
#include "features/store/PriceLabel.h"
#include "features/store/Purchase.h"
#include "features/store/Spending.h"
#include "features/store/StoreServiceApi.h"
#include "play/ui/PanelApis.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

constexpr const char* battleLobby = "battle-lobby";  // where nothing is sold

// One pack of a ball: how many balls it holds, and what it costs. The blueprint is Components/PurchaseBallsItem. The
// window around it decides what its button does.
class PurchaseBallsItemController : public Component {
public:
    // Public because the window subscribes to its clicks; setData only decides whether it can be
    // pressed.
    Ref<Button> purchaseButton;

    // The ball turns. A disabled pack is grey, still, and cannot be pressed.
    void setData(const std::string& ballId, int quantity, const CurrencyPrice& currencyPrice, bool disabled) {
        numBallsLabel->setText(toText(quantity, NumberFormat::Thousands));
        purchaseCostLabel->setCosts({currencyPrice});
        purchaseButton->setInteractable(!disabled);
        // Inactive nodes are included because the picture and the turning ball are switched on and
        // off just below, and whichever appears must already have the right tint. Passing false
        // also takes the grey away again when a pack becomes affordable.
        for (Graphic* graphic : node().findAllBelow<Graphic>(Inactive::Include)) graphic->setGreyed(disabled);
        turning->setActive(!disabled);
        ballImage->node().setActive(disabled);
        // Only the view that is now visible is given the ball.
        if (disabled)
            GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, ballImage.get());
        else
            ball3D->setBall(ballId);
    }

    static void describe(Fields<PurchaseBallsItemController>& f) {
        f("purchaseButton", &PurchaseBallsItemController::purchaseButton);
        f("ballImage", &PurchaseBallsItemController::ballImage);
        f("ball3D", &PurchaseBallsItemController::ball3D), f("turning", &PurchaseBallsItemController::turning);
        f("numBallsLabel", &PurchaseBallsItemController::numBallsLabel);
        f("purchaseCostLabel", &PurchaseBallsItemController::purchaseCostLabel);
    }

private:
    Ref<WebImage> ballImage;
    Ref<SpinBallApi> ball3D;
    Ref<Node> turning;
    Ref<Label> numBallsLabel;
    Ref<PriceLabel> purchaseCostLabel;
};
const ComponentClass<PurchaseBallsItemController> purchaseBallsClass("PurchaseBallsItemController");

// The window about one ball: what it does, how many of it the player has, the flag that puts it into the bag, and packs
// of it to buy. Its back says in words what the ball does.
class BallInfoModalController : public UIScreen {
public:
    using LoadData = BallInfoLoadData;

    void selectBall() {
        // An action supplied by the opener replaces the inventory call entirely, and the window
        // closes right after it.
        if (loadData->overrideSelectAction) {
            loadData->overrideSelectAction();
            return dismiss();
        }
        const User& user = player();
        // With this ball already in the bag, nothing is sent and the window stays open.
        if (user.inventory->selectedBag().selectedBallId == ballId()) return;
        lockedWhile("SELECT_BALL_LOCK", getService<InventoryServiceApi>().selectBall(user, ballId(), "infoModal"))
            .then(this, [this] { dismiss(); })
            .catchError(tellFailure);  // it stays open, for another try
    }

    // Turns it over.
    void onClickInfoButton() {
        isInfoButtonEnabled = !isInfoButtonEnabled;
        setState(*sides, isInfoButtonEnabled ? "on" : "");
        chips->setAlpha(isInfoButtonEnabled ? 0 : 1);  // its back says the same, with more words
    }

    // Reads the player and the inventory afresh on each call, so it can be repeated at any time
    // once loadData and packs are set.
    void refreshUI() {
        const BallProgressionItem& ball = *loadData->ballProgressionItem;
        const User& user = player();
        auto& inventory = getService<InventoryServiceApi>();
        const auto owned = inventory.getUserInventoryBall(user, ballId());
        const auto selected = inventory.getSelectedBall(user);
        const int quantity = owned ? owned->quantity : 0;
        const bool isUnlimited = ball.refillType == RefillType::unlimited;

        // Has to run before hasOptions is worked out, because it switches the slots on or off and
        // their active state is what gets counted.
        showPurchaseOptions();
        // A special offer hides both the packs and the select group, unless forceIsPurchaseable is
        // set, which also lets a ball be sold that is not refillable.
        const bool isOnlyShown = loadData->isSpecialOffer && !loadData->forceIsPurchaseable;
        const bool isSold = ball.refillType == RefillType::refillable || loadData->forceIsPurchaseable;
        const bool hasOptions =
            std::ranges::any_of(purchaseOptions, [](auto& slot) { return slot->node().isActive(); });
        purchaseBallsContainer->setActive(!isOnlyShown && isSold && hasOptions &&
                                          loadData->whereSelected != battleLobby);
        buttonGroup->setActive(!isOnlyShown);

        const bool canBeSelected = selected && selected->ballId != ballId();
        selectButton->node().setActive(canBeSelected);
        // With none left, the button is still shown but cannot be pressed, unless the ball is
        // unlimited.
        selectButton->setInteractable(quantity > 0 || isUnlimited);
        selectedLabel->setActive(!canBeSelected);

        // Zero counts as a given amount; only a negative number means none. A given 25 is shown as
        // 25 even for an unlimited ball, but it does not affect whether the ball can be selected.
        const bool isGiven = loadData->forceChangeQuanity >= 0;
        const std::string amount = toText(isGiven ? loadData->forceChangeQuanity : quantity, NumberFormat::Thousands);
        quantityLabel->setText(isUnlimited && !isGiven ? translate("inventory", "unlimited") : amount);
    }

    void dismiss() override {
        UIScreen::dismiss();
        // loadData is null if beginLoad refused its data, so it is checked before the opener's
        // action is run.
        if (loadData && loadData->dismissAction) loadData->dismissAction();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        loadData = data.shared<BallInfoLoadData>();
        // Refusing here, before anything is subscribed, protects ballId() and refreshUI(), which
        // follow these pointers unchecked.
        if (!loadData || !loadData->ballProgressionItem)
            return loadPromise.reject(std::invalid_argument("The window of a ball needs one"));
        ballNameLabel->setText(loadData->ballProgressionItem->getName());
        rarity->show(loadData->ballProgressionItem->cardType);
        ball3D->setBall(ballId());
        const bool hasAttributes = ballAttributes->setBallProgressionItem(loadData->ballProgressionItem);
        ballAttributesBack->setBallProgressionItem(loadData->ballProgressionItem);
        // Without attributes there is nothing to read on the back, so the button that turns the
        // window over is hidden.
        ballInfoButton->setActive(hasAttributes);
        packs = getService<StoreServiceApi>().getBallOptionItems(ballId());
        // The index is captured, not the pack, so a press buys what packs holds at that position.
        // Slots beyond the last pack are switched off by showPurchaseOptions, which refreshUI
        // calls below.
        for (std::size_t i = 0; i < purchaseOptions.size(); ++i)
            purchaseOptions[i]->purchaseButton->onClick.subscribe(this, [this, i] { buy(packs[i]); });
        refreshUI();
        // A purchase or another window may change how many balls the player has.
        hear<InventoryBallUpdatedEvent>(this, [this](const InventoryBallUpdatedEvent&) { refreshUI(); });
        // The base class receives the promise last, when the window is already filled.
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<BallInfoModalController>& f) {
        f.inherit<UIScreen>();
        using M = BallInfoModalController;
        f("ballNameLabel", &M::ballNameLabel), f("quantityLabel", &M::quantityLabel), f("rarity", &M::rarity);
        f("ball3D", &M::ball3D), f("ballAttributes", &M::ballAttributes),
            f("ballAttributesBack", &M::ballAttributesBack);
        f("chips", &M::chips);
        f("sides", &M::sides), f("ballInfoButton", &M::ballInfoButton), f("buttonGroup", &M::buttonGroup);
        f("selectedLabel", &M::selectedLabel), f("selectButton", &M::selectButton);
        f("purchaseBallsContainer", &M::purchaseBallsContainer), f("purchaseOptions", &M::purchaseOptions);
        f.method("selectBall", &M::selectBall);
        f.method("onClickInfoButton", &M::onClickInfoButton);
    }

private:
    // After a purchase, the other packs may be too dear.
    void showPurchaseOptions() {
        for (std::size_t i = 0; i < purchaseOptions.size(); ++i) {
            auto& slot = purchaseOptions[i];
            // With three packs and five slots, the last two slots are hidden. A pack without costs
            // is hidden as well, since costs[0] is read below.
            const bool isOffered = i < packs.size() && !packs[i]->costs.empty();
            slot->node().setActive(isOffered);
            if (!isOffered) continue;
            const StoreItemDefn& pack = *packs[i];
            // A pack that is too dear is greyed only if disableOOCFlow is set; otherwise it can
            // still be pressed, and purchase() deals with it.
            const bool isDisabled = loadData->disableOOCFlow && isTooDear(pack.costs[0]);
            slot->setData(ballId(), pack.metadata ? pack.metadata->quantity : 0, pack.costs[0], isDisabled);
        }
    }

    void buy(const StoreItem& pack) {
        purchase(this, {.item = pack, .itemType = "store_item", .location = loadData->whereSelected})
            .then(this, [this] { refreshUI(); })
            .orTold();  // the player was told, or has changed their mind
    }

    // Valid only after beginLoad has accepted its data. The reference points into the ball that
    // loadData keeps alive.
    const std::string& ballId() const { return loadData->ballProgressionItem->ballId; }

    std::shared_ptr<const BallInfoLoadData> loadData;
    // Matched with purchaseOptions by position; packs beyond the number of slots are not shown.
    StoreItems packs;
    bool isInfoButtonEnabled = false;  // its back is seen

    Ref<Label> ballNameLabel, quantityLabel;
    Ref<RarityDots> rarity;
    Ref<UIBall3D> ball3D;
    Ref<BallAttributesController> ballAttributes, ballAttributesBack;
    Ref<CanvasGroup> chips;
    Ref<Node> sides, ballInfoButton, buttonGroup, selectedLabel, purchaseBallsContainer;
    Ref<Button> selectButton;
    std::vector<Ref<PurchaseBallsItemController>> purchaseOptions;
};
const ComponentClass<BallInfoModalController> ballInfoModalClass("BallInfoModalController");

const ViewExample ballInfoExample(ballInfoModal, [] {
    return ViewData(
        BallInfoLoadData{.ballProgressionItem = getService<InventoryServiceApi>().getBallProgressionItem("dewdrop")});
});

}

// Does nothing if the id yields no ball. The quantity is shown in place of the player's own
// amount, unless it is negative.
void previewBall(const std::string& ballId, int quantity, const std::string& where) {
    if (const auto ball = getService<InventoryServiceApi>().getBallProgressionItem(ballId))
        openWindow(ballInfoModal, {.ballProgressionItem = ball,
                                   .whereSelected = where,
                                   .forceChangeQuanity = quantity,
                                   .isSpecialOffer = true});
}

}
