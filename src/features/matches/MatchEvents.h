#pragma once
#include "features/matches/MatchActions.h"
#include "features/matches/MatchInfo.h"

// What the server tells of a running match. Features add kinds of their own (SubtypeOf<MatchEvent, ...>). Kinds that a
// client does not know are left out of what it reads.
namespace Game {

struct MatchEvent {
    virtual ~MatchEvent() = default;
    std::string matchId;
    Instant timestamp{};
    static void describe(Fields<MatchEvent>& f);
};
using MatchEventPointer = std::shared_ptr<const MatchEvent>;

struct HoleEvent : MatchEvent {
    int holeIndex = 0;  // its place in the match
    int holeAttempt = 0;
    static void describe(Fields<HoleEvent>& f);
};
struct ShotEvent : HoleEvent {
    std::string userId;  // whom it is about
    int shotIndex = 0;   // on the hole, from 0
    static void describe(Fields<ShotEvent>& f);
};

struct ShotInputStartedEvent : ShotEvent {  // the player's next shot is this one
    Instant timerStartTime{};
    static void describe(Fields<ShotInputStartedEvent>& f);
};
struct ShotInputCompleteEvent : ShotEvent {  // the verdict on it
    bool receivedShot = false;               // false: it is a stroke all the same, and the ball goes back
    static void describe(Fields<ShotInputCompleteEvent>& f);
};
// A shot could not have been played as it was sent, and does not count: the player plays this one, from there.
struct BallReturnedEvent : ShotEvent {
    StrokePlayUserShotTakenAction::BallSetupData ballSetupData;
    static void describe(Fields<BallReturnedEvent>& f);
};
struct ShotTimerStartedEvent : ShotEvent {  // the player's clock
    Instant inputStartTime{}, inputEndTime{};
    static void describe(Fields<ShotTimerStartedEvent>& f);
};

struct ShotInfo {  // a player's last shot on a hole
    int shotIndex = 0;
    float distanceToHole = 0;
    bool ballInHole = false;
    StrokePlayUserShotTakenAction::BallSetupData ballSetupData;
    static void describe(Fields<ShotInfo>& f);
};
struct HoleStartedEvent : HoleEvent {
    struct PlayerState {
        std::optional<ShotInfo> lastShotInfo;  // none before the first shot
        int tiebreakerScore = 0;
        GreenInRegulationType gir{};
        bool hasReceivedBotShotData = false;
        static void describe(Fields<PlayerState>& f);
    };
    bool practice = false;
    Map<std::string, PlayerState> playerStates;  // by user
    static void describe(Fields<HoleStartedEvent>& f);
};
struct HoleCompleteEvent : HoleEvent {
    std::vector<MatchHoleLeaderboardEntry> results;
    Map<std::string, MatchScorecard::HoleScore> scores;  // by user
    static void describe(Fields<HoleCompleteEvent>& f);
};

struct MatchStartedEvent : MatchEvent {
    static void describe(Fields<MatchStartedEvent>& f);
};
struct StrokePlayMatchStartedEvent : MatchStartedEvent {
    std::shared_ptr<MatchScorecard> scorecard;
    static void describe(Fields<StrokePlayMatchStartedEvent>& f);
};
struct MatchCompleteEvent : MatchEvent {
    static void describe(Fields<MatchCompleteEvent>& f);
};
struct StrokePlayMatchCompleteEvent : MatchCompleteEvent {
    std::vector<MatchLeaderboardEntry> results;  // the winner first, unless nobody is eliminated: a tie
    FinalMatchStatus finalStatus{};
    static void describe(Fields<StrokePlayMatchCompleteEvent>& f);
};

struct UserMatchActionEvent : MatchEvent {
    std::shared_ptr<UserMatchAction> action;  // none of a kind that this client does not know
    static void describe(Fields<UserMatchActionEvent>& f);
};
struct UserConnectionStatusEvent : MatchEvent {
    std::string userId;
    bool connected = false;
    std::optional<Instant> reconnectExpireTime;
    static void describe(Fields<UserConnectionStatusEvent>& f);
};

}
