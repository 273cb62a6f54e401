#pragma once
#include "play/states/AimSwingState.h"
#include "play/states/SwingState.h"

namespace Game {

// Says whether swings in the next practice round are entered as numbers. It is a part of the world, and testers switch
// it.
struct DebugSwing {
    bool isWanted = false;
};

// A swing that is entered in DebugSwingUI instead of pulling the ball.
class DebugSwingState final : public SwingState {
protected:
    void makeInterface(Node& container) override;
};

class DebugAimSwingState final : public AimSwingState {
protected:
    void createGameStates(AimSwingSubStateLoadData& data) override;
};

}
