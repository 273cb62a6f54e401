#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// The hole that was chosen before its mode loads, such as "heron/4"; empty once the mode has come.
struct HoleAhead {
    std::string name;
};

// Stands on a loading screen. It shows the name of the hole in GolfGameSettings, and a tip for the player. Most modes set
// their hole only when they load. Until then the settings have the one that was played last, and nothing is shown.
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
