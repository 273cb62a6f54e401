/*
 * Makes the actions of a round known under their common base and names the fields that each
 * carries. The actions with data first pass their visitor to ReplayGameAction::describe, which
 * adds the time, and then add their own members. Two actions that say where something ended share
 * one helper for this. Actions without data of their own appear only in the list of known types.
 */
#include "features/replay/record/ReplayGameActions.h"

#include "engine/describe/RegisterByUse.h"

namespace Game::GameActions {

// The fold calls registerByUse once for each type of the list, with ReplayGameAction as the base
// under which it is known.
template <class... T>
static void knownGameActions() {
    (registerByUse<ReplayGameAction, T>(), ...);
}
// Nothing here calls the function: this explicit instantiation makes the compiler generate it for
// these types. A new kind of action has to be added to the list.
template void knownGameActions<GameModeStarted, GameModeEnded, PlacementMeterUpdate, RoundResultStatsUpdate,
                               TournamentReadyGo, TournamentLoadHole, TournamentHoleComplete,
                               TournamentHoleCompleteContinue, TournamentPracticeHoleComplete, TournamentRestartHole,
                               BattlePointsUpdate, BattleTimerEmpty, BattleTimerGetReady, BattleTimerReadyGo,
                               BattleTimerTimesUp, BattleShowTimer, BattleStageIntroSetData>();

void PlacementMeterUpdate::describe(Fields<PlacementMeterUpdate>& f) {
    // The visitor is for the derived type, but the base's describe takes any visitor, so `time` is
    // listed like a member of the action itself.
    ReplayGameAction::describe(f);
    f("numPlayers", &PlacementMeterUpdate::numPlayers), f("currentRank", &PlacementMeterUpdate::currentRank);
    f("previousRank", &PlacementMeterUpdate::previousRank);
    f("minPlacementRank", &PlacementMeterUpdate::minPlacementRank);
}
void RoundResultStatsUpdate::describe(Fields<RoundResultStatsUpdate>& f) {
    ReplayGameAction::describe(f);
    f("score", &RoundResultStatsUpdate::score), f("shots", &RoundResultStatsUpdate::shots);
    f("holeOuts", &RoundResultStatsUpdate::holeOuts);
    f("totalFeetFromPin", &RoundResultStatsUpdate::totalFeetFromPin);
    f("averageShotTime", &RoundResultStatsUpdate::averageShotTime);
    f("scorePercentiles", &RoundResultStatsUpdate::scorePercentiles);
}
void TournamentLoadHole::describe(Fields<TournamentLoadHole>& f) {
    ReplayGameAction::describe(f);
    f("holeIndex", &TournamentLoadHole::holeIndex), f("division", &TournamentLoadHole::division);
    f("startingPin", &TournamentLoadHole::startingPin), f("stageIndex", &TournamentLoadHole::stageIndex);
}
void TournamentHoleComplete::describe(Fields<TournamentHoleComplete>& f) {
    ReplayGameAction::describe(f);
    // The outside name is "hole" although the member is holeIndex; the other actions here write
    // "holeIndex". Making them alike would change the format.
    f("hole", &TournamentHoleComplete::holeIndex), f("holeAttempt", &TournamentHoleComplete::holeAttempt);
    f("matchId", &TournamentHoleComplete::matchId), f("matchScorecard", &TournamentHoleComplete::matchScorecard);
    f("masteryPinTier", &TournamentHoleComplete::masteryPinTier), f("division", &TournamentHoleComplete::division);
    f("finalShotIndex", &TournamentHoleComplete::finalShotIndex);
}
void TournamentHoleCompleteContinue::describe(Fields<TournamentHoleCompleteContinue>& f) {
    ReplayGameAction::describe(f);
    f("leaderboard", &TournamentHoleCompleteContinue::leaderboard), f("entry", &TournamentHoleCompleteContinue::entry);
}

// Both tell where on the round something ended.
template <class T>
static void describePlace(Fields<T>& f) {
    // The two actions have the same three members but no common base that declares them, so the
    // members are reached through T.
    ReplayGameAction::describe(f);
    f("holeIndex", &T::holeIndex), f("finalShotIndex", &T::finalShotIndex), f("holeAttempt", &T::holeAttempt);
}
void TournamentPracticeHoleComplete::describe(Fields<TournamentPracticeHoleComplete>& f) { describePlace(f); }
void TournamentRestartHole::describe(Fields<TournamentRestartHole>& f) { describePlace(f); }

void BattlePointsUpdate::describe(Fields<BattlePointsUpdate>& f) {
    ReplayGameAction::describe(f);
    f("targetStagePoints", &BattlePointsUpdate::targetStagePoints), f("stagePoints", &BattlePointsUpdate::stagePoints);
}
void BattleShowTimer::describe(Fields<BattleShowTimer>& f) {
    ReplayGameAction::describe(f);
    // Both are time types, an Instant and a Duration, while BattleStageIntroSetData gives its
    // secondsPerRound as a plain whole number.
    f("stageEndTime", &BattleShowTimer::stageEndTime), f("stageDuration", &BattleShowTimer::stageDuration);
}
void BattleStageIntroSetData::describe(Fields<BattleStageIntroSetData>& f) {
    ReplayGameAction::describe(f);
    f("stage", &BattleStageIntroSetData::stage), f("secondsPerRound", &BattleStageIntroSetData::secondsPerRound);
    f("cutLine", &BattleStageIntroSetData::cutLine), f("finalStage", &BattleStageIntroSetData::finalStage);
}

}
