/*
 * Ties the names of actions and match events in the data to their C++ types, so that a pointer to
 * UserMatchAction or MatchEvent can be filled with the right kind. The fields themselves are
 * listed by the describe templates in the header.
 */
#include "features/matches/MatchEvents.h"

#include "core/time/TimeUtil.h"

namespace Game {

template <class T>
using ActionOf = SubtypeOf<UserMatchAction, T>;
static const ActionOf<UserShotReadyAction> shotReadyAction("UserShotReadyAction");
static const ActionOf<StrokePlayUserShotTakenAction> shotTakenAction("StrokePlayUserShotTakenAction");
static const ActionOf<UserForfeitMatchAction> forfeitAction("UserForfeitMatchAction");
static const ActionOf<UserStateUpdatedAction> stateUpdatedAction("UserStateUpdatedAction");
static const ActionOf<BotShotListAction> botShotListAction("BotShotListAction");
static const ActionOf<PracticePinAction> practicePinAction("PracticePinAction");

// The shots in a list name their kind as well.
static const SubtypeOf<StrokePlayUserShotTakenAction, StrokePlayUserShotTakenAction> listedShot(
    "StrokePlayUserShotTakenAction");

// Stamps the action with the present moment; processedTime stays empty.
UserMatchAction::UserMatchAction(std::string userId, std::string matchId)
    : matchId(std::move(matchId)), userId(std::move(userId)), createdTime(TimeUtil::now()) {}

// Events have a base of their own, so their names are kept apart from those of the actions.
template <class T>
using MatchEventOf = SubtypeOf<MatchEvent, T>;
static const MatchEventOf<HoleStartedEvent> holeStartedEvent("HoleStartedEvent");
static const MatchEventOf<HoleCompleteEvent> holeCompleteEvent("HoleCompleteEvent");
static const MatchEventOf<ShotInputStartedEvent> shotInputStartedEvent("ShotInputStartedEvent");
static const MatchEventOf<ShotInputCompleteEvent> shotInputCompleteEvent("ShotInputCompleteEvent");
static const MatchEventOf<BallReturnedEvent> ballReturnedEvent("BallReturnedEvent");
static const MatchEventOf<ShotTimerStartedEvent> shotTimerStartedEvent("ShotTimerStartedEvent");
// Such an event needs two names to be read: its own, and that of the action inside it, from the
// list further up.
static const MatchEventOf<UserMatchActionEvent> userMatchActionEvent("UserMatchActionEvent");
static const MatchEventOf<UserConnectionStatusEvent> userConnectionStatusEvent("UserConnectionStatusEvent");
// The entry is for the stroke play kind; its base MatchStartedEvent has none here.
static const MatchEventOf<StrokePlayMatchStartedEvent> matchStartedEvent("StrokePlayMatchStartedEvent");
static const MatchEventOf<StrokePlayMatchCompleteEvent> matchCompleteEvent("StrokePlayMatchCompleteEvent");

}
