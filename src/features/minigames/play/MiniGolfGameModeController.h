#pragma once
#include "engine/interface/Picture.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/play/MiniGameModeDriver.h"
#include "features/minigames/play/MiniGamePlayStates.h"
#include "physics/ball/BallLoomPhysics.h"
#include "physics/ball/MiniGolfCourse.h"
#include "play/states/BallFlightState.h"
#include "play/states/MiniGolfState.h"

namespace Game {

// Mini golf: single putts from the tee of a lane, at the rings around its cup. The ball bounces off rails and bumpers.
// On its way it may pass checkpoints, which tell the cameras where the lane goes on.
class MiniGolfGameModeController final : public MiniGameModeDriver,
                                         public IMiniGolfTurn,
                                         public IMiniGolfCheckpoints,
                                         public ICheckpointManager {
public:
    MiniGolfGameModeController();

    GameModeKind kind() const override { return GameModeKind::MiniGolf; }
    MiniGameShotType getShotType() const override { return shotTypeForSet; }
    int getMiniGolfHoleIndex() const override { return event->config.miniGameHole - 1; }
    float getPlayStateRotateDistance() const override { return lane().rotateDistance; }
    Node* getFirstCheckpoint() const override { return getCheckpointData().first.get(); }
    void onCheckpointReached(const std::string& checkpointId) override;

    void reset() override;  // goes to the play screen, or first to the film over the lane
    void gotoBallFlightState() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<MiniGolfGameModeController>& f);

protected:
    const MiniGameEventConfig& config() const override { return event->config; }
    int maxTargetRings() const override { return event->maxTargetRings; }
    const MiniGameShots& shots() const override { return state(); }
    std::optional<MiniGameReward> promisedReward(int ringIndex, MiniGameShotType shotType) const override;
    Promise<std::optional<RewardedItem>> sendShot(std::optional<int> ringIndex, const ReplayShotData& shot) override;
    void gotoPlayShotScreen() override;  // in the first visit, the screen opens over the film

    void makeGolfers() override;
    void createGameStates() override;
    void onHoleLoadedComplete(bool success) override;
    void handleGameStateDone(GameState& done) override;
    void leave() override;

private:
    using Place = BallFlightState::Place;
    const MiniGamesUserData::MiniGolfState& state() const;  // the player's, as the server last sent it
    MiniGameHoleManager::Hole& lane() const;
    Place getCheckpointData() const;  // where the ball has to go next, and whether that is the flag
    void updateStationaryCam();
    void setUpLane();
    void gotoMiniGolfPlayState();
    void gotoMiniGolfState();

    MiniGamesServiceApi* miniGamesService = nullptr;  // set by the load
    std::shared_ptr<const MiniGamesData> event;       // as it was when the mode was opened
    std::string ballPhysicsMaterial = "MGGreen";
    Ref<Picture> topHudLogo;
    Ref<MiniGameHoleManager> miniGameHoleManager;
    Ref<BallLoomPhysics> ballLoomPhysics;
    Ref<MiniGolfPlayState> miniGolfPlayState;
    Ref<MiniGolfState> miniGolfState;
    MiniGameShotType shotTypeForSet{};
    std::string currentCheckpointId;  // the last one that the ball has passed, or none
    Ref<Node> currentStationaryCam;
    bool isFilmSeen = false;
};

}
