/*
 * Gathers what analytics are told at the start of a hole, after a shot and at the end of a round.
 * startOfHole and end post their values themselves, while endOfShot hands them back to its caller.
 * Between shots the report remembers lieStart and tieBreakerScore. endOfShot reads both and then
 * changes them, so it has to be called once for each shot, in order, after the score has been set.
 */
#include "features/tournaments/round/RoundReport.h"

#include "analytics/AnalyticsUtils.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/matches/MatchAnalytics.h"
#include "physics/ball/Ball.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/ShotAnalytics.h"

namespace Game {

void RoundReport::startOfHole(const std::string& mode, const Wind& wind) const {
    // Either event can be missing from the log, and its value is then told as 0.
    const auto& started = match->log.lastHoleStartedEvent();
    const auto& complete = match->log.lastHoleCompleteEvent();
    AnalyticsUtils::post("start-hole",
                         MatchAnalytics::joined(MatchAnalytics::startOfHole(*match, mode, wind),
                                                {{"IS_BOT", "false"},
                                                 {"EVENT_HOLE", started ? started->holeIndex : 0},
                                                 {"HOLES_COMPLETED", complete ? complete->holeIndex : 0}}));
}

// The next shot begins where this one ended.
Json::Object RoundReport::endOfShot(const Ball& ball, int strokes, int holeIndex, bool isPractice) {
    // A holed ball changes three things: LIE_END becomes "in-cup", the text from lieOf goes out as
    // HOLE_SCORE instead, and the next shot starts from the tee.
    const bool isIn = ball.shotResultsData->isBallInCup;
    const std::string lie = MatchAnalytics::lieOf(ball, strokes, false);
    const auto entry = getService<TournamentServiceApi>().getActiveUserTournamentEntry(tournament->id);
    Json::Object told{{"SHOT_NUM", strokes},
                      {"EVENT_HOLE", holeIndex + 1},
                      {"HOLE", GolfGameSettings::instance()->currentHoleNumber},
                      {"LIE_END", isIn ? "in-cup" : lie},
                      {"LIE_START", lieStart},
                      {"TIEBREAKER_POINTS", tieBreakerScore},
                      {"TOURNAMENT_ID", tournament->id},
                      {"TOURNAMENT_INSTANCE_ID", entry ? entry->tournamentInstanceId : "unknown"},
                      {"EVENT_DIFFICULTY", enumText(match->division->divisionType)},
                      {"PRACTICE_MODE", isPractice},
                      {"EVENT_NAME", tournament->config->name}};
    if (isIn) told["HOLE_SCORE"] = lie;
    lieStart = isIn ? "tee" : ShotLies::asStart(lie);
    // Cleared only after it has been told. The mode sets it just for shots that score, so without
    // this the next shot would report the same points again.
    tieBreakerScore = 0;
    return told;
}

void RoundReport::end(const std::string& mode, bool isTimedOut) const {
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(tournament->id);
    // Without an entry there is no instance or replay count to tell, so nothing is posted.
    if (!entry) return;
    const TournamentConfigItem& config = *tournament->config;
    const auto& division = *match->division;
    const auto& stage = division.stages.at(std::size_t(match->stageIndex));
    const auto cost = tournament->getEntryCost(division);
    const int replays = entry->getStageReplays(match->stageIndex);
    // Stays 0 if there is no card, or none for this player.
    int score = 0;
    const auto& card = match->log.scorecard;
    if (const auto* own = card ? card->playerScorecards.get(match->localUserId) : nullptr) {
        const int next = card->getCurrentHoleIndex(match->localUserId);
        // Strokes against the par of the holes played so far: 11 strokes on holes with a par of 12
        // give -1. A negative next means that no hole is left to play, so the par of the whole
        // stage counts.
        score = own->getTotalStrokes() - stage.getParOfHoles(next < 0 ? stage.numHoles() : next);
    }
    auto format = [](Duration duration) { return TimeUtilFormatter::timeRemainingFormatShort(duration); };
    // The first play has no replays behind it, so it is number 1. With one replay of three used,
    // PLAY_NUMBER is 2 and REPLAYS_LEFT is 2. An event without an entry cost tells a price of 0
    // and the default currency.
    AnalyticsUtils::post("tournament", {{"MODE", mode},
                                        {"CONTEXT", "tournament_score_posted"},
                                        {"TOURNAMENT_ID", tournament->id},
                                        {"TOURNAMENT_INSTANCE_ID", entry->tournamentInstanceId},
                                        {"TOTAL_EVENT_TIME", format(config.getEndTime() - config.getStartTime())},
                                        {"TIME_REMAINING", format(config.getEndTime() - TimeUtil::gameTimeNow())},
                                        {"PLAYER_TIMED_OUT", isTimedOut},
                                        {"EVENT_DIFFICULTY", enumText(division.divisionType)},
                                        {"PLAYER_DIVISION_NAME", AnalyticsUtils::getPlayerCurrentDivisionName()},
                                        {"PLAYER_DIVISION", AnalyticsUtils::getPlayerCurrentDivision()},
                                        {"COST_VC", cost ? int(cost->price) : 0},
                                        {"CURRENCY", enumText(cost ? cost->currency : CurrencyType())},
                                        {"PLAY_NUMBER", replays + 1},
                                        {"REPLAYS_LEFT", division.maxReplays - replays},
                                        {"PLAYER_SCORE", score},
                                        {"TIEBREAKER_SCORE", tieBreakerScore},
                                        {"TOTAL_STAGES", int(config.stages.size())},
                                        {"CURRENT_STAGE", match->stageIndex}});
}

}
