#pragma once
#include "play/input/InputDrag.h"
#include "play/states/GolfGameState.h"

namespace Game {

// A moment that a touch leads on from, wherever it is. Buttons in its interface are to be seen only.
class TappedState : public GolfGameState {
public:
    void onEnterState() override;

protected:
    virtual void onTouch() {}  // a finger comes down, or was down when the state was entered
    virtual void onPress() {}  // it is lifted again

    void shutDown(Leaving how) override;

private:
    Ref<InputDrag> inputDrag;  // only while entered
};

}
