#pragma once
#include "play/states/GolfGameState.h"
#include "ui/views/UIView.h"

namespace Game {

// The loading screen over everything while a hole is on its way. Never done by itself: the mode leaves it.
class GameModeLoadingState : public GolfGameState {
public:
    void onEnterState() override;
    void onExitState() override;
    void onCancelState() override;
    void unload() override { closeLoadingView(); }

protected:
    void load() override {}

private:
    void closeLoadingView();
    Ref<UIView> loadingView;
};

}
