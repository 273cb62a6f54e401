#include "features/equipment/repertoire/BallDecrementAnimationController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {
const ComponentClass<BallDecrementAnimationController> ballDecrementClass("BallDecrementAnimationController");
constexpr Seconds betweenLooks = 0.5s, untilAmountChanges = 1s;  // of real time
}

void BallDecrementAnimationController::describe(Fields<BallDecrementAnimationController>& f) {
    f("ballItem", &BallDecrementAnimationController::ballItem);
    f.event("onPlay", &BallDecrementAnimationController::onPlay);
}

void BallDecrementAnimationController::setBallInventoryItem(const OwnedBall& ball) {
    if (!ball) return;
    if (const OwnedBall& shown = ballItem->inventoryBall(); shown && shown->ballId == ball->ballId) return;
    ballItem->setProgressionItem(ball->config, true, false);
    ballItem->setInventoryData(ball);
    currentAmount = ball->quantity;
}

void BallDecrementAnimationController::decrementBall() {
    killDelays();
    verifyDelayedCall = callLater(this, betweenLooks, [this] { verify(); }).onRealTime();
}

void BallDecrementAnimationController::verify() {
    const OwnedBall shown = ballItem->inventoryBall();
    if (!shown) return;
    const OwnedBall owned = getService<InventoryServiceApi>().getUserInventoryBall(player(), shown->ballId);
    const int left = owned ? owned->quantity : 0;
    if (left == currentAmount) return decrementBall();
    if (left > currentAmount) return;
    currentAmount = left;
    onPlay();
    UISounds::playSfx("Golf_GP_BallCountDecrement");
    refreshAmountDelayedCall =
        callLater(this, untilAmountChanges, [this] { ballItem->refreshInventoryAmount(); }).onRealTime();
}

void BallDecrementAnimationController::killDelays() {
    verifyDelayedCall.kill();
    refreshAmountDelayedCall.kill();
}

void BallDecrementAnimationController::applicationFocused(bool hasFocus) {
    killDelays();
    if (hasFocus && ballItem->inventoryBall()) decrementBall();
}

}
