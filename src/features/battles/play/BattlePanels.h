#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// What stands around the hole in a battle: which round it is, in turn with the division, and the best shots, of which a
// few count.
class BattlePanels final : public Component {
public:
    void beginStage(const std::string& division, const std::string& round);
    // `mostShots`: how many count; 0 for all, and then nothing is said of them.
    void writeShots(int shots, int mostShots, int lowest);
    void show(bool isWanted);

    void destroyed() override { turns.kill(); }
    static void describe(Fields<BattlePanels>& f);

private:
    void turn();

    Ref<CanvasGroup> canvasGroup;
    Ref<Label> roundField, totalShotsField, lowestShotField;
    Ref<Node> topShotHeaderContainer;
    std::array<std::string, 2> titles;
    bool isShown = true;
    Tween turns;
};

}
