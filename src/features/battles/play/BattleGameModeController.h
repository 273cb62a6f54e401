#pragma once
#include "features/battles/BattleServiceApi.h"
#include "features/battles/play/BattlePlace.h"
#include "features/battles/play/BattleReport.h"
#include "features/battles/service/BattleRules.h"
#include "features/matches/MatchMode.h"

namespace Game {

class BattlePanels;
class BattleStageIntroState;
class BattleStageLoadingState;
class BattleStageResultsState;
class BattleTimerUIController;
class BattleTimesUpState;

// A battle: stages of a minute, in each of which everybody shoots at the same flag. Each player plays one ball after
// the other, from places that are the same for all. The balls of others are seen as ghosts.
//
// The server leads the battle by a clock that waits for nobody. In each frame the mode looks at what the server has
// told about the stage, and goes on from one ModeState to the next (BattleFlow.cpp).
class BattleGameModeController final : public MatchMode {
public:
    enum class ModeState {
        NONE,
        MATCH_STARTED,
        LOAD_STAGE,
        STAGE_INTRO,  // until the server has told when shots may begin
        READY_GO,     // the last seconds before that
        WAIT_FOR_INPUTTIME,
        PREAIM_WAIT,  // the player came late: no text, only the camera's way
        STAGE_ACTIVE,
        TIMES_UP,
        STAGE_RESULTS,
        ELIMINATED,
        DONE,
    };
    enum class ShotTimerMode { NONE, EMPTY, GET_READY, READY_GO, SHOW_TIMER, TIMES_UP };

    GameModeKind kind() const override { return GameModeKind::Battle; }
    std::string getDebuggingInfo() const override;
    ModeState modeState() const { return currentModeState; }
    int getStrokes() const { return shotNumber; }  // in the present stage

    void onBack() override;           // asks whether to leave; the battle goes on without the player
    void exitMode() override;         // to the battles' home
    void gotoPreAimState() override;  // sets up the next shot first
    void gotoBallFlightState() override;

    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<BattleGameModeController>& f);

protected:
    void createGameStates() override;
    void handleGameStateDone(GameState& state) override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void handleOnBallStopped(Golfer& player) override;
    void handleShotComputed() override;
    void playAgain(int shotIndex) override;
    void handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) override;
    std::shared_ptr<const ReplayGameModeData> getReplayGameModeData() const override;
    std::optional<Wait> waitsFor() const override;
    MatchHoleInfo holeAt(int stage) const override { return holeOf(battle->getStageConfig(stage)); }
    void leave() override;

private:
    // --- BattleFlow.cpp: from state to state
    void followClock();
    void processModeState();
    void processShotTimer();
    void goTo(ModeState state) { currentModeState = state; }
    void stepLoadStage(bool isEntry);
    void stepIntro(bool isEntry, Instant now);
    void stepReadyGo(bool isEntry, Instant now);
    void stepActive(bool isEntry, Instant now);
    bool isBallFlying() const;
    void takeNextBall();
    void stepTimesUp(bool isEntry);
    void stepResults();
    bool isAnotherStageStarted() const;
    template <class E>
    std::shared_ptr<const E> told() const {  // of the present stage
        return battle->getBattleStageEvent<E>(currentHoleIndex);
    }
    void gotoStageResultsState();
    void openEndFlow();

    // --- the stage
    void beginStage();
    void settleGear();
    void setupPlayersShot();
    BattleConfig::ShotDefn nextPlace() const;
    ApproachShotData worthOfShot() const;  // the last one
    void writeShots();
    void showHud(bool isWanted);
    bool isLastBattleStage() const { return battle->isLastStage(currentHoleIndex); }
    const BattleConfig& config() const { return *battle->division.config; }
    std::string roundTitle() const;

    BattleMatchSessionPointer battle;
    BattleReport report;
    ModeState currentModeState{}, lastModeState{};
    ShotTimerMode shotTimerMode{}, lastShotTimerMode{};
    bool hasEnded = false;  // the player is on the way out

    Instant stageInputStartTime{}, stageEndTime{}, aimSwingStartTime{};
    float aimSwingTime = 0;  // seconds, of the last shot
    BattleScore shotScore;   // of the last shot
    bool wasTopShot = false;
    BattlePlace place;

    Ref<BattleStageLoadingState> stageLoadingState;
    Ref<BattleStageIntroState> stageIntroState;
    Ref<BattleTimesUpState> timesUpState;
    Ref<BattleStageResultsState> stageResultsState;

    Ref<BattleTimerUIController> battleTimer;
    Ref<BattlePointsUIController> battlePoints;
    Ref<PlacementMeter> placementMeter;
    Ref<BattlePanels> panels;
    Ref<Node> flagIcon;  // shown also while the ball flies
};

}
