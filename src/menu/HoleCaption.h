#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// On a loading screen: names the hole that GolfGameSettings has, also when the mode sets it only now, and gives the
// player something to think about.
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
