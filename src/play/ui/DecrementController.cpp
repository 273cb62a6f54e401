/*
 * Compares the ball and pins stored before a shot with the server's report and announces those
 * whose quantity fell. The setters keep copies and fill the items; showDecrement() without
 * arguments then makes the next report with data go through take() to the other showDecrement(),
 * which runs a blueprint callback, plays a sound and publishes an event. The setters must run
 * before that report, since take() compares it with what they stored.
 */
#include "play/ui/DecrementController.h"

#include "core/events/Hear.h"
#include "models/SidebandData.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<DecrementItem> decrementItemClass("DecrementItem");
static const ComponentClass<DecrementController> decrementControllerClass("DecrementController");

void DecrementItem::describe(Fields<DecrementItem>& f) {
    f("itemCount", &DecrementItem::itemCount);
    f("itemImage", &DecrementItem::itemImage);
}
void DecrementController::StateEvent::describe(Fields<StateEvent>& f) { f.event("callback", &StateEvent::callback); }
void DecrementController::describe(Fields<DecrementController>& f) {
    f("ballItem", &DecrementController::ballItem);
    f("pinItems", &DecrementController::pinItems);
    f.optional("onWithBallDecrement", &DecrementController::onWithBallDecrement);
    f.optional("onNoBallDecrement", &DecrementController::onNoBallDecrement);
}

void DecrementController::created() {
    hear<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        // Reports that nobody waits for are passed over. take() clears the flag, so one call of
        // showDecrement() uses up one report.
        if (waitsForReport && event.sidebandData) take(*event.sidebandData);
    });
}

void DecrementController::setBallInventoryItem(const InventoryBall& ball) {
    currentInventoryBall = ball;
    ballItem->itemCount->setText(std::to_string(ball.quantity));
    (void)GolfUIUtil::loadBallImageSetDefaultOnFail(ball.ballId, ballItem->itemImage.get());
}

void DecrementController::setPinInventoryItems(const std::vector<std::shared_ptr<InventoryPin>>& pins) {
    currentInventoryPins.clear();
    std::vector<InventoryPin> owned;
    for (const auto& pin : pins) {
        if (currentInventoryPins.size() == mostPins) break;
        // An empty slot is kept as nullopt, so that an index here still means the same slot in
        // showingPins. The items on screen get just the pins that exist, without gaps.
        currentInventoryPins.push_back(pin ? std::optional(*pin) : std::nullopt);
        if (pin) owned.push_back(*pin);
    }
    showPins(owned);
}

void DecrementController::showPins(const std::vector<InventoryPin>& pins) {
    for (std::size_t i = 0; i < std::min(pins.size(), pinItems.size()); ++i) {
        DecrementItem& item = *pinItems[i];
        item.itemCount->setText(std::to_string(pins[i].quantity));
        if (pins[i].config) GolfUIUtil::showPinImage(*pins[i].config, *item.itemImage);
    }
}

void DecrementController::take(const SidebandData& report) {
    waitsForReport = false;
    Pins showingPins{};
    std::vector<InventoryPin> used;
    for (std::size_t i = 0; report.inventoryPins && i < currentInventoryPins.size(); ++i) {
        auto& own = currentInventoryPins[i];
        const auto* reported = own ? report.inventoryPins->get(own->pinId) : nullptr;
        // A pin counts as used if its quantity fell: 5 before and 4 now does, 5 and 5 doesn't. The
        // lower number is then stored, so a later report isn't compared with the old one.
        if (!reported || !*reported || (*reported)->quantity >= own->quantity) continue;
        own->quantity = (*reported)->quantity;
        showingPins[i] = true;
        used.push_back(*own);
    }
    showPins(used);

    bool isBallUsed = false;
    if (report.updatedInventoryBalls && currentInventoryBall)
        for (const auto& ball : *report.updatedInventoryBalls)
            if (ball && ball->ballId == currentInventoryBall->ballId) {
                // The comparison must come before the next line overwrites the old quantity.
                isBallUsed = ball->quantity < currentInventoryBall->quantity;
                currentInventoryBall->quantity = ball->quantity;
                ballItem->itemCount->setText(std::to_string(ball->quantity));
            }
    showDecrement(showingPins, isBallUsed);
}

void DecrementController::showDecrement(const Pins& showingPins, bool showBallDecrement) {
    auto isLimited = [](const auto& item) {
        return item && (!item->config || item->config->refillType != RefillType::unlimited);
    };
    // Unlimited pins don't count, and an item without a config is taken as limited. With two
    // limited pins in the slots and three marked as used, the smaller count, 2, is the result.
    const std::size_t pins = std::size_t(
        std::min(std::ranges::count_if(currentInventoryPins, isLimited), std::ranges::count(showingPins, true)));
    const bool withBall = showBallDecrement && isLimited(currentInventoryBall);
    if (!withBall && pins == 0) return;
    auto& events = withBall ? onWithBallDecrement : onNoBallDecrement;
    // With the ball the list begins at no pins, without it at one, hence the minus 1; pins is at
    // least 1 there, so it can't wrap. A count past the end takes the last entry: three pins, no
    // ball and two entries give index 1.
    if (!events.empty()) events[std::min(withBall ? pins : pins - 1, events.size() - 1)].callback();
    UISounds::playSfx("Golf_GP_BallCountDecrement");
    DecrementControllerEvent event;
    event.showingPins = showingPins, event.showBallDecrement = showBallDecrement;
    eventBus().Publish(event);
}

}
