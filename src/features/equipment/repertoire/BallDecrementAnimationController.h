#pragma once
#include "features/equipment/bag/InventoryItemController.h"

namespace Game {

// A ball's card that counts down once the server has used one up.
class BallDecrementAnimationController : public Component {
public:
    Event<> onPlay;  // the blueprint's movement

    void setBallInventoryItem(const OwnedBall& ball);
    void decrementBall();  // looks every half second until the number falls; gives up when it rises
    void killDelays();

    void applicationFocused(bool hasFocus) override;
    void destroyed() override { killDelays(); }
    static void describe(Fields<BallDecrementAnimationController>& f);

private:
    void verify();

    Ref<InventoryItemController> ballItem;
    int currentAmount = 0;
    Tween verifyDelayedCall, refreshAmountDelayedCall;
};

}
