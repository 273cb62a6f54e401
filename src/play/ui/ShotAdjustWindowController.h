#pragma once
#include "play/input/InputDrag.h"
#include "play/ui/BallSpinAdjustController.h"
#include "ui/views/InputLockManager.h"

namespace Game {

struct BallAdjustBeginEvent : EventBase {};
struct BallAdjustEndEvent : EventBase {};

// The window in which the player prepares the ball for the coming shot. The cross closes it, and so
// does a drag that begins beside it.
class ShotAdjustWindowController : public UIView {
public:
    Ref<BallSpinAdjustController> ballSpinAdjustController;

    void show(bool reverseAnimation) override;
    void hide(bool reverseAnimation) override;
    void close() { hide(false); }  // bound by the blueprint
    using UIView::hide;
    using UIView::show;

    void created() override;
    void disabled() override { replayLock.release(); }  // however it went
    static void describe(Fields<ShotAdjustWindowController>& f);

private:
    void tellState(bool isOpen) const;
    void slide(bool isIn);
    Ref<InputDrag> input;
    InputLock replayLock;  // a replay opens the window for the player, who touches nothing meanwhile
    Tween sliding;
    float shown = 0;  // 0 to 1
};

}
