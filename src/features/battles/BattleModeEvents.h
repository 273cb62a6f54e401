#pragma once
#include "engine/time/Time.h"
#include "models/ReplayAction.h"

// What a battle shows beside the hole, for whoever records it. Those that all modes share are in
// features/replay/GameModeEvents.h.
//
// They come for each stage in this order, from the moment in which its hole is there. Its shots have its number, from
// 0, as their hole.
//     BattleStageIntroSetDataEvent, once: a watcher loads the hole of that stage of the battle's configuration, in the
//         division with which the round began
//     BattleTimerGetReadyEvent
//     BattleTimerReadyGoEvent   after the beginning of the first shot, whose message is `readySetGo`
//     BattleShowTimerEvent      the window is open, until an instant on the server's clock
//     BattlePointsUpdateEvent   as the points change, after the ball that has brought them
//     BattleTimerTimesUpEvent
//     RoundStatsUpdateEvent     how the player has done in the stage; after their last one, GameModeEndedEvent follows
namespace Game {

// What battleRoundIntroModal opens with.
struct BattleStageIntro {
    int stage = 0, secondsPerRound = 0;  // the stage counts from 1
    int cutLine = 0;                     // how many go on
    bool finalStage = false;
};
struct BattleStageIntroSetDataEvent final : GameAction<BattleStageIntroSetDataEvent, "BattleStageIntroSetData">,
                                            BattleStageIntro {
    BattleStageIntroSetDataEvent() = default;
    explicit BattleStageIntroSetDataEvent(const BattleStageIntro& intro) : BattleStageIntro(intro) {}
    static void describe(auto& f) {
        using I = BattleStageIntro;
        GameAction::describe(f), f("stage", &I::stage), f("secondsPerRound", &I::secondsPerRound);
        f("cutLine", &I::cutLine), f("finalStage", &I::finalStage);
    }
};

struct BattleTimerEmptyEvent final : GameAction<BattleTimerEmptyEvent, "BattleTimerEmpty"> {};
struct BattleTimerGetReadyEvent final : GameAction<BattleTimerGetReadyEvent, "BattleTimerGetReady"> {};
struct BattleTimerReadyGoEvent final : GameAction<BattleTimerReadyGoEvent, "BattleTimerReadyGo"> {};
struct BattleTimerTimesUpEvent final : GameAction<BattleTimerTimesUpEvent, "BattleTimerTimesUp"> {};
struct BattleShowTimerEvent final : GameAction<BattleShowTimerEvent, "BattleShowTimer"> {
    Instant stageEndTime{};
    Duration stageDuration{};
    static void describe(auto& f) {
        GameAction::describe(f), f("stageEndTime", &BattleShowTimerEvent::stageEndTime);
        f("stageDuration", &BattleShowTimerEvent::stageDuration);
    }
};
struct BattlePointsUpdateEvent final : GameAction<BattlePointsUpdateEvent, "BattlePointsUpdate"> {
    int targetStagePoints = 0, stagePoints = 0;  // after the shot, and before it
    static void describe(auto& f) {
        GameAction::describe(f), f("targetStagePoints", &BattlePointsUpdateEvent::targetStagePoints);
        f("stagePoints", &BattlePointsUpdateEvent::stagePoints);
    }
};

}
