#include "core/AnalyticsServiceApi.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "play/ui/GolfTextUtil.h"

// What analytics and the support are told of a round. Their names and values are looked for by others.
namespace Game {

static std::string without(std::string text, std::initializer_list<std::string_view> parts) {
    for (std::string_view part : parts)
        for (std::size_t at; (at = text.find(part)) != std::string::npos;) text.erase(at, part.size());
    return text;
}

void TournamentGameModeController::logFailure(Promise<> sent, std::string what) {
    sent.catchError(this, [this, what = std::move(what)](const Failure& failure) {
        saveServerPromiseFailureToEventLog(what + " Failure: " + failure.message(), true);
    });
}

// --- analytics

void TournamentGameModeController::tellStartOfHole() {
    const auto& settings = *GolfGameSettings::instance();
    AnalyticsUtils::post(
        "start-hole",
        {{"MODE", getFriendlyName()},
         {"MATCH_ID", match().matchInfo->id},
         {"IS_BOT", "false"},
         {"COURSE", settings.currentCourseAssetName},
         {"HOLE", settings.currentHoleNumber},
         {"PAR", settings.currentHolePar},
         {"TEE", settings.startingTee},
         {"PIN", settings.startingPin},
         {"WIND_SPEED", wind ? wind->speed : 0.0f},
         {"EVENT_HOLE", match().lastHoleStartedEvent ? match().lastHoleStartedEvent->holeIndex : 0},
         {"HOLES_COMPLETED", match().lastHoleCompleteEvent ? match().lastHoleCompleteEvent->holeIndex : 0}});
}

// The next shot begins where this one ended, in a word that has lost its small parts wherever they stand.
void TournamentGameModeController::tellEndOfShot() {
    const Ball& ball = *golfer->ball;
    const bool isIn = ball.shotResultsData->isBallInCup;
    const HoleResult result = determineHoleResult(shotNumber);
    const std::string lie = without(isIn ? GolfTextUtil::getHoleResultLocalizationString(result)
                                         : GolfTextUtil::getLieLocalizationString(ball, result, shotNumber - 1, false),
                                    {"message.", "hole.result."});
    const auto entry = tournamentService->getActiveUserTournamentEntry(tournamentInfo->id);
    Json::Object told{{"SHOT_NUM", shotNumber},
                      {"EVENT_HOLE", currentHoleIndex + 1},
                      {"HOLE", GolfGameSettings::instance()->currentHoleNumber},
                      {"LIE_END", isIn ? "in-cup" : lie},
                      {"LIE_START", lieStart},
                      {"TIEBREAKER_POINTS", tieBreakerScore},
                      {"TOURNAMENT_ID", tournamentInfo->id},
                      {"TOURNAMENT_INSTANCE_ID", entry ? entry->tournamentInstanceId : "unknown"},
                      {"EVENT_DIFFICULTY", enumText(division().divisionType)},
                      {"PRACTICE_MODE", isPractising},
                      {"EVENT_NAME", tournamentInfo->config->name}};
    if (isIn) told["HOLE_SCORE"] = lie;
    sendAnalyticsEndOfShotData(match().matchInfo->id, told);
    lieStart = isIn ? "tee" : without(lie, {"on", "in", "reg", "-"});
    tieBreakerScore = 0;
}

void TournamentGameModeController::tellEnd(bool isTimedOut) {
    const auto entry = tournamentService->getUserTournamentEntry(tournamentInfo->id);
    if (!entry) return;
    const TournamentConfigItem& config = *tournamentInfo->config;
    const auto cost = tournamentInfo->getEntryCost(division());
    const int replays = entry->getStageReplays(match().stageIndex);
    int score = 0;
    if (const auto* card = match().matchScorecard ? match().matchScorecard->playerScorecards.get(match().localUserId)
                                                  : nullptr) {
        const int next = match().matchScorecard->getCurrentHoleIndex(match().localUserId);
        score = card->getTotalStrokes() - stage().getParOfHoles(next < 0 ? stage().numHoles() : next);
    }
    auto format = [](Duration duration) { return TimeUtilFormatter::timeRemainingFormatShort(duration); };
    AnalyticsUtils::post("tournament",
                         {{"MODE", getFriendlyName()},
                          {"CONTEXT", "tournament_score_posted"},
                          {"TOURNAMENT_ID", tournamentInfo->id},
                          {"TOURNAMENT_INSTANCE_ID", entry->tournamentInstanceId},
                          {"TOTAL_EVENT_TIME", format(config.getEndTime() - config.getStartTime())},
                          {"TIME_REMAINING", format(config.getEndTime() - TimeUtil::gameTimeNow())},
                          {"PLAYER_TIMED_OUT", isTimedOut},
                          {"EVENT_DIFFICULTY", enumText(division().divisionType)},
                          {"COST_VC", cost ? int(cost->price) : 0},
                          {"CURRENCY", enumText(cost ? cost->currency : CurrencyType())},
                          {"PLAY_NUMBER", replays + 1},
                          {"REPLAYS_LEFT", division().maxReplays - replays},
                          {"PLAYER_SCORE", score},
                          {"TIEBREAKER_SCORE", tieBreakerScore},
                          {"TOTAL_STAGES", int(config.stages.size())},
                          {"CURRENT_STAGE", match().stageIndex}});
}

std::string TournamentGameModeController::getFriendlyName() const {
    return isVipTournament() ? "vip-tournament" : HoleGameMode::getFriendlyName();
}

// --- for the support

static std::string lineOf(const std::string& prefix, const MatchEvent& event) {
    std::string kind = "Unhandled match event type", details;
    auto number = [](const char* name, int value) { return std::string(name) + "=" + std::to_string(value); };
    if (dynamic_cast<const MatchStartedEvent*>(&event)) {
        kind = "MatchStartedEvent", details = "matchId=" + event.matchId;
    } else if (dynamic_cast<const MatchCompleteEvent*>(&event)) {
        kind = "MatchCompleteEvent", details = "matchId=" + event.matchId;
    } else if (auto* shot = dynamic_cast<const ShotEvent*>(&event)) {
        details = number("holeIndex", shot->holeIndex) + " " + number("shotIndex", shot->shotIndex);
        if (auto* begun = dynamic_cast<const ShotInputStartedEvent*>(shot))
            kind = "ShotInputStartedEvent", details += " startTime=" + toText(begun->timerStartTime);
        else if (auto* counted = dynamic_cast<const ShotInputCompleteEvent*>(shot))
            kind = "ShotInputCompleteEvent", details += std::string(" received=") + (counted->receivedShot ? "True" : "False");
        else
            kind = "ShotTimerStartedEvent";
    } else if (auto* hole = dynamic_cast<const HoleEvent*>(&event)) {
        kind = dynamic_cast<const HoleStartedEvent*>(hole) ? "HoleStartedEvent" : "HoleCompleteEvent";
        details = number("holeIndex", hole->holeIndex);
    }
    return prefix + " " + toText(event.timestamp) + ": " + kind + " " + details + "\n";
}

// What still waits, then the match's events and what the mode made of them, in the order of their times.
std::string TournamentGameModeController::getDebuggingInfo() const {
    std::string dump = "Mode = " + text() + " Time = " + toText(TimeUtil::now()) + "\nAwaits " +
                       std::string(enumText(awaited)) + "\nQueued Match Events -------\n";
    for (auto& event : matchEvents) dump += lineOf("queuedMatchEvent", *event);
    std::vector<std::pair<Instant, std::string>> lines;
    for (auto& event : receivedMatchEvents) lines.emplace_back(event->timestamp, lineOf("matchEvent", *event));
    for (auto& item : getEventItems()) lines.emplace_back(item.timeStamp, "modeEvent " + item.text() + "\n");
    std::ranges::stable_sort(lines, {}, &std::pair<Instant, std::string>::first);
    dump += "Event Log -------\n";
    for (auto& [time, line] : lines) dump += line;
    return dump;
}

}
