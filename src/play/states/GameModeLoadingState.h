#pragma once
#include "play/states/GolfGameState.h"

namespace Game {

// The loading screen over everything while a hole is on its way. Never done by itself: the mode leaves it.
class GameModeLoadingState : public GolfGameState {
public:
    void onEnterState() override;

protected:
    void load() override {}
    virtual const char* screenPath() const;
};

}
