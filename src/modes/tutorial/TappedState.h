#pragma once
#include "play/input/InputDrag.h"
#include "play/states/GolfGameState.h"
#include "play/ui/BaseGameStateUI.h"

namespace Game {

// A moment that lasts until the player has tapped, wherever that is. Buttons in its interface are to be seen only.
class TappedState : public GolfGameState {
public:
    void onEnterState() override;
    void onExitState() override;
    void onCancelState() override;
    void unload() override;

protected:
    virtual void onPress() = 0;
    Ref<BaseGameStateUI> ui;  // made by the load; none when that failed

private:
    void stopListening();
    Ref<InputDrag> inputDrag;  // only while entered
};

}
