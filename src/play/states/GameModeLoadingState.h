#pragma once
#include "play/states/GolfGameState.h"

namespace Game {

// The loading screen, which covers everything while a hole loads. It never ends by itself: the mode leaves it.
class GameModeLoadingState : public GolfGameState {
public:
    void onEnterState() override;

protected:
    void load() override {}
    virtual const char* screenPath() const;
};

}
