#pragma once
#include "core/events/EventBus.h"
#include "play/states/GameModeLoadingState.h"

// What a battle shows between two stages.
namespace Game {

// Covers everything while the next stage's hole comes. Done when that has been covered long enough to change the hole.
class BattleStageLoadingState final : public GameModeLoadingState {
public:
    void onEnterState() override;

protected:
    void shutDown(Leaving how) override;
    const char* screenPath() const override;

private:
    Tween pause;
};

// At BlueprintPaths::BattleRoundIntroModal.
struct BattleStageIntro {
    int stage = 0, secondsPerRound = 0;  // from 1
    int cutLine = 0;                     // how many go on
    bool finalStage = false;
};
struct BattleStageIntroSetDataEvent : EventBase {  // for records
    BattleStageIntro intro;
};

// Says what the stage is about while the camera finds the flag. Done when the camera is there.
class BattleStageIntroState final : public GolfGameState {
public:
    void setData(const BattleStageIntro& intro);
    void onEnterState() override;

protected:
    void load() override {}
    void shutDown(Leaving how) override;

private:
    BattleStageIntro intro;
};

enum class BattleStageResult { NONE, TIMES_UP, ADVANCED, ELIMINATED, OVER_WINNER, OVER_TOP_10, OVER_TOP_25 };
// At BlueprintPaths::BattleStageOverModal, and BattleOverModal for the last three.
struct BattleStageOver {
    BattleStageResult result = BattleStageResult::TIMES_UP;
    std::optional<int> rank{};
    std::string watchedPlayer{};  // whose result it is; none for his own
};

// The time is up, or what has followed from the stage. Never done by itself: the mode goes on with the results.
class BattleTimesUpState final : public GolfGameState {
public:
    BattleStageOver over;  // or ADVANCED, ELIMINATED: set before an entry
    void onEnterState() override;

protected:
    void load() override {}
    void shutDown(Leaving how) override;
};

}
