#include "core/AnalyticsServiceApi.h"
#include "core/time/TimeUtil.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/h2h/match/MatchStates.h"
#include "account/UserServiceApi.h"
#include "models/User.h"
#include "play/computer/CPUGolferController.h"
#include "play/ui/GolfTextUtil.h"

// What analytics and the support are told of a match. Their names and values are looked for by others.
namespace Game {

static Json::Object courseParameters() {
    const auto& settings = *GolfGameSettings::instance();
    return {{"COURSE", settings.currentCourseAssetName}, {"HOLE", settings.currentHoleNumber},
            {"PAR", settings.currentHolePar},            {"TEE", settings.startingTee},
            {"PIN", settings.startingPin}};
}
static Json::Object joined(Json::Object one, const Json::Object& other) {
    for (auto& [key, value] : other) one[key] = value;
    return one;
}
static std::string without(std::string text, std::initializer_list<std::string_view> parts) {
    for (std::string_view part : parts)
        for (std::size_t at; (at = text.find(part)) != std::string::npos;) text.erase(at, part.size());
    return text;
}

void H2HSimultaneousGameModeController::logFailure(Promise<> sent, std::string what) {
    sent.catchError(this, [this, what = std::move(what)](const Failure& failure) {
        saveServerPromiseFailureToEventLog(what + " Failure: " + failure.message(), true);
    });
}

// --- a hole and its shots

void H2HSimultaneousGameModeController::tellStartOfHole() {
    const bool isTieBreaker = facts.currentHoleIndex > 0;
    Json::Object told = joined(courseParameters(), {{"MODE", getFriendlyName()},
                                                    {"MATCH_ID", session().matchInfo->id},
                                                    {"WIND_SPEED", getWindForShot().speed},
                                                    {"CPU_SIM_TIME", computer ? computer->secondsThought() : 0.0}});
    if (!isTieBreaker) told["FRIEND"] = session().isFriendMatch();
    if (!computer) {
        told["BOT_OPPONENT"] = "false";
        told["LOCAL_ID"] = session().localUserId, told["OPPONENT_ID"] = session().opponentUserId;
        return AnalyticsUtils::post("start-hole", told);
    }
    told["IS_BOT"] = "true";
    const auto* player = session().matchInfo->getPlayer(session().opponentUserId);
    const MatchBotConfig plan = player && player->botConfig ? *player->botConfig : MatchBotConfig();
    if (!isTieBreaker) {
        told["CPU_ACTUAL_NUM_SHOTS"] = computer->shots().empty() ? -1 : int(computer->shots().size());
        told["CPU_REQUESTED_SHOTS"] = plan.targetShotCount;
        return AnalyticsUtils::post("start-hole", told);
    }
    told["CPU_MIN_DISTANCE"] = plan.targetTieBreakerDistanceMin;
    told["CPU_MAX_DISTANCE"] = plan.targetTieBreakerDistanceMax;
    const Vec3& cup = golfer->ball->holePosition;
    told["CPU_ACTUAL_DISTANCE"] =
        computer->shots().empty() ? -1.0f : glm::distance(computer->shots()[0].shotResultsData->stopPosition, cup);
    AnalyticsUtils::post("start-tiebreaker", told);
}

void H2HSimultaneousGameModeController::tellEndOfShot() {
    const Ball& ball = *golfer->ball;
    const int strokes = strokesOf(Side::user);
    const bool isIn = ball.shotResultsData->isBallInCup, isTieBreaker = facts.currentHoleIndex > 0;
    lieStart = ball.shotSetupData && ball.shotSetupData->IsTeeShot ? "tee" : without(lieEnd, {"on", "in", "reg", "-"});
    lieEnd = lieStart;
    if (ball.shotSetupData) {
        const HoleResult result = determineHoleResult(strokes);
        lieEnd = without(isIn ? GolfTextUtil::getHoleResultLocalizationString(result)
                              : GolfTextUtil::getLieLocalizationString(ball, result, strokes - 1, isTieBreaker),
                         {"message.", "hole.result."});
    }
    Json::Object told{{"IS_TIEBREAKER", isTieBreaker},
                      {"SHOT_NUM", strokes},
                      {"HOLE", GolfGameSettings::instance()->currentHoleNumber},
                      {"LIE_START", lieStart},
                      {"LIE_END", isIn ? "in-cup" : lieEnd},
                      {"EVENT_NAME", session().h2hConfig ? "match.tour." + std::to_string(session().h2hConfig->tour)
                                                         : std::string("Unknown")}};
    if (isIn) told["HOLE_SCORE"] = lieEnd;
    sendAnalyticsEndOfShotData(session().matchInfo->id, told);
}

void H2HSimultaneousGameModeController::tellTie() {
    const int played = std::max(0, facts.currentHoleIndex - 1);
    AnalyticsUtils::post("regulation-results",
                         joined(courseParameters(), {{"BOT_OPPONENT", computer != nullptr},
                                                     {"MODE", getFriendlyName()},
                                                     {"PLAYER_STROKES", side(Side::user).strokes[std::size_t(played)]},
                                                     {"OPPONENT_STROKES", side(Side::opponent).strokes[std::size_t(played)]},
                                                     {"PLAYER_RESULT", "tied"},
                                                     {"FRIEND", session().isFriendMatch()}}));
}

// --- the end

std::string H2HSimultaneousGameModeController::matchResult() const {
    if (session().didLocalUserWinMatch()) return "win";
    return session().forfeitUserId.empty() ? "lose" : "forfeit";
}

void H2HSimultaneousGameModeController::tellRematch() {
    const auto* opponent = session().matchInfo->getPlayer(session().opponentUserId);
    const auto player = getService<UserServiceApi>().getUser();
    AnalyticsUtils::post("rematch",
                         {{"MODE", "h2h_challenge"},
                          {"OPPONENT_ID", session().opponentUserId},
                          {"PLAYER_TROPHIES", player && player->h2hUserData ? player->h2hUserData->getTotalTrophies() : 0},
                          {"OPPONENT_TROPHIES", opponent ? opponent->getTotalTrophies() : 0},
                          {"IN_TUTORIAL", session().isInTutorial},
                          {"MATCH_RESULTS", matchResult()}});
}

void H2HSimultaneousGameModeController::tellLeaving() {
    constexpr int matchesToTell = 10;
    const auto player = getService<UserServiceApi>().getUser();
    if (!player || !player->h2hUserData) return;
    const auto& data = *player->h2hUserData;
    const bool hasWon = session().didLocalUserWinMatch();
    const int change = std::abs(data.getTotalTrophies() - start.trophies);
    const int stake = session().h2hConfig ? int(session().isFriendMatch() ? session().h2hConfig->friendChallengeCoinCost
                                                                          : session().h2hConfig->coinCost)
                                          : 0;
    AnalyticsUtils::post("exit-h2h", joined(courseParameters(),
                                            {{"WHAT", "leave"},
                                             {"MODE", getFriendlyName()},
                                             {"MATCH_DURATION", toSeconds(TimeUtil::gameTimeNow() - start.time)},
                                             {"REGULATION_STROKES", strokesOf(Side::user)},
                                             {"TROPHIES_WON", hasWon ? change : 0},
                                             {"TROPHIES_LOST", hasWon ? 0 : change},
                                             {"COINS_WON", hasWon ? stake : 0},
                                             {"COINS_LOST", hasWon ? 0 : stake},
                                             {"PINS_WON", std::max(0, player->numberOfPinsEarned - start.pins)},
                                             {"TOUR_LEVEL", session().h2hConfig ? session().h2hConfig->tour : 0},
                                             {"IN_TUTORIAL", session().isInTutorial},
                                             {"MATCH_RESULTS", matchResult()},
                                             {"BOT_OPPONENT", computer != nullptr},
                                             {"FRIEND", session().isFriendMatch()}}));
    if (data.getTotalWins() + data.getTotalLosses() == matchesToTell) AnalyticsUtils::post("exit-h2h-10");
}

void H2HSimultaneousGameModeController::tellThought(const ComputerOpponent::Report& report) {
    const bool isTieBreaker = report.holeIndex > 0;
    Json::Object told = joined(courseParameters(), {{"MODE", getFriendlyName()}, {"CPU_SIM_TIME", report.seconds}});
    if (isTieBreaker)
        told["CPU_SHOT_DISTANCE"] =
            report.shots.empty()
                ? -1.0f
                : glm::distance(report.shots[0].shotResultsData->stopPosition, golfer->ball->holePosition);
    else
        told["CPU_SHOT_COUNT"] = int(report.shots.size());
    AnalyticsUtils::post(report.isSuccess ? "cpu-sim-success" : "cpu-sim-failure", told);
    if (!report.isSuccess) tellDiagnostics(std::string("CPU Sim Failure - ") + (isTieBreaker ? "DISTANCE" : "SCORE"));
}

// --- for the support

void H2HSimultaneousGameModeController::tellDiagnostics(const std::string& reason) {
    AnalyticsUtils::post("h2h-match-diagnostics",
                         joined(courseParameters(), {{"REASON", reason},
                                                     {"LOCAL_ID", session().localUserId},
                                                     {"OPPONENT_ID", session().opponentUserId},
                                                     {"MATCH_ID", session().matchInfo->id},
                                                     {"SHOT_INDEX", facts.currentShotIndex},
                                                     {"HOLE_INDEX", facts.currentHoleIndex},
                                                     {"DIAG1", modeTimeline},
                                                     {"DIAG2", modeTimelineInt}}));
}

static std::string kindOf(const MatchEvent& event) {
    if (dynamic_cast<const ShotInputStartedEvent*>(&event)) return "ShotInputStartedEvent";
    if (dynamic_cast<const ShotTimerStartedEvent*>(&event)) return "ShotTimerStartedEvent";
    if (dynamic_cast<const ShotInputCompleteEvent*>(&event)) return "ShotInputCompleteEvent";
    if (dynamic_cast<const HoleStartedEvent*>(&event)) return "HoleStartedEvent";
    if (dynamic_cast<const HoleCompleteEvent*>(&event)) return "HoleCompleteEvent";
    if (dynamic_cast<const MatchStartedEvent*>(&event)) return "MatchStartedEvent";
    return dynamic_cast<const MatchCompleteEvent*>(&event) ? "MatchCompleteEvent" : "other";
}

// The match's events and what the mode made of them, in the order of their times.
std::string H2HSimultaneousGameModeController::getDebuggingInfo() const {
    if (!facts.session) return {};
    std::string dump = text() + "\ncurrentModeState: " + std::string(enumText(currentModeState)) + "\nlocalPlayer H/S[" +
                       std::to_string(facts.currentHoleIndex) + "/" + std::to_string(facts.currentShotIndex) +
                       "] userId=" + session().localUserId + "\nopponentPlayer H[" + std::to_string(opponentHoleIndex()) +
                       "] userId=" + session().opponentUserId + "\n";
    std::vector<std::pair<Instant, std::string>> lines;
    for (auto& item : getEventItems()) lines.emplace_back(item.timeStamp, "local   : " + item.eventData);
    for (auto& event : session().receivedMatchEvents()) {
        if (!event) continue;
        std::string line = "received: " + kindOf(*event);
        if (auto* shot = dynamic_cast<const ShotEvent*>(event.get()))
            line += " ShotIndex=" + std::to_string(shot->shotIndex) + " Player=" + session().getPlayerDebugType(shot->userId);
        else if (auto* hole = dynamic_cast<const HoleEvent*>(event.get()))
            line += " HoleIndex=" + std::to_string(hole->holeIndex);
        lines.emplace_back(event->timestamp, line);
    }
    std::ranges::stable_sort(lines, {}, &std::pair<Instant, std::string>::first);
    for (auto& [time, line] : lines) dump += toText(time) + ": " + line + "\n";
    return dump;
}

}
