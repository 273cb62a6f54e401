#pragma once
#include "engine/interface/Button.h"

namespace Game {

using namespace engine;

// A switch for battles, where many balls fly at once: the player can hide the lines of the others' shots. It is on
// while they are shown. The blueprint has it hidden, and it stays so in other modes.
class ShotArcToggle : public Component {
public:
    void created() override;
    static void describe(auto& f) { f("toggle", &ShotArcToggle::toggle); }

private:
    void onShotArcToggled();
    void showSetting();
    Ref<Toggle> toggle;
};

}
