#pragma once
#include "engine/interface/Group.h"
#include "features/battles/BattleServiceApi.h"
#include "features/battles/BattleStageStates.h"
#include "features/replay/WatchModes.h"
#include "features/replay/play/SpectatingMode.h"

namespace Game {

class BattlePointsUIController;
class BattleTimerUIController;

// Shows a featured player's battle while it is being played: each stage with its hole, the player's balls, the clock
// and the points, and at the end how the player has done. Others' balls fly beside the player's, as they do for those
// who play; their places are not shown.
class ReplayBattleGameModeController final : public SpectatingMode {
public:
    ReplayBattleGameModeController();
    GameModeKind kind() const override { return GameModeKind::ReplayBattle; }
    std::string getFriendlyName() const override { return "battle-replay"; }

    int getCurrentStage() const { return currentStage; }  // from 0
    int getStagePoints() const { return stagePoints; }

    void update() override;
    void reset() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ReplayBattleGameModeController>& f);

protected:
    void createGameStates() override;
    Ref<GameModeLoadingState> makeLoadingState() override;
    Promise<std::string> subscribe() override;
    std::optional<std::size_t> presentPlace() const override;
    void choosePlace(const ReplayGameAction& begin) override;
    bool waitsForBall(const ReplayGameAction& action) const override;
    bool watches(const ReplayShotData& shot) const override { return shot.eventHoleIndex == currentStage; }
    void beforeMessage(const PreShotMessage& message) override;
    void handleOnBallStopped(Golfer& player) override;
    void handleGameStateDone(GameState& state) override;
    void leave() override;

private:
    void ask(const Promise<std::string>& stream, double until);
    BattleDivision division() const { return {battle->config, round()->division}; }
    void chooseStage(const BattleStageIntroSetDataEvent& stage);
    void beginStage(const BattleStageIntroSetDataEvent& stage);
    void showIntro();
    void startTimer(const BattleShowTimerEvent& shown);
    void takePoints(const BattlePointsUpdateEvent& update);
    void showWord(const BattleStageOver& over);
    void takeFigures(const RoundStatsUpdateEvent& figures);
    void complete();
    void showOthers(const MatchEventPointer& event);

    WatchedBattle watchedBattle;
    BattleInfoPointer battle;
    std::string followedMatch;
    int currentStage = -1, stagePoints = 0;
    bool hasEnded = false;  // for the player
    BattleStageIntroSetDataEvent intro;
    std::optional<RoundStatsUpdateEvent> lastRoundResultStatsUpdate;

    Ref<BattleStageIntroState> stageIntroState;
    Ref<BattleTimesUpState> timesUpState;
    Ref<ReplayCompleteState> replayCompleteState;
    Ref<BattleTimerUIController> battleTimer;
    Ref<BattlePointsUIController> battlePoints;
    Ref<Label> roundField;
    Ref<CanvasGroup> player;  // who it is, and in which round
    bool isPlayerShown = true;
};

}
