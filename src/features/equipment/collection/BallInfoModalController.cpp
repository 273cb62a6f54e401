#include "features/equipment/collection/BallInfoModalController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/equipment/InventoryEvents.h"
#include "features/store/Purchase.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<BallInfoModalController> ballInfoModalClass("BallInfoModalController");
const ViewExample ballInfoExample(ballInfoModal, [] {
    return ViewData(
        BallInfoLoadData{.ballProgressionItem = getService<InventoryServiceApi>().getBallProgressionItem("dewdrop")});
});

constexpr const char* battleLobby = "battle-lobby";  // where nothing is sold

}

void previewBall(const std::string& ballId, int quantity, const std::string& where) {
    if (const auto ball = getService<InventoryServiceApi>().getBallProgressionItem(ballId))
        openWindow(ballInfoModal, {.ballProgressionItem = ball,
                                   .whereSelected = where,
                                   .forceChangeQuanity = quantity,
                                   .isSpecialOffer = true});
}

void BallInfoModalController::describe(Fields<BallInfoModalController>& f) {
    f.inherit<UIScreen>();
    using M = BallInfoModalController;
    f("ballNameLabel", &M::ballNameLabel), f("quantityLabel", &M::quantityLabel), f("rarity", &M::rarity);
    f("ball3D", &M::ball3D), f("ballAttributes", &M::ballAttributes), f("ballAttributesBack", &M::ballAttributesBack);
    f("sides", &M::sides), f("ballInfoButton", &M::ballInfoButton), f("buttonGroup", &M::buttonGroup);
    f("selectedLabel", &M::selectedLabel), f("selectButton", &M::selectButton);
    f("purchaseBallsContainer", &M::purchaseBallsContainer), f("purchaseOptions", &M::purchaseOptions);
    f.method("selectBall", &M::selectBall);
    f.method("onClickInfoButton", &M::onClickInfoButton);
}

void BallInfoModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    loadData = data.shared<BallInfoLoadData>();
    if (!loadData || !loadData->ballProgressionItem)
        return loadPromise.reject(std::invalid_argument("The window of a ball needs one"));
    ballNameLabel->setText(loadData->ballProgressionItem->getName());
    rarity->show(loadData->ballProgressionItem->cardType);
    ball3D->setBall(ballId());
    const bool hasAttributes = ballAttributes->setBallProgressionItem(loadData->ballProgressionItem);
    ballAttributesBack->setBallProgressionItem(loadData->ballProgressionItem);
    ballInfoButton->setActive(hasAttributes);
    showPurchaseOptions();
    refreshUI();
    // A purchase or another window may change how many balls the player has.
    hear<InventoryBallUpdatedEvent>(this, [this](const InventoryBallUpdatedEvent&) { refreshUI(); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void BallInfoModalController::showPurchaseOptions() {
    const StoreItems options = getService<StoreServiceApi>().getBallOptionItems(ballId());
    const auto gems = getService<UserServiceApi>().getCurrency(CurrencyType::Premium);
    for (std::size_t i = 0; i < purchaseOptions.size(); ++i) {
        auto& slot = purchaseOptions[i];
        const bool isOffered = i < options.size() && !options[i]->costs.empty();
        slot->node().setActive(isOffered);
        if (!isOffered) continue;
        const StoreItem& option = options[i];
        const bool isDisabled = loadData->disableOOCFlow && option->costs[0].price > float(gems);
        slot->setData(ballId(), option->metadata ? option->metadata->quantity : 0, option->costs[0], isDisabled);
        slot->purchaseButton->onClick.subscribe(this, [this, option] { buy(option); });
    }
}

void BallInfoModalController::refreshUI() {
    const BallProgressionItem& ball = *loadData->ballProgressionItem;
    const User& user = player();
    auto& inventory = getService<InventoryServiceApi>();
    const auto owned = inventory.getUserInventoryBall(user, ballId());
    const auto selected = inventory.getSelectedBall(user);
    const int quantity = owned ? owned->quantity : 0;
    const bool isUnlimited = ball.refillType == RefillType::unlimited;

    const bool isOnlyShown = loadData->isSpecialOffer && !loadData->forceIsPurchaseable;
    const bool isSold = ball.refillType == RefillType::refillable || loadData->forceIsPurchaseable;
    const bool hasOptions = std::ranges::any_of(purchaseOptions, [](auto& slot) { return slot->node().isActive(); });
    purchaseBallsContainer->setActive(!isOnlyShown && isSold && hasOptions && loadData->whereSelected != battleLobby);
    buttonGroup->setActive(!isOnlyShown);

    const bool canBeSelected = selected && selected->ballId != ballId();
    selectButton->node().setActive(canBeSelected);
    selectButton->setInteractable(quantity > 0 || isUnlimited);
    selectedLabel->setActive(!canBeSelected);

    const bool isGiven = loadData->forceChangeQuanity >= 0;
    const std::string amount = toText(isGiven ? loadData->forceChangeQuanity : quantity, NumberFormat::Thousands);
    quantityLabel->setText(isUnlimited && !isGiven ? "--" : amount);
}

void BallInfoModalController::onClickInfoButton() {
    isInfoButtonEnabled = !isInfoButtonEnabled;
    setState(*sides, isInfoButtonEnabled ? "on" : "");
}

void BallInfoModalController::selectBall() {
    if (loadData->overrideSelectAction) {
        loadData->overrideSelectAction();
        return dismiss();
    }
    const User& user = player();
    if (user.inventory->selectedBag().selectedBallId == ballId()) return;
    lockedWhile("SELECT_BALL_LOCK", getService<InventoryServiceApi>().selectBall(user, ballId(), "infoModal"))
        .then(this, [this] { dismiss(); })
        .catchError(tellFailure);  // it stays open, for another try
}

void BallInfoModalController::buy(const StoreItem& option) {
    purchase(this, {.item = option, .itemType = "store_item", .location = loadData->whereSelected})
        .then(this, [this] { refreshUI(); })
        .orTold();  // the player was told, or has changed their mind
}

void BallInfoModalController::dismiss() {
    UIScreen::dismiss();
    if (loadData && loadData->dismissAction) loadData->dismissAction();
}

}
