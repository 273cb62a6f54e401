/*
 * Lets the player look through the balls, pick one and put it in play during a round. `updateUI`
 * sorts the balls on offer, fills the list and refreshes the header. A tap goes to `pick`, which
 * holds the ball in `ballToEquip` until `onEquipButton` asks the inventory service to select it;
 * `currentSelectedBall` is the one in play and changes through events. `shownBall` chooses between
 * the two for the mark and the header. What the player does is also published as events, and the
 * methods at the end take such steps from a replay.
 */
#include "features/equipment/balls/BallChangeController.h"

#include "account/UserServiceApi.h"
#include "core/CrashManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "play/modes/GearInPlay.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<BallChangeController> ballChangeControllerClass("BallChangeController");
constexpr double doubleTapTime = 0.5;  // seconds

}

void BallChangeController::BallAttributeItem::describe(Fields<BallAttributeItem>& f) {
    f("attributeItem", &BallAttributeItem::attributeItem);
    f("highlight", &BallAttributeItem::highlight);
}

void BallChangeController::describe(Fields<BallChangeController>& f) {
    using C = BallChangeController;
    f.inherit<UIView>();
    f("ballChangeList", &C::ballChangeList), f("pages", &C::pages), f("ballSortController", &C::ballSortController);
    f("selectedBallText", &C::selectedBallText), f("equipButton", &C::equipButton);
    f("firstRowContainer", &C::firstRowContainer), f("firstRowAttributes", &C::firstRowAttributes);
    f("secondRowContainer", &C::secondRowContainer), f("secondRowAttributes", &C::secondRowAttributes);
    f.method("onEquipButton", &C::onEquipButton);
    f.method("getFirstRowAttributeInfo", &C::getFirstRowAttributeInfo);
    f.method("getSecondRowAttributeInfo", &C::getSecondRowAttributeInfo);
    f.method("onFilterDropdownValueChanged", &C::onFilterDropdownValueChanged);
    f.method("onToggleBallSortOrderChanged", &C::onToggleBallSortOrderChanged);
}

void BallChangeController::created() {
    UIView::created();
    // Both are set before the first `showItems`, which cuts the rows by `cardsInRow` and has
    // `fill` draw the cards.
    ballChangeList->cardsInRow = MAX_BALLS_PER_PAGE;
    ballChangeList->fill = [this](InventoryItemController& card, const std::string& id) { fillCard(card, id); };
    ballChangeList->node().get<ScrollView>()->onValueChanged.subscribe(this, [this](Vec2 position) {
        // Scrolling while the view is hidden is not the player's doing here, so it isn't
        // published.
        if (isShowing) eventBus().Publish(BallScrollUpdatedEvent(position.x));
    });
}

void BallChangeController::afterLoad() {
    UIView::afterLoad();
    // The pick isn't dropped here: while `ballToEquip` is set, mark and header stay with it.
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        currentSelectedBall = event.inventoryBall;
        updateUI();
    });
    hear<InventoryBallUpdatedEvent>(this, [this](const InventoryBallUpdatedEvent&) { updateUI(); });
}

// An earlier pick is forgotten first, so the tab opens on the ball in play. `updateUI` does
// nothing while the view isn't showing, so it comes last.
void BallChangeController::showController() {
    CrashManager::leaveBreadcrumb("Showing ball swap tab");
    ballSortController->setup();
    forgetPick();
    show(false);
    updateUI();
}

void BallChangeController::setIsReplay(bool isReplay) {
    ballChangeList->node().get<ScrollView>()->movement =
        isReplay ? ScrollView::Movement::clamped : ScrollView::Movement::elastic;
}

// --- what there is

// In a replay, that of the player who is watched.
const Inventory& BallChangeController::inventory() const {
    const auto* mode = GolfGameModeBaseDriver::running();
    const Inventory* played = mode ? mode->inventory() : nullptr;
    // Without a running mode, or with one that has no inventory, the player's own counts.
    return played ? *played : *player().inventory;
}

BallChangeController::BallPointer BallChangeController::ballOf(const std::string& ballId) {
    return getService<InventoryServiceApi>().getBallProgressionItem(ballId);
}

bool BallChangeController::canPlay(const BallProgressionItem& ball) const {
    // An unlimited ball has no amount to run out of, so its amount isn't asked for.
    return ball.refillType == RefillType::unlimited || amountOf(ball, inventory()) > 0;
}

void BallChangeController::updateUI() {
    // Events arrive while the view is hidden too; `showController` brings everything up to date
    // later.
    if (!isShowing || !isActive()) return;
    const Balls balls = ballSortController->getSortedBalls(offeredBalls(inventory()), inventory());
    ballSortController->updateBallsOwnedText(int(balls.size()));
    std::vector<std::string> ballIds;
    for (auto& ball : balls) ballIds.push_back(ball->ballId);
    // Set before the list is drawn, because `fillCard` compares each id with it.
    markedBallId = getSelectedBallId();
    // With the same ids in the same order `showItems` would skip every card, yet amounts or the
    // mark may have changed. So the cards in sight are all redrawn.
    if (ballIds == listedBallIds) {
        ballChangeList->redrawAll();
    } else {
        ballChangeList->showItems(ballIds);
        listedBallIds = std::move(ballIds);
    }
    updateBallHeaderInfo();
}

void BallChangeController::fillCard(InventoryItemController& card, const std::string& ballId) {
    const BallPointer ball = ballOf(ballId);
    const auto* owned = inventory().balls.get(ballId);
    card.setProgressionItem(ball);
    // Comes after `setProgressionItem`, which shows the ball itself; without an owned ball there
    // is no amount to add.
    if (owned) card.setInventoryData(*owned);
    card.setSelected(ballId == markedBallId);
    card.setAction([this, ball](InventoryItemController&) {
        // Asked at the tap, not when the card is drawn, so a ball that has run out since then
        // opens its info window instead of being picked.
        if (canPlay(*ball))
            pick(ball, By::Finger);
        else
            openBallInfoModal(ball);
    });
}

void BallChangeController::handleNewOrder() {
    updateUI();
    pages->goTo(0, Seconds(0));
    // Published from here alone; `handleBallSort`, which applies an order from outside, stays
    // silent.
    eventBus().Publish(UpdateBallSort(ballSortController->getSortAscending(), ballSortController->getSortType()));
}

// --- picked, and played

std::string BallChangeController::getSelectedBallId() const {
    const auto ball = shownBall();
    return ball ? ball->ballId : "";
}

BallChangeController::BallPointer BallChangeController::shownBall() const {
    // A pick that isn't in play yet goes before the current ball. With neither the result is null,
    // and callers have to check for it.
    if (ballToEquip) return ballToEquip;
    return currentSelectedBall ? currentSelectedBall->config : nullptr;
}

void BallChangeController::mark(const std::string& ballId) {
    // The new id is stored before the two cards are redrawn, since `fillCard` reads it. A card out
    // of sight is skipped and gets its mark when it is next filled.
    const std::string before = std::exchange(markedBallId, ballId);
    ballChangeList->redraw(before);
    ballChangeList->redraw(ballId);
}

void BallChangeController::forgetPick() {
    ballToEquip = nullptr;
    equipButton->setActive(false);
}

// Makes the ball the pending one, or drops the pending one if this ball is in play already. A
// first tap only previews; a second on the same ball in time equips it.
void BallChangeController::pick(const BallPointer& ball, By whom) {
    GameSoundManager::play(SoundClipTypes::UI_ClickItem);
    const double now = world().time.real;
    // Compared before `ballToEquip` and the time are overwritten below. After a tap at 10.0 s, one
    // on the same ball at 10.4 counts as the second, one at 10.5 or later doesn't. The ball in
    // play never counts, as it is never left pending.
    const bool isAgain = whom == By::Finger && ball == ballToEquip && now < lastSelectedTime + doubleTapTime;
    lastSelectedTime = now;
    if (currentSelectedBall && currentSelectedBall->ballId == ball->ballId) {
        forgetPick();
    } else {
        ballToEquip = ball;
        equipButton->setActive(whom == By::Finger);
    }
    mark(ball->ballId);
    updateBallHeaderInfo();
    if (auto* mode = GolfGameModeBaseDriver::running()) mode->previewBall(ball->ballId);
    // A replay stops here: it shows the pick but must neither publish it again nor change the
    // player's bag.
    if (!ballToEquip || whom == By::Replay) return;
    if (!isAgain) return eventBus().Publish(SelectBallPreviewEvent(ball->ballId));
    onEquipButton();
    GameSoundManager::play(SoundClipTypes::UI_StoreClickSelectBuy);
}

void BallChangeController::onEquipButton() {
    if (!ballToEquip) return;
    // Copied, because `forgetPick` clears the pointer before the request is over.
    const std::string ballId = ballToEquip->ballId;
    // The bag has this ball already, so no request is sent and just the button goes away.
    if (ballId == inventory().selectedBag().selectedBallId) return forgetPick();
    lockedWhile("SELECT_BALL_LOCK", getService<InventoryServiceApi>().selectBall(player(), ballId, "changeController"))
        .finally(this,
                 [this] {
                     // Runs after a failure as well, so the button and the mark fall back to the
                     // ball in play.
                     forgetPick();
                     updateUI();
                 })
        .then([](const InventoryBag& bag) { eventBus().Publish(BallSelectedEvent(bag.selectedBallId)); })
        .ifPossible();  // the player keeps the ball that is in play
}

void BallChangeController::openBallInfoModal(const BallPointer& ball) {
    // The window may outlive this view, so the `Ref` is checked before use. Picking first sets
    // `ballToEquip`, without which `onEquipButton` does nothing.
    auto select = [self = Ref(this), ball] {
        if (!self) return;
        self->pick(ball, By::Finger);
        self->onEquipButton();
    };
    // Holds the id alone and not the view, so the closing is published even if the view is gone.
    auto dismiss = [ballId = ball->ballId] { eventBus().Publish(PreviewBallEvent(ballId, false)); };
    openWindow(ballInfoModal, {.ballProgressionItem = ball,
                               .disableOOCFlow = true,
                               .overrideSelectAction = select,
                               .dismissAction = dismiss});
    eventBus().Publish(PreviewBallEvent(ball->ballId, true));
}

// --- what it does

BallChangeController::BallAttributeItem* BallChangeController::slotOf(std::size_t place) {
    // Places run on from the first row into the second. With three slots in the first, place 4 is
    // the second slot of the second row. Past both rows it is null, which ends the loop in
    // `updateBallHeaderInfo`.
    if (place < firstRowAttributes.size()) return &firstRowAttributes[place];
    place -= firstRowAttributes.size();
    return place < secondRowAttributes.size() ? &secondRowAttributes[place] : nullptr;
}

void BallChangeController::updateBallHeaderInfo() {
    const BallPointer ball = shownBall();
    // Without a ball the header keeps what it showed before.
    if (!ball) return;
    selectedBallText->setText(ball->getName());
    const auto& offered = ballSortController->displayableAttributes;
    // Kept as a member because a tap reports just its place, and `showAttributeInfo` looks up the
    // attribute here.
    shownAttributes.clear();
    std::ranges::copy_if(offered, std::back_inserter(shownAttributes), [&](BallAttributes attribute) {
        return BallAttributesController::getAttribute(attribute, *ball).has_value();
    });
    // The long text is used only if one row holds everything. With three slots in the first row,
    // four attributes give the short text and a second row. Attributes beyond the last slot aren't
    // shown.
    const bool isOneRow = shownAttributes.size() <= firstRowAttributes.size();
    const auto format = isOneRow ? AttributeDescriptionFormat::LONG_NEW_LINE : AttributeDescriptionFormat::SHORT;
    for (std::size_t place = 0; BallAttributeItem* slot = slotOf(place); ++place) {
        const bool isShown = place < shownAttributes.size();
        slot->attributeItem->node().setActive(isShown);
        if (!isShown) continue;
        const BallAttributes attribute = shownAttributes[place];
        // Can be read without a check, since the filter above let through only attributes that
        // have a value.
        const auto shown = *BallAttributesController::getAttribute(attribute, *ball);
        slot->attributeItem->setData(getLabelFormatForBallAttribute(attribute, format, shown.value), shown.icon);
        slot->highlight->setActive(ballSortController->sortedBy() == attribute);
    }
    firstRowContainer->setActive(!shownAttributes.empty());
    secondRowContainer->setActive(!isOneRow);
}

void BallChangeController::showAttributeInfo(std::size_t place) {
    const BallPointer ball = shownBall();
    // A tap on a place without an attribute is ignored.
    if (ball && place < shownAttributes.size())
        BallAttributesController::onGetMoreInfoWithBall(int(shownAttributes[place]), *ball);
}

// --- in a replay

void BallChangeController::handleScrollRectPos(float position) {
    ballChangeList->node().get<ScrollView>()->setNormalizedPosition({position, 0});
}

void BallChangeController::handleBallSort(bool ascending, int sortFilterIndex) {
    // The order changes first, because `updateUI` sorts by it; then the list goes back to its
    // first page.
    ballSortController->handleBallSort(ascending, sortFilterIndex);
    updateUI();
    pages->goTo(0, Seconds(0));
}

void BallChangeController::handlePreviewBallSelect(const std::string& ballId) {
    const BallPointer ball = ballOf(ballId);
    const auto* owned = inventory().balls.get(ballId);
    // A ball that is unknown, or missing from the inventory being shown, is ignored and the last
    // one stays.
    if (!ball || !owned) return;
    // Made the current ball before the call, so that `pick` finds it in play and drops a pending
    // pick rather than offering the equip button.
    currentSelectedBall = *owned;
    pick(ball, By::Replay);
}

void BallChangeController::handlePreviewBall(const std::string& ballId, bool opening) {
    if (!opening) {
        // Closing goes through the kept result of `openWindow`, since the view may not be there
        // yet when the replay asks for it.
        ballInfoModalView.then(this, [](const Ref<UIView>& view) {
            if (auto* window = dynamic_cast<UIScreen*>(view.get())) window->dismiss();
        });
    } else if (const BallPointer ball = ballOf(ballId)) {
        ballInfoModalView = openWindow(ballInfoModal, {.ballProgressionItem = ball});
    }
}

}
