#pragma once
#include "features/matches/MatchInfo.h"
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
    static void describe(auto& f) {
        f("matchId", &UserMatchAction::matchId), f("userId", &UserMatchAction::userId);
        f("createdTime", &UserMatchAction::createdTime), f("processedTime", &UserMatchAction::processedTime);
    }
};

struct UserMatchStageAction : UserMatchAction {
    UserMatchStageAction() = default;
    UserMatchStageAction(std::string userId, std::string matchId, int stageIndex, int holeAttempt)
        : UserMatchAction(std::move(userId), std::move(matchId)), stageIndex(stageIndex), holeAttempt(holeAttempt) {}
    int stageIndex = 0;  // the hole's place in the match; in a battle the stage
    int holeAttempt = 0;
    static void describe(auto& f) {
        UserMatchAction::describe(f);
        f("stageIndex", &UserMatchStageAction::stageIndex), f("holeAttempt", &UserMatchStageAction::holeAttempt);
    }
};

struct UserShotAction : UserMatchStageAction {
    UserShotAction() = default;
    UserShotAction(std::string userId, std::string matchId, int holeIndex, int holeAttempt, int shotIndex)
        : UserMatchStageAction(std::move(userId), std::move(matchId), holeIndex, holeAttempt), shotIndex(shotIndex) {}
    int shotIndex = 0;
    static void describe(auto& f) { UserMatchStageAction::describe(f), f("shotIndex", &UserShotAction::shotIndex); }
};

struct UserShotReadyAction : UserShotAction {  // the player's clock may begin
    using UserShotAction::UserShotAction;
    static void describe(auto& f) { UserShotAction::describe(f); }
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
    static void describe(auto& f) {
        UserShotAction::describe(f);
        using Shot = UserShotTakenAction;
        f("ballInHole", &Shot::ballInHole), f("ballShotTime", &Shot::ballShotTime), f("distToHole", &Shot::distToHole);
        f("shotDistance", &Shot::shotDistance), f("statShotType", &Shot::statShotType), f("par", &Shot::par);
        f("shotReplayData", &Shot::shotReplayData), f("shotSetupData", &Shot::shotSetupData);
        f("activePinIds", &Shot::activePinIds);
    }
};

struct StrokePlayUserShotTakenAction : UserShotTakenAction {
    using UserShotTakenAction::UserShotTakenAction;
    struct BallSetupData {  // of the player's next shot
        Vec3 pos;
        bool teeShot = false;  // from the tee
        static void describe(auto& f) { f("pos", &BallSetupData::pos), f("teeShot", &BallSetupData::teeShot); }
    };
    int tiebreakerScore = 0;
    GreenInRegulationType gir{};
    BallSetupData ballSetupData;
    static void describe(auto& f) {
        UserShotTakenAction::describe(f);
        using Shot = StrokePlayUserShotTakenAction;
        f("tiebreakerScore", &Shot::tiebreakerScore), f("gir", &Shot::gir), f("ballSetupData", &Shot::ballSetupData);
    }
};

struct UserForfeitMatchAction : UserMatchAction {
    using UserMatchAction::UserMatchAction;
    static void describe(auto& f) { UserMatchAction::describe(f); }
};

struct UserStateUpdatedAction : UserMatchAction {
    struct UpdatedState {  // one of the three: {.selectedBallId = id}
        std::optional<ClubType> selectedClubType{};
        std::optional<std::string> selectedBallId{};
        std::optional<std::vector<std::string>> selectedPinIds{};
        static void describe(auto& f) {
            f("selectedClubType", &UpdatedState::selectedClubType), f("selectedBallId", &UpdatedState::selectedBallId);
            f("selectedPinIds", &UpdatedState::selectedPinIds);
        }
    };
    UserStateUpdatedAction() = default;
    UserStateUpdatedAction(std::string userId, std::string matchId, UpdatedState state)
        : UserMatchAction(std::move(userId), std::move(matchId)), updatedState(std::move(state)) {}
    UpdatedState updatedState;
    static void describe(auto& f) {
        UserMatchAction::describe(f), f("updatedState", &UserStateUpdatedAction::updatedState);
    }
};

// All shots of a computer golfer on a hole, which the server lets go one by one.
struct BotShotListAction : UserMatchStageAction {
    BotShotListAction() = default;
    BotShotListAction(std::string userId, std::string matchId, int holeIndex)
        : UserMatchStageAction(std::move(userId), std::move(matchId), holeIndex, 0) {}
    float botThinkingDelay = 0;  // seconds
    std::vector<std::shared_ptr<StrokePlayUserShotTakenAction>> botShotList;
    static void describe(auto& f) {
        UserMatchStageAction::describe(f);
        f("botThinkingDelay", &BotShotListAction::botThinkingDelay), f("botShotList", &BotShotListAction::botShotList);
    }
};

struct PracticePinAction : UserMatchStageAction {
    PracticePinAction() = default;
    PracticePinAction(std::string userId, std::string matchId, int holeIndex, int holeAttempt, bool active)
        : UserMatchStageAction(std::move(userId), std::move(matchId), holeIndex, holeAttempt), active(active) {}
    bool active = false;
    static void describe(auto& f) { UserMatchStageAction::describe(f), f("active", &PracticePinAction::active); }
};

// What the server tells of a running match. Features add kinds of their own (SubtypeOf<MatchEvent, ...>). Kinds that a
// client does not know are left out of what it reads.

struct MatchEvent {
    virtual ~MatchEvent() = default;
    std::string matchId;
    Instant timestamp{};
    static void describe(auto& f) { f("matchId", &MatchEvent::matchId), f("timestamp", &MatchEvent::timestamp); }
};
using MatchEventPointer = std::shared_ptr<const MatchEvent>;

struct HoleEvent : MatchEvent {
    int holeIndex = 0;  // its place in the match
    int holeAttempt = 0;
    static void describe(auto& f) {
        MatchEvent::describe(f), f("holeIndex", &HoleEvent::holeIndex), f("holeAttempt", &HoleEvent::holeAttempt);
    }
};
struct ShotEvent : HoleEvent {
    std::string userId;  // whom it is about
    int shotIndex = 0;   // on the hole, from 0
    static void describe(auto& f) {
        HoleEvent::describe(f), f("userId", &ShotEvent::userId), f("shotIndex", &ShotEvent::shotIndex);
    }
};

struct ShotInputStartedEvent : ShotEvent {  // the player's next shot is this one
    Instant timerStartTime{};
    static void describe(auto& f) {
        ShotEvent::describe(f), f("timerStartTime", &ShotInputStartedEvent::timerStartTime);
    }
};
struct ShotInputCompleteEvent : ShotEvent {  // the verdict on it
    bool receivedShot = false;               // false: it is a stroke all the same, and the ball goes back
    static void describe(auto& f) { ShotEvent::describe(f), f("receivedShot", &ShotInputCompleteEvent::receivedShot); }
};
// A shot could not have been played as it was sent, and does not count: the player plays this one, from there.
struct BallReturnedEvent : ShotEvent {
    StrokePlayUserShotTakenAction::BallSetupData ballSetupData;
    static void describe(auto& f) { ShotEvent::describe(f), f("ballSetupData", &BallReturnedEvent::ballSetupData); }
};
struct ShotTimerStartedEvent : ShotEvent {  // the player's clock
    Instant inputStartTime{}, inputEndTime{};
    static void describe(auto& f) {
        ShotEvent::describe(f), f("inputStartTime", &ShotTimerStartedEvent::inputStartTime);
        f("inputEndTime", &ShotTimerStartedEvent::inputEndTime);
    }
};

struct ShotInfo {  // a player's last shot on a hole
    int shotIndex = 0;
    float distanceToHole = 0;
    bool ballInHole = false;
    StrokePlayUserShotTakenAction::BallSetupData ballSetupData;
    static void describe(auto& f) {
        f("shotIndex", &ShotInfo::shotIndex), f("distanceToHole", &ShotInfo::distanceToHole);
        f("ballInHole", &ShotInfo::ballInHole), f("ballSetupData", &ShotInfo::ballSetupData);
    }
};
struct HoleStartedEvent : HoleEvent {
    struct PlayerState {
        std::optional<ShotInfo> lastShotInfo;  // none before the first shot
        int tiebreakerScore = 0;
        GreenInRegulationType gir{};
        bool hasReceivedBotShotData = false;
        static void describe(auto& f) {
            f("lastShotInfo", &PlayerState::lastShotInfo), f("tiebreakerScore", &PlayerState::tiebreakerScore);
            f("gir", &PlayerState::gir), f("hasReceivedBotShotData", &PlayerState::hasReceivedBotShotData);
        }
    };
    bool practice = false;
    Map<std::string, PlayerState> playerStates;  // by user
    static void describe(auto& f) {
        HoleEvent::describe(f);
        f("practice", &HoleStartedEvent::practice), f("playerStates", &HoleStartedEvent::playerStates);
    }
};
struct HoleCompleteEvent : HoleEvent {
    std::vector<MatchHoleLeaderboardEntry> results;
    Map<std::string, MatchScorecard::HoleScore> scores;  // by user
    static void describe(auto& f) {
        HoleEvent::describe(f), f("results", &HoleCompleteEvent::results), f("scores", &HoleCompleteEvent::scores);
    }
};

struct MatchStartedEvent : MatchEvent {
    static void describe(auto& f) { MatchEvent::describe(f); }
};
struct StrokePlayMatchStartedEvent : MatchStartedEvent {
    std::shared_ptr<MatchScorecard> scorecard;
    static void describe(auto& f) {
        MatchStartedEvent::describe(f), f("scorecard", &StrokePlayMatchStartedEvent::scorecard);
    }
};
struct MatchCompleteEvent : MatchEvent {
    static void describe(auto& f) { MatchEvent::describe(f); }
};
struct StrokePlayMatchCompleteEvent : MatchCompleteEvent {
    std::vector<MatchLeaderboardEntry> results;  // the winner first, unless nobody is eliminated: a tie
    FinalMatchStatus finalStatus{};
    static void describe(auto& f) {
        MatchCompleteEvent::describe(f), f("results", &StrokePlayMatchCompleteEvent::results);
        f("finalStatus", &StrokePlayMatchCompleteEvent::finalStatus);
    }
};

struct UserMatchActionEvent : MatchEvent {
    std::shared_ptr<UserMatchAction> action;  // none of a kind that this client does not know
    static void describe(auto& f) { MatchEvent::describe(f), f("action", &UserMatchActionEvent::action); }
};
struct UserConnectionStatusEvent : MatchEvent {
    std::string userId;
    bool connected = false;
    std::optional<Instant> reconnectExpireTime;
    static void describe(auto& f) {
        MatchEvent::describe(f);
        f("userId", &UserConnectionStatusEvent::userId), f("connected", &UserConnectionStatusEvent::connected);
        f("reconnectExpireTime", &UserConnectionStatusEvent::reconnectExpireTime);
    }
};

}
