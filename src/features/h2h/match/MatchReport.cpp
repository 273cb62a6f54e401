/*
 * Turns the course of a match of two into analytics events, and into a trace for the support when
 * play breaks down. The constructor notes what the player owned at the start, and leaving()
 * compares that with what they own at the end, so a report has to be made before the match changes
 * the account. endOfShot() remembers where the ball came to lie. Both its next call and tie() read
 * this, so it has to run once for each shot, in order. enter() gathers the states that the mode
 * goes through, and diagnostics() sends them.
 */
#include "features/h2h/match/MatchReport.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "debug/DebugServiceApi.h"
#include "engine/text/PlainText.h"
#include "features/matches/MatchAnalytics.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/User.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/ShotAnalytics.h"

namespace Game {

using MatchAnalytics::joined;

// In the initializers, mode means the parameter, which hides the member of the same name. The
// start is kept in game time, and leaving() has to subtract it from the same clock, not from
// TimeUtil::now().
MatchReport::MatchReport(H2HMatchSessionPointer session, std::string mode)
    : match(std::move(session)), mode(std::move(mode)), start(TimeUtil::gameTimeNow()) {
    const User& user = player();
    trophiesBefore = user.h2hUserData->getTotalTrophies();
    pinsBefore = user.numberOfPinsEarned;
    // Only the ids are kept: leaving() finds the bag that was earned as the first one whose id
    // isn't among these.
    for (auto& bag : user.mysteryBoxUserData->entries) bagsBefore.insert(bag->id);
}

// --- a hole and its shots

// The opponent's name has been known since the search, so this is told at once.
static void postWithName(const char* name, Json::Object told, const std::string& opponentId) {
    // A failed lookup is turned into an empty SocialUserInfo before the event is posted, so the
    // event goes out all the same, only without a real name. The lambda owns the values as they
    // were at the call, and is mutable because it adds the name to them. It keeps just the pointer
    // to the event's name, so callers have to pass a literal or something that lives as long.
    getService<SocialUserServiceApi>()
        .getSocialUserInfo(opponentId)
        .catchError(detached([](const Failure&) { return SocialUserInfo(); }))
        .then(detached([name, told = std::move(told)](const SocialUserInfo& info) mutable {
            told["OPPONENT_NAME"] = info.name;
            AnalyticsUtils::post(name, told);
        }));
}

// Falls back to a default plan when the player isn't listed or has no bot configuration, so
// callers can read the targets without a check.
static MatchBotConfig planOf(const H2HMatchSession& match) {  // of the computer golfer
    const auto* player = match.matchInfo->getPlayer(match.opponentUserId);
    return player && player->botConfig ? *player->botConfig : MatchBotConfig();
}

// Against a person each hole is told as start-hole. Against the computer golfer a further hole
// becomes start-tiebreaker, with distances from the cup in place of numbers of strokes.
void MatchReport::startOfHole(int holeIndex, const Wind& wind, const Ball& ball) const {
    const bool isTieBreaker = holeIndex > 0;
    Json::Object told = MatchAnalytics::startOfHole(*match, mode, wind);
    told["CPU_SIM_TIME"] = computer ? computer->secondsThought() : 0.0;
    if (!isTieBreaker) told["FRIEND"] = match->isFriendMatch();
    // Sent as text here, while tie() and leaving() send BOT_OPPONENT as a boolean.
    told["IS_BOT"] = told["BOT_OPPONENT"] = computer ? "true" : "false";
    told["LOCAL_ID"] = match->localUserId, told["OPPONENT_ID"] = match->opponentUserId;
    if (!computer) return postWithName("start-hole", told, match->opponentUserId);
    const auto& shots = computer->shots();
    const MatchBotConfig plan = planOf(*match);
    if (!isTieBreaker) {
        // No shots are told as -1, which no real count can be.
        told["CPU_ACTUAL_NUM_SHOTS"] = shots.empty() ? -1 : int(shots.size());
        told["CPU_REQUESTED_SHOTS"] = plan.targetShotCount;
        return postWithName("start-hole", told, match->opponentUserId);
    }
    told["CPU_MIN_DISTANCE"] = plan.targetTieBreakerDistanceMin;
    told["CPU_MAX_DISTANCE"] = plan.targetTieBreakerDistanceMax;
    // On a tie-breaker the first shot alone counts, by how far from the cup it stopped. No
    // distance is negative, so -1 stands for no shot.
    told["CPU_ACTUAL_DISTANCE"] =
        shots.empty() ? -1.0f : glm::distance(shots[0].shotResultsData->stopPosition, ball.holePosition);
    postWithName("start-tiebreaker", told, match->opponentUserId);
}

// Each shot starts where the one before ended. If the first is hit from the tee, its start is told
// as tee, and its end goes into lieEnd; the second takes its start from there by
// ShotLies::asStart().
Json::Object MatchReport::endOfShot(int holeIndex, const Ball& ball, int strokes) {
    const bool isIn = ball.shotResultsData->isBallInCup, isTieBreaker = holeIndex > 0;
    const std::string lieStart =
        ball.shotSetupData && ball.shotSetupData->IsTeeShot ? "tee" : ShotLies::asStart(lieEnd);
    // Has to come after lieStart, which still needs the old value. Without setup data the shot is
    // taken to have ended where it began.
    lieEnd = ball.shotSetupData ? MatchAnalytics::lieOf(ball, strokes, isTieBreaker) : lieStart;
    Json::Object told{{"IS_TIEBREAKER", isTieBreaker},
                      {"SHOT_NUM", strokes},
                      {"HOLE", GolfGameSettings::instance()->currentHoleNumber},
                      {"LIE_START", lieStart},
                      {"LIE_END", isIn ? "in-cup" : lieEnd},
                      {"EVENT_NAME", match->eventName()}};
    // For a ball in the cup, LIE_END says in-cup, and the text that lieOf() gave goes out as the
    // score of the hole. It also stays in lieEnd, where tie() picks it up.
    if (isIn) told["HOLE_SCORE"] = lieEnd;
    return told;
}

// The hole that is shown is still the one that was tied.
void MatchReport::tie(const MatchSides& sides, int playedHoleIndex) const {
    // MatchPlay has already moved on to the new hole when it calls this, and so passes its index
    // less one: after a tie on hole 0 the present index is 1, and the strokes are read at 0. The
    // index must not be negative, as the cast to std::size_t would make it huge.
    const std::string forfeited = match->forfeitUserId();
    std::string score = MatchAnalytics::withCapital(lieEnd);
    if (!forfeited.empty()) score = forfeited == match->localUserId ? "Forfeit" : "Opponent Forfeit";
    const auto& events = match->log.events();
    // The duration runs from the first shot clock in the log, whichever player it belonged to, and
    // not from the start of the match. If no clock has started, it is told as -1.
    const auto firstClock = std::ranges::find_if(
        events, [](auto& event) { return dynamic_cast<const ShotTimerStartedEvent*>(event.get()); });
    AnalyticsUtils::post(
        "regulation-results",
        joined(MatchAnalytics::hole(),
               {{"BOT_OPPONENT", match->isOpponentABot},
                {"MODE", mode},
                {"PLAYER_SCORE", score},
                {"PLAYER_STROKES", sides.user.strokes[std::size_t(playedHoleIndex)]},
                {"OPPONENT_STROKES", sides.opponent.strokes[std::size_t(playedHoleIndex)]},
                {"PLAYER_RESULT", "tied"},
                {"FRIEND", match->isFriendMatch()},
                {"OPPONENT_FORFEIT", forfeited == match->opponentUserId},
                {"REGULATION_DURATION",
                 firstClock == events.end() ? -1.0 : toSeconds(TimeUtil::now() - (*firstClock)->timestamp)},
                {"EVENT_NAME", match->eventName()}}));
}

// --- the end

std::string MatchReport::result() const {
    // The win is asked for first, so a match won because the opponent gave up still counts as a
    // win. A forfeit is told only when the player hasn't won.
    if (match->didLocalUserWinMatch()) return "win";
    return match->forfeitUserId().empty() ? "lose" : "forfeit";
}

void MatchReport::rematch() const {
    // The opponent may be missing from the match's players; their trophies are then told as 0.
    const auto* opponent = match->matchInfo->getPlayer(match->opponentUserId);
    postWithName("rematch",
                 {{"MODE", "h2h_challenge"},
                  {"OPPONENT_ID", match->opponentUserId},
                  {"PLAYER_TROPHIES", player().h2hUserData->getTotalTrophies()},
                  {"OPPONENT_TROPHIES", opponent ? opponent->getTotalTrophies() : 0},
                  {"IN_TUTORIAL", match->isInTutorial},
                  {"MATCH_RESULTS", result()}},
                 match->opponentUserId);
}

void MatchReport::forfeit() const {
    postWithName("forfeit", {{"MODE", mode}, {"OPPONENT_ID", match->opponentUserId}}, match->opponentUserId);
}

void MatchReport::leaving(int strokes) const {
    constexpr int matchesToTell = 10;
    const User& user = player();
    const auto& data = *user.h2hUserData;
    const bool hasWon = match->didLocalUserWinMatch();
    // The size of the change has no sign; hasWon decides where it goes. From 120 trophies to 95
    // without a win, TROPHIES_LOST is 25 and TROPHIES_WON is 0.
    const int change = std::abs(data.getTotalTrophies() - trophiesBefore);
    const auto& bags = user.mysteryBoxUserData->entries;
    const auto newBag = std::ranges::find_if(bags, [this](auto& bag) { return !bagsBefore.contains(bag->id); });
    const auto& tour = match->h2hConfig;
    // The coins are told from the configured cost, not from a change in the account. With a stake
    // of 100, a win tells 100 won and 0 lost. Without a win it is 0 won and 100 lost, or 0 for
    // both if didMatchEndInTie() holds. Without a configuration the stake is 0.
    const int stake = tour ? int(match->isFriendMatch() ? tour->friendChallengeCoinCost : tour->coinCost) : 0;
    Json::Object told =
        joined(MatchAnalytics::hole(), {{"WHAT", "leave"},
                                        {"MODE", mode},
                                        {"MATCH_DURATION", toSeconds(TimeUtil::gameTimeNow() - start)},
                                        {"REGULATION_STROKES", strokes},
                                        {"TROPHIES_WON", hasWon ? change : 0},
                                        {"TROPHIES_LOST", hasWon ? 0 : change},
                                        {"COINS_WON", hasWon ? stake : 0},
                                        {"COINS_LOST", hasWon || match->didMatchEndInTie() ? 0 : stake},
                                        {"PINS_WON", std::max(0, user.numberOfPinsEarned - pinsBefore)},
                                        {"BAG_EARNED", newBag == bags.end() ? "" : enumText((*newBag)->bagType)},
                                        {"TOUR_LEVEL", tour ? tour->tour : 0},
                                        {"PLAYER_DIVISION", AnalyticsUtils::getPlayerCurrentDivision()},
                                        {"IN_TUTORIAL", match->isInTutorial},
                                        {"MATCH_RESULTS", result()},
                                        {"BOT_OPPONENT", match->isOpponentABot},
                                        {"FRIEND", match->isFriendMatch()}});
    const MatchCourseInfo& played = match->matchInfo->matchCourseInfo;
    // Hole 0 is the regulation hole and hole 1 the tie-breaker, each with its own course, giving
    // keys such as TIEBREAKER_HOLE. Any further holes are left out.
    for (int i = 0; i < std::min(int(played.holes.size()), 2); ++i) {
        const std::string part = i == 0 ? "REGULATION" : "TIEBREAKER";
        told[part + "_COURSE"] = i == 0 ? played.course : played.tieBreakerCourse;
        told[part + "_HOLE"] = played.holes[std::size_t(i)].hole;
        told[part + "_DURATION"] = MatchAnalytics::durationOf(*match, i);
    }
    MatchAnalytics::postWithDivision("exit-h2h", told, match->isOpponentABot ? "" : match->opponentUserId);
    // Tests for equality, so that a player with 11 matches or more doesn't send it again.
    if (data.getTotalWins() + data.getTotalLosses() == matchesToTell) AnalyticsUtils::post("exit-h2h-10");
}

// --- for the support

// What the computer golfer has to achieve, and what it plays with.
Json::Object MatchReport::ofComputer(int holeIndex) const {
    const MatchBotConfig plan = planOf(*match);
    Json::Object told = joined(MatchAnalytics::hole(), {{"MODE", mode}});
    // The commas join both assignments into one statement. With a semicolon between them, the else
    // would no longer belong to this if.
    if (holeIndex > 0)
        told["REQUESTED_MIN_DISTANCE"] = plan.targetTieBreakerDistanceMin,
        told["REQUESTED_MAX_DISTANCE"] = plan.targetTieBreakerDistanceMax;
    else
        told["REQUESTED_STROKES"] = plan.targetShotCount;
    const auto* player = match->matchInfo->getPlayer(match->opponentUserId);
    if (!player || !player->inventory) return told;
    const InventoryBag& bag = player->inventory->selectedBag();
    std::string clubs, levels;
    for (auto& id : bag.selectedClubIds) {
        const auto* club = player->inventory->clubs.get(id);
        // Has to be chosen before clubs grows, and serves both lists, so that their places match.
        // Clubs a and b, of which b isn't in the inventory and a has level 3, give "a,b" and
        // "3,0".
        const char* between = clubs.empty() ? "" : ",";
        clubs += between + id;
        levels += between + std::to_string(club ? (*club)->level : 0);
    }
    told["CPU-SELECTED-BALL"] = bag.selectedBallId;
    told["CPU-SELECTED-CLUBS"] = clubs, told["CPU-SELECTED-CLUBS-LEVELS"] = levels;
    return told;
}

void MatchReport::thinks(int holeIndex) const { AnalyticsUtils::post("cpu-sim-start", ofComputer(holeIndex)); }

void MatchReport::thought(const ComputerOpponent::Report& thought, const Vec3& cup) const {
    Json::Object told = joined(ofComputer(thought.holeIndex),
                               {{"CPU_SIM_TIME", thought.seconds}, {"TIME_SO_FAR", float(thought.seconds)}});
    const auto& shots = thought.shots;
    if (thought.holeIndex > 0)
        told["CPU_SHOT_DISTANCE"] = shots.empty() ? -1.0f : glm::distance(shots[0].shotResultsData->stopPosition, cup);
    else
        told["CPU_SHOT_COUNT"] = float(shots.size());
    AnalyticsUtils::post(thought.isSuccess ? "cpu-sim-success" : "cpu-sim-failure", told);
    // A success ends with the analytics event. A failure also goes to the server's log, with the
    // target that was asked for, the seconds spent and the match's id.
    if (thought.isSuccess) return;
    const MatchBotConfig plan = planOf(*match);
    const std::string asked = thought.holeIndex > 0 ? "DISTANCE min " + numberText(plan.targetTieBreakerDistanceMin) +
                                                          " max " + numberText(plan.targetTieBreakerDistanceMax)
                                                    : "SCORE " + std::to_string(plan.targetShotCount);
    getService<DebugServiceApi>()
        .serverLog("Sim to " + asked + " took too long --> [" + numberText(thought.seconds) + " secs for " +
                   GolfGameSettings::getCurrentCourseHoleInfoString() + "][matchId=" + match->matchInfo->id + "]")
        .ifPossible();
}

// MatchPlay::goTo() calls this with each state it enters, before acting on it, so the last entry
// is the state in which play broke down. Going to LOAD_REGULATION_HOLE and then to
// WAIT_FOR_INPUT_START adds "1,4," to the numbers. These follow the order of ModeState, so a new
// state put in between would change their meaning.
void MatchReport::enter(std::string_view state, int number) {
    timeline += std::string(state) + ",";
    timelineInt += std::to_string(number) + ",";
}

// How far the server has come with a player's shots: the hole and the shot of the last event of each kind.
static std::string lastShotsOf(const ShotEvents& events) {
    // One generic lambda serves three types of event. An event that hasn't come is shown as -1:-1,
    // so the text keeps its form.
    auto place = [](const auto& event) {
        return event ? formatted("%d:%d", event->holeIndex, event->shotIndex) : std::string("-1:-1");
    };
    return "[sis=" + place(events.shotInputStartedEvent) + "][sts=" + place(events.shotTimerStartedEvent) +
           "][sic=" + place(events.shotInputCompleteEvent) + "]";
}

void MatchReport::diagnostics(const std::string& reason, int holeIndex, int shotIndex) const {
    const MatchLog& log = match->log;
    // Any of these events may be missing when play has broken down, and which one is missing is
    // what the text has to show: as <null> for an id, and as -1 for a hole.
    auto idOf = [](const auto& event) { return event ? event->matchId : std::string("<null>"); };
    auto holeOf = [](const auto& event) { return std::to_string(event ? event->holeIndex : -1); };
    const std::string how =
        "[mse=" + idOf(log.last<StrokePlayMatchStartedEvent>()) + "][hse=" + holeOf(log.lastHoleStartedEvent()) +
        "][LOCAL-->" + lastShotsOf(log.latestOf(match->localUserId)) + "][OPPONENT-->" +
        lastShotsOf(log.latestOf(match->opponentUserId)) + "][hce=" + holeOf(log.lastHoleCompleteEvent()) +
        "][mce=" + idOf(log.last<StrokePlayMatchCompleteEvent>()) + "]";
    AnalyticsUtils::post("h2h-match-diagnostics",
                         joined(MatchAnalytics::hole(), {{"REASON", reason},
                                                         {"H2H_UID", match->localUserId},
                                                         {"LOCAL_ID", match->localUserId},
                                                         {"OPPONENT_ID", match->opponentUserId},
                                                         {"MATCH_ID", match->matchInfo->id},
                                                         {"SHOT_INDEX", shotIndex},
                                                         {"HOLE_INDEX", holeIndex},
                                                         {"HOW", how},
                                                         {"DIAG1", timeline},
                                                         {"DIAG2", timelineInt}}));
}

}
