#pragma once
#include "play/states/TappedState.h"

namespace Game {

// The first words of the game, over a film of the hole. Each tap brings the next box; after the last one it is done.
class TutorialIntroState final : public TappedState {
public:
    int currentStage() const { return stage; }  // the box that is shown, counted from 1

    void onEnterState() override;

protected:
    void load() override;
    void onPress() override;

private:
    void film();
    int boxCount() const;
    int stage = 0;
};

}
