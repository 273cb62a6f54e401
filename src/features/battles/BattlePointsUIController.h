#pragma once
#include "core/events/EventBus.h"
#include "engine/async/Promise.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// The player's points in a stage. What a shot has brought flies up to them, and then they count.
class BattlePointsUIController final : public Component {
public:
    struct BattlePointsUpdateEvent : EventBase {
        int targetStagePoints = 0, stagePoints = 0;  // then, and before
    };

    void setPointsUI(int stagePoints);  // at once
    // Resolves when they have counted. A flight under way ends at once.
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
