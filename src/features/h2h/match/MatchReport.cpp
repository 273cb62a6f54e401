#include "features/h2h/match/MatchReport.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/matches/MatchAnalytics.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/User.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/ShotLies.h"

namespace Game {

using MatchAnalytics::joined;

static std::size_t bagsOf(const User& player) {
    return player.mysteryBoxUserData ? player.mysteryBoxUserData->entries.size() : 0;
}

MatchReport::MatchReport(H2HMatchSessionPointer session, std::string mode)
    : match(std::move(session)), mode(std::move(mode)), start(TimeUtil::gameTimeNow()) {
    const auto player = getService<UserServiceApi>().getUser();
    if (!player) return;
    trophiesBefore = player->h2hUserData ? player->h2hUserData->getTotalTrophies() : 0;
    pinsBefore = player->numberOfPinsEarned;
    bagsBefore = bagsOf(*player);
}

// --- a hole and its shots

// His name is known since the search, so this is told at once.
static void postWithName(const char* name, Json::Object told, const std::string& opponentId) {
    getService<SocialUserServiceApi>()
        .getSocialUserInfo(opponentId)
        .catchError(detached([](const Failure&) { return SocialUserInfo(); }))
        .then(detached([name, told = std::move(told)](const SocialUserInfo& info) mutable {
            told["OPPONENT_NAME"] = info.name;
            AnalyticsUtils::post(name, told);
        }));
}

void MatchReport::startOfHole(int holeIndex, const Wind& wind, const Ball& ball, const ComputerOpponent* computer) const {
    const bool isTieBreaker = holeIndex > 0;
    Json::Object told = MatchAnalytics::startOfHole(*match, mode, wind);
    told["CPU_SIM_TIME"] = computer ? computer->secondsThought() : 0.0;
    if (!isTieBreaker) told["FRIEND"] = match->isFriendMatch();
    told["IS_BOT"] = told["BOT_OPPONENT"] = computer ? "true" : "false";
    told["LOCAL_ID"] = match->localUserId, told["OPPONENT_ID"] = match->opponentUserId;
    if (!computer) return postWithName("start-hole", told, match->opponentUserId);
    const auto& shots = computer->shots();
    const auto* player = match->matchInfo->getPlayer(match->opponentUserId);
    const MatchBotConfig plan = player && player->botConfig ? *player->botConfig : MatchBotConfig();
    if (!isTieBreaker) {
        told["CPU_ACTUAL_NUM_SHOTS"] = shots.empty() ? -1 : int(shots.size());
        told["CPU_REQUESTED_SHOTS"] = plan.targetShotCount;
        return postWithName("start-hole", told, match->opponentUserId);
    }
    told["CPU_MIN_DISTANCE"] = plan.targetTieBreakerDistanceMin;
    told["CPU_MAX_DISTANCE"] = plan.targetTieBreakerDistanceMax;
    told["CPU_ACTUAL_DISTANCE"] =
        shots.empty() ? -1.0f : glm::distance(shots[0].shotResultsData->stopPosition, ball.holePosition);
    postWithName("start-tiebreaker", told, match->opponentUserId);
}

Json::Object MatchReport::endOfShot(int holeIndex, const Ball& ball, int strokes) {
    const bool isIn = ball.shotResultsData->isBallInCup, isTieBreaker = holeIndex > 0;
    const std::string lieStart =
        ball.shotSetupData && ball.shotSetupData->IsTeeShot ? "tee" : ShotLies::asStart(lieEnd);
    lieEnd = ball.shotSetupData ? MatchAnalytics::lieOf(ball, strokes, isTieBreaker) : lieStart;
    Json::Object told{{"IS_TIEBREAKER", isTieBreaker},
                      {"SHOT_NUM", strokes},
                      {"HOLE", GolfGameSettings::instance()->currentHoleNumber},
                      {"LIE_START", lieStart},
                      {"LIE_END", isIn ? "in-cup" : lieEnd},
                      {"EVENT_NAME", match->h2hConfig ? "match.tour." + std::to_string(match->h2hConfig->tour)
                                                      : std::string("Unknown")}};
    if (isIn) told["HOLE_SCORE"] = lieEnd;
    return told;
}

void MatchReport::tie(const MatchSides& sides, int playedHoleIndex) const {
    AnalyticsUtils::post("regulation-results",
                         joined(MatchAnalytics::hole(),
                                {{"BOT_OPPONENT", match->isOpponentABot},
                                 {"MODE", mode},
                                 {"PLAYER_STROKES", sides.user.strokes[std::size_t(playedHoleIndex)]},
                                 {"OPPONENT_STROKES", sides.opponent.strokes[std::size_t(playedHoleIndex)]},
                                 {"PLAYER_RESULT", "tied"},
                                 {"FRIEND", match->isFriendMatch()}}));
}

// --- the end

std::string MatchReport::result() const {
    if (match->didLocalUserWinMatch()) return "win";
    return match->forfeitUserId().empty() ? "lose" : "forfeit";
}

void MatchReport::rematch() const {
    const auto* opponent = match->matchInfo->getPlayer(match->opponentUserId);
    const auto player = getService<UserServiceApi>().getUser();
    AnalyticsUtils::post("rematch",
                         {{"MODE", "h2h_challenge"},
                          {"OPPONENT_ID", match->opponentUserId},
                          {"PLAYER_TROPHIES", player && player->h2hUserData ? player->h2hUserData->getTotalTrophies() : 0},
                          {"OPPONENT_TROPHIES", opponent ? opponent->getTotalTrophies() : 0},
                          {"IN_TUTORIAL", match->isInTutorial},
                          {"MATCH_RESULTS", result()}});
}

void MatchReport::leaving(int strokes) const {
    constexpr int matchesToTell = 10;
    const auto player = getService<UserServiceApi>().getUser();
    if (!player || !player->h2hUserData) return;
    const auto& data = *player->h2hUserData;
    const bool hasWon = match->didLocalUserWinMatch();
    const int change = std::abs(data.getTotalTrophies() - trophiesBefore);
    const auto& tour = match->h2hConfig;
    const int stake = tour ? int(match->isFriendMatch() ? tour->friendChallengeCoinCost : tour->coinCost) : 0;
    Json::Object told =
        joined(MatchAnalytics::hole(), {{"WHAT", "leave"},
                                        {"MODE", mode},
                                        {"MATCH_DURATION", toSeconds(TimeUtil::gameTimeNow() - start)},
                                        {"REGULATION_STROKES", strokes},
                                        {"TROPHIES_WON", hasWon ? change : 0},
                                        {"TROPHIES_LOST", hasWon ? 0 : change},
                                        {"COINS_WON", hasWon ? stake : 0},
                                        {"COINS_LOST", hasWon ? 0 : stake},
                                        {"PINS_WON", std::max(0, player->numberOfPinsEarned - pinsBefore)},
                                        {"BAG_EARNED", bagsOf(*player) > bagsBefore},
                                        {"TOUR_LEVEL", tour ? tour->tour : 0},
                                        {"PLAYER_DIVISION", AnalyticsUtils::getPlayerCurrentDivision()},
                                        {"IN_TUTORIAL", match->isInTutorial},
                                        {"MATCH_RESULTS", result()},
                                        {"BOT_OPPONENT", match->isOpponentABot},
                                        {"FRIEND", match->isFriendMatch()}});
    const MatchCourseInfo& played = match->matchInfo->matchCourseInfo;
    for (int i = 0; i < std::min(int(played.holes.size()), match->isInTieBreaker() ? 2 : 1); ++i) {
        const std::string part = i == 0 ? "REGULATION" : "TIEBREAKER";
        told[part + "_COURSE"] = i == 0 ? played.course : played.tieBreakerCourse;
        told[part + "_HOLE"] = played.holes[std::size_t(i)].hole;
        told[part + "_DURATION"] = MatchAnalytics::durationOf(*match, i);
    }
    MatchAnalytics::postWithDivision("exit-h2h", told, match->isOpponentABot ? "" : match->opponentUserId);
    if (data.getTotalWins() + data.getTotalLosses() == matchesToTell) AnalyticsUtils::post("exit-h2h-10");
}

// --- for the support

void MatchReport::thought(const ComputerOpponent::Report& thought, const Vec3& cup) const {
    Json::Object told = joined(MatchAnalytics::hole(), {{"MODE", mode}, {"CPU_SIM_TIME", thought.seconds}});
    const auto& shots = thought.shots;
    if (thought.holeIndex > 0)
        told["CPU_SHOT_DISTANCE"] = shots.empty() ? -1.0f : glm::distance(shots[0].shotResultsData->stopPosition, cup);
    else
        told["CPU_SHOT_COUNT"] = int(shots.size());
    AnalyticsUtils::post(thought.isSuccess ? "cpu-sim-success" : "cpu-sim-failure", told);
}

void MatchReport::enter(std::string_view state, int number) {
    timeline += std::string(state) + ",";
    timelineInt += std::to_string(number) + ",";
}

void MatchReport::diagnostics(const std::string& reason, int holeIndex, int shotIndex) const {
    AnalyticsUtils::post("h2h-match-diagnostics", joined(MatchAnalytics::hole(), {{"REASON", reason},
                                                                                  {"LOCAL_ID", match->localUserId},
                                                                                  {"OPPONENT_ID", match->opponentUserId},
                                                                                  {"MATCH_ID", match->matchInfo->id},
                                                                                  {"SHOT_INDEX", shotIndex},
                                                                                  {"HOLE_INDEX", holeIndex},
                                                                                  {"DIAG1", timeline},
                                                                                  {"DIAG2", timelineInt}}));
}

}
