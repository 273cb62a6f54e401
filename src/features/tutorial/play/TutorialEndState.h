#pragma once
#include "play/states/TappedState.h"

namespace Game {

// Comes after the tutorial's hole, when the player's first match is next. A tap leads there.
class TutorialEndState final : public TappedState {
protected:
    void load() override;
    void onPress() override;
};

}
