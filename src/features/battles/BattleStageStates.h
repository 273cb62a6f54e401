#pragma once
#include "features/battles/BattleModeEvents.h"
#include "play/states/MessageStates.h"
#include "ui/views/Window.h"

// What a battle shows between two stages.
namespace Game {

// Covers everything while the next stage's hole loads. Done when the old hole has been covered for long enough.
class BattleStageLoadingState final : public GameModeLoadingState {
public:
    void onEnterState() override;

protected:
    void shutDown(Leaving how) override;
    const char* screenPath() const override;

private:
    Tween pause;
};

inline constexpr Window<BattleStageIntro> battleRoundIntroModal{"Blueprints/Screens/BattleRoyale/BattleRoundIntroModal",
                                                                LayerType::Screen};

// Says what the stage is about while the camera finds the flag. Done when the camera is there.
class BattleStageIntroState final : public GolfGameState {
public:
    void setData(const BattleStageIntro& intro);
    void onEnterState() override;

protected:
    void load() override {}

private:
    BattleStageIntro intro;
};

enum class BattleStageResult { NONE, TIMES_UP, ADVANCED, ELIMINATED, OVER_WINNER, OVER_TOP_10, OVER_TOP_25 };
// The last three results open battleOverModal.
struct BattleStageOver {
    BattleStageResult result = BattleStageResult::TIMES_UP;
    std::optional<int> rank{};
    std::string watchedPlayer{};  // whose result it is; empty for the player's own
};
inline constexpr Window<BattleStageOver> battleStageOverModal{"Blueprints/Screens/BattleRoyale/BattleStageOverModal",
                                                              LayerType::Screen};
inline constexpr Window<BattleStageOver> battleOverModal{"Blueprints/Screens/BattleRoyale/BattleOverModal",
                                                         LayerType::Screen};

// Says that the time is up, or how the stage has ended. It is never done by itself: the mode goes on to the results.
class BattleTimesUpState final : public GolfGameState {
public:
    BattleStageOver over;  // TIMES_UP, unless it is set before entering
    void onEnterState() override;

protected:
    void load() override {}
};

}
