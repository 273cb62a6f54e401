#pragma once
#include "engine/interface/Button.h"

namespace Game {

using namespace engine;

// In battles, where many balls fly at once: the player hides the lines of the others' shots. On while they are shown.
// Its blueprint has it switched off, as it stays in other modes.
class ShotArcToggle : public Component {
public:
    void created() override;
    static void describe(Fields<ShotArcToggle>& f) { f("toggle", &ShotArcToggle::toggle); }

private:
    void onShotArcToggled();
    void showSetting();
    Ref<Toggle> toggle;
};

}
