#pragma once
#include "play/states/AimSwingState.h"
#include "play/states/SwingState.h"

namespace Game {

// Whether the next practice round is swung by numbers. A part of the world; testers switch it.
struct DebugSwing {
    bool isWanted = false;
};

// A swing with DebugSwingUI in place of the ball that is pulled.
class DebugSwingState final : public SwingState {
protected:
    void makeInterface(Node& container) override;
};

class DebugAimSwingState final : public AimSwingState {
protected:
    void createGameStates(AimSwingSubStateLoadData& data) override;
};

}
