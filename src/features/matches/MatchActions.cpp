/*
 * Ties the kinds of player actions to their names in the data and lists the fields of each. The
 * static objects do the first part by being constructed; nothing here refers to them afterwards.
 * The describe functions do the second part, and a derived action takes in its base's fields
 * before it adds its own. A shot taken in stroke play thus gathers fields through four bases, up
 * to UserMatchAction.
 */
#include "features/matches/MatchActions.h"

#include "core/time/TimeUtil.h"

namespace Game {

template <class T>
using ActionOf = SubtypeOf<UserMatchAction, T>;
// The strings have to stay as the other side knows them, even if a type is renamed. Types that
// serve here as bases, such as UserShotAction, have no entry.
static const ActionOf<UserShotReadyAction> shotReadyAction("UserShotReadyAction");
static const ActionOf<StrokePlayUserShotTakenAction> shotTakenAction("StrokePlayUserShotTakenAction");
static const ActionOf<UserForfeitMatchAction> forfeitAction("UserForfeitMatchAction");
static const ActionOf<UserStateUpdatedAction> stateUpdatedAction("UserStateUpdatedAction");
static const ActionOf<BotShotListAction> botShotListAction("BotShotListAction");
static const ActionOf<PracticePinAction> practicePinAction("PracticePinAction");

// The shots in a list name their kind as well.
static const SubtypeOf<StrokePlayUserShotTakenAction, StrokePlayUserShotTakenAction> listedShot(
    "StrokePlayUserShotTakenAction");

// processedTime stays empty here. The default constructor leaves createdTime empty too, so an
// action that is being read does not get the time of its reading.
UserMatchAction::UserMatchAction(std::string userId, std::string matchId)
    : matchId(std::move(matchId)), userId(std::move(userId)), createdTime(TimeUtil::now()) {}

void UserMatchAction::describe(Fields<UserMatchAction>& f) {
    f("matchId", &UserMatchAction::matchId), f("userId", &UserMatchAction::userId);
    f("createdTime", &UserMatchAction::createdTime), f("processedTime", &UserMatchAction::processedTime);
}
void UserMatchStageAction::describe(Fields<UserMatchStageAction>& f) {
    f.inherit<UserMatchAction>();
    f("stageIndex", &UserMatchStageAction::stageIndex), f("holeAttempt", &UserMatchStageAction::holeAttempt);
}
void UserShotAction::describe(Fields<UserShotAction>& f) {
    f.inherit<UserMatchStageAction>();
    f("shotIndex", &UserShotAction::shotIndex);
}
// Adds no field, but needs its own describe: the one of the base takes Fields<UserShotAction>,
// which is another type.
void UserShotReadyAction::describe(Fields<UserShotReadyAction>& f) { f.inherit<UserShotAction>(); }
void UserShotTakenAction::describe(Fields<UserShotTakenAction>& f) {
    f.inherit<UserShotAction>();
    using Shot = UserShotTakenAction;
    f("ballInHole", &Shot::ballInHole), f("ballShotTime", &Shot::ballShotTime), f("distToHole", &Shot::distToHole);
    f("shotDistance", &Shot::shotDistance), f("statShotType", &Shot::statShotType), f("par", &Shot::par);
    f("shotReplayData", &Shot::shotReplayData), f("shotSetupData", &Shot::shotSetupData);
    f("activePinIds", &Shot::activePinIds);
}
// A plain part of a shot and not an action, so it has no base to take in and no name of its own
// above.
void StrokePlayUserShotTakenAction::BallSetupData::describe(Fields<BallSetupData>& f) {
    f("pos", &BallSetupData::pos), f("teeShot", &BallSetupData::teeShot);
}
void StrokePlayUserShotTakenAction::describe(Fields<StrokePlayUserShotTakenAction>& f) {
    f.inherit<UserShotTakenAction>();
    using Shot = StrokePlayUserShotTakenAction;
    f("tiebreakerScore", &Shot::tiebreakerScore), f("gir", &Shot::gir), f("ballSetupData", &Shot::ballSetupData);
}
void UserForfeitMatchAction::describe(Fields<UserForfeitMatchAction>& f) { f.inherit<UserMatchAction>(); }
// The three fields are optional, so that an update can tell of one choice and leave the others
// unset.
void UserStateUpdatedAction::UpdatedState::describe(Fields<UpdatedState>& f) {
    f("selectedClubType", &UpdatedState::selectedClubType), f("selectedBallId", &UpdatedState::selectedBallId);
    f("selectedPinIds", &UpdatedState::selectedPinIds);
}
void UserStateUpdatedAction::describe(Fields<UserStateUpdatedAction>& f) {
    f.inherit<UserMatchAction>();
    f("updatedState", &UserStateUpdatedAction::updatedState);
}
// The list holds pointers to StrokePlayUserShotTakenAction and not to UserMatchAction, which is
// why listedShot is there beside shotTakenAction.
void BotShotListAction::describe(Fields<BotShotListAction>& f) {
    f.inherit<UserMatchStageAction>();
    f("botThinkingDelay", &BotShotListAction::botThinkingDelay), f("botShotList", &BotShotListAction::botShotList);
}
void PracticePinAction::describe(Fields<PracticePinAction>& f) {
    f.inherit<UserMatchStageAction>();
    f("active", &PracticePinAction::active);
}

}
