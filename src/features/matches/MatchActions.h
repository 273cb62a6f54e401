#pragma once
#include "physics/shots/ShotReplayDataModel.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "play/modes/ShotResults.h"

// What clients tell the server of a match, for their player or for a computer golfer. The server passes it on to the
// other players. The constructors with arguments make an action of this moment.
namespace Game {

struct UserMatchAction {
    UserMatchAction() = default;
    UserMatchAction(std::string userId, std::string matchId);
    virtual ~UserMatchAction() = default;
    std::string matchId, userId;  // who acts
    std::optional<Instant> createdTime, processedTime;

    virtual bool isPersistent() const { return false; }  // true: it arrives even if the game is killed before
    static void describe(Fields<UserMatchAction>& f);
};

struct UserMatchStageAction : UserMatchAction {
    UserMatchStageAction() = default;
    UserMatchStageAction(std::string userId, std::string matchId, int stageIndex, int holeAttempt)
        : UserMatchAction(std::move(userId), std::move(matchId)), stageIndex(stageIndex), holeAttempt(holeAttempt) {}
    int stageIndex = 0;  // the hole's place in the match; in a battle the stage
    int holeAttempt = 0;
    static void describe(Fields<UserMatchStageAction>& f);
};

struct UserShotAction : UserMatchStageAction {
    UserShotAction() = default;
    UserShotAction(std::string userId, std::string matchId, int holeIndex, int holeAttempt, int shotIndex)
        : UserMatchStageAction(std::move(userId), std::move(matchId), holeIndex, holeAttempt), shotIndex(shotIndex) {}
    int shotIndex = 0;
    static void describe(Fields<UserShotAction>& f);
};

struct UserShotReadyAction : UserShotAction {  // the player's clock may begin
    using UserShotAction::UserShotAction;
    static void describe(Fields<UserShotReadyAction>& f);
};

struct UserShotTakenAction : UserShotAction {
    using UserShotAction::UserShotAction;
    bool ballInHole = false;
    float ballShotTime = 0;  // seconds until the ball lay still
    float distToHole = 0;    // feet from there; 0 in the cup
    float shotDistance = 0;
    StatShotType statShotType{};
    int par = 0;
    std::shared_ptr<ShotReplayDataModel> shotReplayData;
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    std::vector<std::string> activePinIds;

    bool isPersistent() const override { return true; }
    static void describe(Fields<UserShotTakenAction>& f);
};

struct StrokePlayUserShotTakenAction : UserShotTakenAction {
    using UserShotTakenAction::UserShotTakenAction;
    struct BallSetupData {  // of the player's next shot
        Vec3 pos;
        bool teeShot = false;  // from the tee
        static void describe(Fields<BallSetupData>& f);
    };
    int tiebreakerScore = 0;
    GreenInRegulationType gir{};
    BallSetupData ballSetupData;
    static void describe(Fields<StrokePlayUserShotTakenAction>& f);
};

struct UserForfeitMatchAction : UserMatchAction {
    using UserMatchAction::UserMatchAction;
    static void describe(Fields<UserForfeitMatchAction>& f);
};

struct UserStateUpdatedAction : UserMatchAction {
    struct UpdatedState {  // one of the three: {.selectedBallId = id}
        std::optional<ClubType> selectedClubType{};
        std::optional<std::string> selectedBallId{};
        std::optional<std::vector<std::string>> selectedPinIds{};
        static void describe(Fields<UpdatedState>& f);
    };
    UserStateUpdatedAction() = default;
    UserStateUpdatedAction(std::string userId, std::string matchId, UpdatedState state)
        : UserMatchAction(std::move(userId), std::move(matchId)), updatedState(std::move(state)) {}
    UpdatedState updatedState;
    static void describe(Fields<UserStateUpdatedAction>& f);
};

// All shots of a computer golfer on a hole, which the server lets go one by one.
struct BotShotListAction : UserMatchStageAction {
    BotShotListAction() = default;
    BotShotListAction(std::string userId, std::string matchId, int holeIndex)
        : UserMatchStageAction(std::move(userId), std::move(matchId), holeIndex, 0) {}
    float botThinkingDelay = 0;  // seconds
    std::vector<std::shared_ptr<StrokePlayUserShotTakenAction>> botShotList;
    static void describe(Fields<BotShotListAction>& f);
};

struct PracticePinAction : UserMatchStageAction {
    PracticePinAction() = default;
    PracticePinAction(std::string userId, std::string matchId, int holeIndex, int holeAttempt, bool active)
        : UserMatchStageAction(std::move(userId), std::move(matchId), holeIndex, holeAttempt), active(active) {}
    bool active = false;
    static void describe(Fields<PracticePinAction>& f);
};

}
