/*
 * Turns the state of a battle session into analytics events. Three of the methods post their event
 * themselves, while endOfShot only returns the fields and leaves the sending to its caller. The
 * battle pointer must be set before any of them runs, since each one dereferences it. The results
 * of a stage and of the battle are read from the player's current row at the moment of the call.
 */
#include "features/battles/play/BattleReport.h"

#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "features/matches/MatchAnalytics.h"
#include "physics/ball/Ball.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

// The common part of the stage-results and end-battle events; each caller joins its own fields to
// it.
static Json::Object ofEvent(const BattleReport& report) {
    const BattleMatchSession& battle = *report.battle;
    return {{"MODE", report.mode},
            {"BATTLE_ID", battle.division.config->id},
            {"MATCH_ID", battle.matchInfo->id},
            {"EVENT_NAME", localizedText(battle.division.config->name)},
            {"LEVEL", enumText(battle.division->divisionType)},
            {"EVENT_DIFFICULTY", enumText(battle.division->divisionType)}};
}

void BattleReport::startOfStage(const Wind& wind) const {
    // The general fields for the start of a hole come from MatchAnalytics, so the battle's id is
    // joined on here.
    AnalyticsUtils::post("start-hole", MatchAnalytics::joined(MatchAnalytics::startOfHole(*battle, mode, wind),
                                                              {{"BATTLE_ID", battle->division.config->id}}));
}

Json::Object BattleReport::endOfShot(const Ball& ball, int strokes, int stage, int score, int inchesToCup) {
    return {{"SHOT_NUM", strokes},
            {"HOLE", GolfGameSettings::instance()->currentHoleNumber},
            {"LIE_END", MatchAnalytics::lieOf(ball, strokes, false)},
            {"LIE_START", std::exchange(lieStart, "tee")},
            {"SCORE", score},
            {"BATTLE_ID", battle->division.config->id},
            {"DISTANCE_TO_CUP", inchesToCup},
            {"STAGE", stage}};
}

void BattleReport::stageResults(int stage, std::string_view result) const {
    // There may be no row yet. Then the points go out as an empty value, which keeps them apart
    // from a real score of 0, and the place as -1, which also stands for a row without a rank.
    const auto row = battle->getCurrentStageLBEntry();
    AnalyticsUtils::post("stage-results",
                         MatchAnalytics::joined(ofEvent(*this), {{"POINTS", row ? Json(row->points) : Json()},
                                                                 {"PLACE", row ? row->rank.value_or(-1) : -1},
                                                                 {"RESULT", result},
                                                                 {"STAGE_NUMBER", stage + 1}}));
}

// Whether the player is out is the caller's word and is not checked against the row. The stage is
// an index from 0: a player who is out in the second stage passes 1 and is reported with
// CURRENT_STAGE 2.
void BattleReport::end(int stage, bool isEliminated) const {
    const auto row = battle->getCurrentStageLBEntry();
    AnalyticsUtils::post("end-battle",
                         MatchAnalytics::joined(ofEvent(*this), {{"WHAT", "end"},
                                                                 {"ELIMINATED", isEliminated},
                                                                 {"SHOT_COUNT", row ? Json(row->shotCount) : Json()},
                                                                 {"RANK", row ? row->rank.value_or(-1) : -1},
                                                                 {"POINTS", row ? Json(row->points) : Json()},
                                                                 {"CURRENT_STAGE", stage + 1},
                                                                 {"FINAL_STAGE", battle->isLastStage(stage)}}));
}

}
