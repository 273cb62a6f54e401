/*
 * Draws the tabs of the collection's menu and the rows of its list. A row receives some balls and
 * a view shared with the other rows, and hands both to its places, where each card is filled from
 * them. What a card shows is worked out at that moment, so a new sort order or a changed
 * collection reaches it through new rows. A tap opens the ball's own screen with what the card has
 * stored.
 */
#include "features/equipment/collection/BallCollectionItems.h"

#include "core/services/ServiceLocator.h"
#include "engine/blueprint/States.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/collection/BallCollectionSort.h"
#include "features/store/StoreServiceApi.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<BallCategoryItemController> ballCategoryItemClass("BallCategoryItemController");

void BallCategoryItemController::describe(Fields<BallCategoryItemController>& f) {
    f("ballImage", &BallCategoryItemController::ballImage);
    f("categoryNameText", &BallCategoryItemController::categoryNameText);
    f("ballQuantityText", &BallCategoryItemController::ballQuantityText);
    f.method("onPressed", &BallCategoryItemController::onPressed);
}

void BallCategoryItemController::setItemDefn(Category category,
                                             std::function<void(BallCategoryItemController&)> chosen) {
    // The argument is moved from here, so the lines below must read the stored copy and not the
    // parameter.
    shown = std::move(category), updateCategoriesCallback = std::move(chosen);
    categoryNameText->setText(shown.name);
    ballQuantityText->setText(shown.amount());
    GolfUIUtil::loadBallImageSetDefaultOnFail(shown.id, ballImage.get());
}

// Changes the flag and the look without calling back. The screen can therefore clear the other
// tabs without starting a new selection for each.
void BallCategoryItemController::setSelected(bool selected) {
    isSelected = selected;
    setState(node(), selected ? "selected" : "");
}

void BallCategoryItemController::onPressed() {
    setSelected(true);
    updateCategoriesCallback(*this);
}

namespace {
const ComponentClass<BallCollectionItemController> ballCollectionItemClass("BallCollectionItemController");
const ComponentClass<BallCollectionItemContainerController> ballCollectionRowClass(
    "BallCollectionItemContainerController");
// The list type is an alias of a template, so the name it is registered under has to be spelled
// out here.
const ComponentClass<BallCollectionList> ballCollectionListClass("BallCollectionList");
}

void BallCollectionItemController::describe(Fields<BallCollectionItemController>& f) {
    f("card", &BallCollectionItemController::card);
    f("ballBuy", &BallCollectionItemController::ballBuy);
    f("ballNameText", &BallCollectionItemController::ballNameText);
    f("titleText", &BallCollectionItemController::titleText);
    f("statsText", &BallCollectionItemController::statsText);
    f("ballImage", &BallCollectionItemController::ballImage);
    f("rarity", &BallCollectionItemController::rarity);
    f.method("onClick", &BallCollectionItemController::onClick);
}

void BallCollectionItemController::setItemDefn(std::shared_ptr<BallProgressionItem> ball,
                                               std::shared_ptr<const BallCollectionViewed> of) {
    // Both are kept for onClick. The view also has to stay alive for the reference to its
    // collection taken below.
    ballProgressionItem = std::move(ball), viewed = std::move(of);
    const std::string& id = ballProgressionItem->ballId;
    const BallCollection& collection = viewed->player.userSummary.ballCollection;
    // The entry itself decides, not the amount stored in it.
    const bool isOwned = collection.ballsAcquired.contains(id);
    // In another player's collection nothing is offered for sale, and the store isn't even asked.
    isPurchaseable = viewed->isOwn && getService<StoreServiceApi>().isBallCurrentlyPurchasable(id);
    setState(*card, isOwned ? "collected" : "uncollected");
    ballBuy->setActive(isPurchaseable);
    ballNameText->setText(ballProgressionItem->getName());
    rarity->show(ballProgressionItem->cardType);
    GolfUIUtil::loadBallImageSetDefaultOnFail(id, ballImage.get());
    // For a ball that the player has never had, only the release date is told.
    const bool isTold = isOwned || viewed->sort == BallCollectionSortType::DATE_LAUNCHED;
    // An owned ball may have no stats, in which case figureOf receives a null pointer. An untold
    // ball gets an empty figure, which clears whatever the two labels said before: sorted by
    // eagles, an uncollected card shows neither title nor value.
    const BallFigure figure =
        isTold ? figureOf(*ballProgressionItem, viewed->sort, collection.ballStats.get(id)) : BallFigure();
    titleText->setText(figure.title);
    statsText->setText(figure.value);
}

void BallCollectionItemController::onClick() {
    // A place that hasn't been given a ball has nothing to open, and its view would be null too.
    if (!ballProgressionItem) return;
    // Passes on the answer found when the card was filled, so the buy button there matches the
    // sign on this card.
    openWindow(ballBioScreen, {ballProgressionItem, viewed->player, isPurchaseable});
}

void BallCollectionItemContainerController::describe(Fields<BallCollectionItemContainerController>& f) {
    f("ballCollectionItemList", &BallCollectionItemContainerController::ballCollectionItemList);
}

void BallCollectionItemContainerController::show(const BallCollectionRow& row) {
    // A place needs the row's view besides its ball, hence the lambda. The row that closes the
    // list brings no balls.
    fillPlaces(ballCollectionItemList, row.balls,
               [&](auto& place, const auto& ball) { place.setItemDefn(ball, row.viewed); });
}

}
