/*
 * Shows a ball's card and plays its countdown when the inventory holds fewer of that ball than
 * before. setBallInventoryItem notes the starting number, decrementBall plans a look, and verify
 * compares and either plans the next look, stops or plays.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/bag/InventoryItemController.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {

constexpr Seconds betweenLooks = 0.5s, untilAmountChanges = 1s;  // of real time

// A ball's card that counts down once the server has used one up.
class BallDecrementAnimationController : public Component {
public:
    Event<> onPlay;  // the blueprint's movement

    void setBallInventoryItem(const OwnedBall& ball) {
        if (!ball) return;
        // The same ball again is ignored, which keeps currentAmount as the number to compare with.
        if (const OwnedBall& shown = ballItem->inventoryBall(); shown && shown->ballId == ball->ballId) return;
        ballItem->setProgressionItem(ball->config, true, false);
        ballItem->setInventoryData(ball);
        currentAmount = ball->quantity;
    }

    // Looks every half second until the number falls; gives up when it rises.
    void decrementBall() {
        // Ends an earlier wait first, so that two chains of looks never run side by side.
        killDelays();
        verifyDelayedCall = callLater(this, betweenLooks, [this] { verify(); }).onRealTime();
    }

    void killDelays() {
        verifyDelayedCall.kill();
        refreshAmountDelayedCall.kill();
    }

    void applicationFocused(bool hasFocus) override {
        killDelays();
        if (hasFocus && ballItem->inventoryBall()) decrementBall();
    }

    void destroyed() override { killDelays(); }

    static void describe(Fields<BallDecrementAnimationController>& f) {
        f("ballItem", &BallDecrementAnimationController::ballItem);
        f.event("onPlay", &BallDecrementAnimationController::onPlay);
    }

private:
    void verify() {
        const OwnedBall shown = ballItem->inventoryBall();
        if (!shown) return;
        const OwnedBall owned = getService<InventoryServiceApi>().getUserInventoryBall(player(), shown->ballId);
        // A ball gone from the inventory counts as 0, so using up the last one still plays. With
        // currentAmount 5, finding 5 looks again, 6 stops and 4 plays.
        const int left = owned ? owned->quantity : 0;
        if (left == currentAmount) return decrementBall();
        if (left > currentAmount) return;
        currentAmount = left;
        onPlay();
        UISounds::playSfx("Golf_GP_BallCountDecrement");
        refreshAmountDelayedCall =
            callLater(this, untilAmountChanges, [this] { ballItem->refreshInventoryAmount(); }).onRealTime();
    }

    Ref<InventoryItemController> ballItem;
    int currentAmount = 0;
    Tween verifyDelayedCall, refreshAmountDelayedCall;
};
const ComponentClass<BallDecrementAnimationController> ballDecrementClass("BallDecrementAnimationController");

}

}
