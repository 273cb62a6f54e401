#pragma once
#include "play/input/InputDrag.h"
#include "play/states/GolfGameState.h"
#include "play/ui/BaseGameStateUI.h"

namespace Game {

// A moment that a touch leads on from, wherever it is. Buttons in its interface are to be seen only.
class TappedState : public GolfGameState {
public:
    void onEnterState() override;
    void onExitState() override;
    void onCancelState() override;
    void unload() override;

protected:
    virtual void onTouch() {}  // a finger comes down, or was down when the state was entered
    virtual void onPress() {}  // it is lifted again

    Ref<BaseGameStateUI> ui;  // made by the load; none when that failed

private:
    void clearUp();
    Ref<InputDrag> inputDrag;  // only while entered
};

}
