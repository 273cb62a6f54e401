#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Stands on a loading screen. It shows the name of the hole in GolfGameSettings, even if the mode sets the hole only
// now, and a tip for the player.
class HoleCaption : public Component {
public:
    void started() override { show(); }
    void update() override { show(); }
    static void describe(Fields<HoleCaption>& f);

private:
    void show();
    std::string shown;  // "heron/4"
    Ref<Label> courseLabel, holeLabel, parLabel, tipLabel;
};

}
