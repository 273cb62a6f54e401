#pragma once
#include "play/states/TappedState.h"

namespace Game {

// After the tutorial's hole, for who has his first match before him. A tap leads there.
class TutorialEndState final : public TappedState {
protected:
    void load() override;
    void onPress() override;
};

}
