#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// The player's points in a stage. The points of a shot fly up to them, and then the total counts up.
class BattlePointsUIController final : public Component {
public:
    void setPointsUI(int stagePoints);  // at once
    // Resolves when the total has counted up. If another flight is under way, that one ends at once.
    Promise<> updatePointsUI(int targetStagePoints, int stagePoints);
    void Cleanup() { pointsTween.kill(); }

    void started() override;
    void destroyed() override { Cleanup(); }
    static void describe(Fields<BattlePointsUIController>& f);

private:
    Ref<Label> pointsField, pointsFieldAnim;
    Sequence pointsTween;
    Vec2 startOfFlight{0};
};

}
