#pragma once
#include "engine/interface/Group.h"
#include "ui/widgets/LabelWidgets.h"

namespace Game {

using namespace engine;

// The panels around the hole in a battle: the round and the division, which take turns, and the player's best shots
// when only a few of them count.
class BattlePanels final : public Component {
public:
    void beginStage(const std::string& division, const std::string& round);
    // `mostShots`: how many shots count. When it is 0 all of them do, and the panel about the best shots is hidden.
    void writeShots(int shots, int mostShots, int lowest);
    void show(bool isWanted);

    static void describe(Fields<BattlePanels>& f);

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<TurningText> roundField;
    Ref<Label> totalShotsField, lowestShotField;
    Ref<Node> topShotHeaderContainer;
    bool isShown = true;
};

}
