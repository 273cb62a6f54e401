#include "features/matches/MatchEvents.h"

namespace Game {

template <class T>
using MatchEventOf = SubtypeOf<MatchEvent, T>;
static const MatchEventOf<HoleStartedEvent> holeStartedEvent("HoleStartedEvent");
static const MatchEventOf<HoleCompleteEvent> holeCompleteEvent("HoleCompleteEvent");
static const MatchEventOf<ShotInputStartedEvent> shotInputStartedEvent("ShotInputStartedEvent");
static const MatchEventOf<ShotInputCompleteEvent> shotInputCompleteEvent("ShotInputCompleteEvent");
static const MatchEventOf<BallReturnedEvent> ballReturnedEvent("BallReturnedEvent");
static const MatchEventOf<ShotTimerStartedEvent> shotTimerStartedEvent("ShotTimerStartedEvent");
static const MatchEventOf<UserMatchActionEvent> userMatchActionEvent("UserMatchActionEvent");
static const MatchEventOf<UserConnectionStatusEvent> userConnectionStatusEvent("UserConnectionStatusEvent");
static const MatchEventOf<StrokePlayMatchStartedEvent> matchStartedEvent("StrokePlayMatchStartedEvent");
static const MatchEventOf<StrokePlayMatchCompleteEvent> matchCompleteEvent("StrokePlayMatchCompleteEvent");

void MatchEvent::describe(Fields<MatchEvent>& f) {
    f("matchId", &MatchEvent::matchId), f("timestamp", &MatchEvent::timestamp);
}
void HoleEvent::describe(Fields<HoleEvent>& f) {
    f.inherit<MatchEvent>();
    f("holeIndex", &HoleEvent::holeIndex), f("holeAttempt", &HoleEvent::holeAttempt);
}
void ShotEvent::describe(Fields<ShotEvent>& f) {
    f.inherit<HoleEvent>();
    f("userId", &ShotEvent::userId), f("shotIndex", &ShotEvent::shotIndex);
}
void ShotInputStartedEvent::describe(Fields<ShotInputStartedEvent>& f) {
    f.inherit<ShotEvent>();
    f("timerStartTime", &ShotInputStartedEvent::timerStartTime);
}
void ShotInputCompleteEvent::describe(Fields<ShotInputCompleteEvent>& f) {
    f.inherit<ShotEvent>();
    f("receivedShot", &ShotInputCompleteEvent::receivedShot);
}
void BallReturnedEvent::describe(Fields<BallReturnedEvent>& f) {
    f.inherit<ShotEvent>();
    f("ballSetupData", &BallReturnedEvent::ballSetupData);
}
void ShotTimerStartedEvent::describe(Fields<ShotTimerStartedEvent>& f) {
    f.inherit<ShotEvent>();
    f("inputStartTime", &ShotTimerStartedEvent::inputStartTime);
    f("inputEndTime", &ShotTimerStartedEvent::inputEndTime);
}
void ShotInfo::describe(Fields<ShotInfo>& f) {
    f("shotIndex", &ShotInfo::shotIndex), f("distanceToHole", &ShotInfo::distanceToHole);
    f("ballInHole", &ShotInfo::ballInHole), f("ballSetupData", &ShotInfo::ballSetupData);
}
void HoleStartedEvent::PlayerState::describe(Fields<PlayerState>& f) {
    f("lastShotInfo", &PlayerState::lastShotInfo), f("tiebreakerScore", &PlayerState::tiebreakerScore);
    f("gir", &PlayerState::gir), f("hasReceivedBotShotData", &PlayerState::hasReceivedBotShotData);
}
void HoleStartedEvent::describe(Fields<HoleStartedEvent>& f) {
    f.inherit<HoleEvent>();
    f("practice", &HoleStartedEvent::practice), f("playerStates", &HoleStartedEvent::playerStates);
}
void HoleCompleteEvent::describe(Fields<HoleCompleteEvent>& f) {
    f.inherit<HoleEvent>();
    f("results", &HoleCompleteEvent::results), f("scores", &HoleCompleteEvent::scores);
}
void MatchStartedEvent::describe(Fields<MatchStartedEvent>& f) { f.inherit<MatchEvent>(); }
void StrokePlayMatchStartedEvent::describe(Fields<StrokePlayMatchStartedEvent>& f) {
    f.inherit<MatchStartedEvent>();
    f("scorecard", &StrokePlayMatchStartedEvent::scorecard);
}
void MatchCompleteEvent::describe(Fields<MatchCompleteEvent>& f) { f.inherit<MatchEvent>(); }
void StrokePlayMatchCompleteEvent::describe(Fields<StrokePlayMatchCompleteEvent>& f) {
    f.inherit<MatchCompleteEvent>();
    f("results", &StrokePlayMatchCompleteEvent::results);
    f("finalStatus", &StrokePlayMatchCompleteEvent::finalStatus);
}
void UserMatchActionEvent::describe(Fields<UserMatchActionEvent>& f) {
    f.inherit<MatchEvent>();
    f("action", &UserMatchActionEvent::action);
}
void UserConnectionStatusEvent::describe(Fields<UserConnectionStatusEvent>& f) {
    f.inherit<MatchEvent>();
    f("userId", &UserConnectionStatusEvent::userId), f("connected", &UserConnectionStatusEvent::connected);
    f("reconnectExpireTime", &UserConnectionStatusEvent::reconnectExpireTime);
}

}
