/*
 * Runs the real game against a local server for one player: it signs in, claims rewards, and plays
 * matches, battles and tournament rounds. Golf is decided apart from the session: FingerGolf plays
 * the hole or shot, and the outcome is then sent to the server as the shots it asks for. The clock
 * moves in coarse frames, while minutes adds up the time that a person would need. Each mode ends
 * by claiming or leaving, so that the next one can begin.
 */
#include "MonthPlayer.h"

#include <unistd.h>

#include "../../features/battles/BattleShots.h"
#include "core/events/EventHub.h"
#include "features/battles/service/BattleRules.h"
#include "features/h2h/H2HMatchSession.h"
#include "features/h2h/TourRules.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/store/RewardServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/server/RoundReferee.h"
#include "play/PlayedHole.h"

namespace Game {

namespace {

constexpr float frameOfMonths = 1;  // seconds
constexpr int never = 99;           // strokes until the ball drops
constexpr float outOfPlay = 1000;   // feet from the cup

// Names one stroke of a match, so that it can be told whether a request is new.
struct NextShot {
    int hole, attempt, number;
    friend bool operator==(const NextShot&, const NextShot&) = default;
};

}

// The same seed begins both this player's stream and that of the golf, so a run can be repeated.
MonthPlayer::MonthPlayer(const Fingers& fingers, std::uint64_t seed)
    : LocalGame({.frameTime = frameOfMonths, .device = path}),
      fingers(fingers),
      chance(seed),
      golf(PlayedHole::data(), seed) {
    // The server's own identify is caught before it is replaced, and still decides who the client
    // is. Learning happens on each request of a known client; an unknown one passes through as
    // before.
    server.identify = [this, known = server.identify](const HttpHeaders& client) {
        const auto id = known(client);
        if (id) letLearn(server, *id);
        return id;
    };
    signedInAs = fingers.name;
}

// The template's X are replaced in the string itself by mkdtemp. If that fails, path stays empty,
// and the destructor then removes nothing.
FolderInMemory::FolderInMemory() {
    std::string name = "/dev/shm/month-XXXXXX";
    if (::mkdtemp(name.data())) path = name;
}
FolderInMemory::~FolderInMemory() {
    if (!path.empty()) std::filesystem::remove_all(path);
}

// The clock is set before the start, so that the game wakes up at that time. Login is finalized
// after both the user and the matches' service are there; if they don't come, the assertion leaves
// here and no rewards are claimed.
void MonthPlayer::comeBack(Instant when) {
    clock->set(when);
    failures.clear();
    start();
    getService<GameDataServiceApi>().getGlobalGameData(false);
    getService<UserServiceApi>().loginUser({});
    ASSERT_TRUE(runUntil([&] {
        return getService<UserServiceApi>().getUser() && getService<H2HServiceApi>().isValid();
    })) << report();
    getService<UserServiceApi>().finalizeLogin();
    run(2);
    claimAll();
}

// Gathers the ids of all open grants and claims them in one call, which is left out when there are
// none. The reason sent is that of a match, wherever the grants come from.
void MonthPlayer::claimAll() {
    std::vector<std::int64_t> ids;
    if (user().rewards)
        for (auto& grant : user().rewards->rewardsToClaim) ids.push_back(grant->grantId);
    if (!ids.empty()) answerTo(getService<RewardServiceApi>().claimGlobalRewardGrants(ids, GrantReason::h2hMatch));
}

// Gives 0 if the player can't pay even the tour that the game would offer: with a fee of 100 and
// 60 coins there is no tour to play.
int MonthPlayer::offeredTour() {
    std::map<int, int> fees;
    for (int tour = 1; tour <= highestTour(); ++tour) fees[tour] = data().h2hConfig.at(tour)->coinCost;
    const int offered = Game::offeredTour(fees, coins());
    return fees.at(offered) <= coins() ? offered : 0;
}

// Clubs are looked up anew for each call, so an improved club counts from the next match on. The
// inventory holds just the selected bag and its clubs, and a player without match data has 0
// trophies.
FingerGolf::Golfer MonthPlayer::golfer(int needleSpeed) {
    auto clubs = std::make_shared<Inventory>();
    clubs->bags = {user().inventory->selectedBag()};
    for (auto& id : clubs->bags[0].selectedClubIds)
        clubs->clubs[id] = getService<InventoryServiceApi>().getUserInventoryClub(user(), id);
    return {.fingers = fingers,
            .clubs = clubs,
            .trophies = user().h2hUserData ? user().h2hUserData->getTotalTrophies() : 0,
            .needleSpeed = needleSpeed,
            .windMadeUpFor = windMadeUpFor};
}

// Measures one tee shot in feet from the cup, as a sign of how good the clubs are. It draws from
// the golf's random stream, so calling it changes the shots that follow.
float MonthPlayer::restsAt() {
    const MatchHoleInfo par3{.course = data().courseConfig.begin()->first, .hole = 3};
    return golf.playShot(par3, golfer(0)).feet;
}

// A tournament round is the player's own, while a match is shared and has a side for each user.
// The player must be in the match, as the side that is found is read without a check.
const MatchPlayer& MonthPlayer::asTheServerHasHim(const std::string& matchId) {
    if (player().has<TournamentRound>(matchId)) return player().get<TournamentRound>(matchId);
    auto& sides = server.shared().get<H2HMatch>(matchId).sides;
    return *std::ranges::find(sides, player().id, &H2HSide::userId);
}

// Plays a session to its end as a client would, looking at its log once a frame. For each stroke
// it tells the server that it is ready, waits for the shot timer and for the last ball to land,
// and then sends the shot. The strokes of a hole are asked for once, at its first shot, and feet
// is asked after that, so strokesOn may set what feet returns.
void MonthPlayer::playOut(const std::function<MatchSessionPointer()>& session,
                          const std::function<int(int hole)>& strokesOn, const std::function<float()>& feet) {
    std::optional<NextShot> readyFor, shotAt;
    std::shared_ptr<const BallReturnedEvent> returned;
    std::map<int, int> strokes;  // by hole
    int residentOn = -1;
    auto send = [](std::shared_ptr<UserMatchAction> action) {
        getService<MatchServiceApi>().sendUserMatchAction(std::move(action));
    };
    const bool isOver = runUntil(
        [&] {
            const auto match = session();
            if (!match) return false;
            if (match->log.matchCompleteEvent()) return true;
            const auto hole = match->log.lastHoleStartedEvent();
            if (!hole) return false;
            const std::string& id = match->matchInfo->id;
            for (auto& player : match->matchInfo->players) {
                // The bot's shots for a hole go out together, once; without residentOn they would
                // be sent again each frame.
                if (!player.botConfig || residentOn == hole->holeIndex) continue;
                residentOn = hole->holeIndex;
                const MatchBotConfig& plays = *player.botConfig;
                auto list = std::make_shared<BotShotListAction>(player.userId, id, hole->holeIndex);
                // On the first hole the bot holes its last shot: with a target of 4, shots 0 to 2
                // miss and shot 3 drops. On a later hole, a tie-breaker, it has a single shot that
                // rests at a distance drawn from its range.
                const int count = hole->holeIndex ? 1 : plays.targetShotCount;
                const float rests =
                    chance.between(plays.targetTieBreakerDistanceMin, plays.targetTieBreakerDistanceMax);
                for (int i = 0; i < count; ++i)
                    list->botShotList.push_back(sentShot(player.userId, *match->matchInfo, hole->holeIndex, 0, i,
                                                         {.isHoled = !hole->holeIndex && i == count - 1, .feet = rests},
                                                         nullptr));
                send(std::move(list));
            }
            const auto& mine = match->ownEvents();
            const auto asked = mine.shotInputStartedEvent;
            // The request may still be that of the hole before, when the next one has already
            // started.
            if (!asked || asked->holeIndex != hole->holeIndex) return false;
            const NextShot next{asked->holeIndex, asked->holeAttempt, asked->shotIndex};
            // A ball that the server has returned is hit again, as in the game.
            const auto lastReturned = match->log.last<BallReturnedEvent>();
            // A shot that was sent is not repeated while the server's answer is on its way. A new
            // returned ball makes the second part false, and the same stroke goes out again.
            if (shotAt == next && lastReturned == returned) return false;
            const auto& clock = mine.shotTimerStartedEvent;
            // Without a timer for this very stroke, the player reports ready, once, and comes back
            // in a later frame.
            if (!clock || NextShot{clock->holeIndex, clock->holeAttempt, clock->shotIndex} != next) {
                if (readyFor != next)
                    send(std::make_shared<UserShotReadyAction>(match->localUserId, id, next.hole, next.attempt,
                                                               next.number));
                readyFor = next;
                return false;
            }
            // Both times count: the timer's start and the landing of the ball before, which is
            // read from the server's own state.
            if (TimeUtil::now() < std::max(clock->inputStartTime, asTheServerHasHim(id).landedAt)) return false;
            shotAt = next, returned = lastReturned;
            // A returned ball finds its hole here already, so it is neither played anew nor paid
            // for twice in minutes.
            if (!strokes.contains(next.hole)) {
                strokes[next.hole] = strokesOn(next.hole);
                // A shot in a tie-breaker that doesn't drop is one stroke of time, not 99.
                const int taken = strokes[next.hole] == never ? 1 : strokes[next.hole];
                minutes += (taken * aStroke + betweenHoles) / 60;
            }
            // Shots are numbered from 0, so with 4 strokes shot 3 drops. With never, the ball
            // stays out until the server stops asking.
            const bool isHoled = strokes[next.hole] == next.number + 1;
            send(sentShot(match->localUserId, *match->matchInfo, next.hole, next.attempt, next.number,
                          {.isHoled = isHoled, .feet = feet(), .flight = 1}, &asTheServerHasHim(id)));
            return false;
        },
        3600);
    EXPECT_TRUE(isOver) << report();
}

// Pays the tour's fee in coins and plays one match. A rematch needs the last match to be the
// current session still, as its id is read from there. If the server gives no match, the test
// fails and an empty end is returned.
MonthPlayer::MatchEnd MonthPlayer::playMatch(int tour, Against whom) {
    auto& service = getService<H2HServiceApi>();
    const auto config = data().h2hConfig.at(tour);
    const auto info =
        answerTo(whom == Against::Anybody ? service.joinMatch(config, CurrencyType::Virtual, false)
                                          : service.rematch(config, service.getCurrentMatchSession()->matchInfo->id,
                                                            CurrencyType::Virtual, false));
    if (!info) {
        ADD_FAILURE() << "no match on tour " << tour << " with " << coins() << " coins " << report();
        return {};
    }
    const auto plays = golfer(config->matchConfig.needleSpeed);
    minutes += (untilTheFirstAim + results) / 60;
    FingerGolf::Rest rest{.feet = 20};  // in the tie-breaker where it lies; before, only the strokes matter
    playOut([&] { return std::shared_ptr<const MatchSession>(service.getCurrentMatchSession()); },
            [&](int hole) {
                const MatchHoleInfo& played = (*info)->matchCourseInfo.holes.at(std::size_t(hole));
                if (isHoldingBack) return never;
                // The first hole is played until the ball drops; if that takes more than the
                // allowed shots, it never does. Later holes are tie-breakers, where one tee shot
                // counts by its distance.
                if (hole == 0) return golf.playHole(played, plays, (*info)->maxAllowedShots).value_or(never);
                rest = golf.playShot(played, plays);
                return rest.isSunk ? 1 : never;
            },
            [&] { return rest.isOutOfPlay ? outOfPlay : rest.feet; });
    const auto match = service.getCurrentMatchSession();
    // The end is read from the log before the claim. A hole index above 0 means that a tie-breaker
    // was played, and hasWon stays empty after a tie.
    MatchEnd end{.hasWon = {},
                 .isAfterTieBreaker = match->log.lastHoleStartedEvent()->holeIndex > 0,
                 .opponentId = match->opponentUserId};
    run(1);
    claimAll();
    if (!match->didMatchEndInTie()) end.hasWon = match->didLocalUserWinMatch();
    return end;
}

// Listens for two frames and returns the last schedule told in that time, or null if there was
// none.
std::shared_ptr<const TournamentScheduleUpdatedEvent::Schedule> MonthPlayer::schedule() {
    auto told = std::make_shared<std::shared_ptr<const TournamentScheduleUpdatedEvent::Schedule>>();
    engine::Object once;
    EventHub::instance()->subscribe<TournamentScheduleUpdatedEvent>(
        &once, [told](const TournamentScheduleUpdatedEvent& event) { *told = event.scheduledTournaments; });
    run(2 * frameTime);
    return *told;
}

// Picks the battle of the series that starts soonest after now, or null. One that has already
// started is passed over, so there is time to join.
BattleInfoPointer MonthPlayer::nextBattle(const std::string& series) {
    BattleInfoPointer next;
    engine::Object once;
    EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(&once, [&](const BattleScheduleUpdatedEvent& event) {
        if (event.scheduledBattles)
            for (auto& battle : *event.scheduledBattles)
                if (battle->id.starts_with(series + "-") && battle->config->startTime > TimeUtil::now())
                    if (!next || battle->config->startTime < next->config->startTime) next = battle;
    });
    run(2 * frameTime);
    return next;
}

// Waits for the next battle of the series, joins it and plays until the player is out or it ends.
// The result is empty if there is no battle or division, if it costs too much, or if the server
// refuses to let the player join or play.
std::optional<MonthPlayer::BattleEnd> MonthPlayer::playBattle(const std::string& series, std::int64_t mostCoins) {
    constexpr float aims = 8, flies = 9;  // seconds, as measured with a picture
    constexpr float inLobby = 30, longestWait = 70;
    auto& service = getService<BattleServiceApi>();
    const auto next = nextBattle(series);
    // A missing battle gives an empty division too, so one check below serves both.
    const BattleDivision division =
        next ? BattleDivision(next->config, service.getMaxEligibleDivision()) : BattleDivision();
    if (!division) return {};
    const CurrencyPrice cost = division->cost.value_or(CurrencyPrice{0, CurrencyType::Virtual});
    // The limit of mostCoins holds for coins; another currency is limited by what the player owns.
    if (cost.price > float(cost.currency == CurrencyType::Virtual
                               ? mostCoins
                               : getService<UserServiceApi>().getCurrency(cost.currency)))
        return {};
    // A battle that opens 600 s from now lets 570 s pass. As entered is taken after this, the wait
    // doesn't count as time played.
    if (!next->config->isOpenJoinable())  // meanwhile the player does something else
        run(toSeconds(next->config->startTime - TimeUtil::now()) - inLobby);
    const Instant entered = TimeUtil::now();
    if (!answerTo(service.joinEvent(next->id, division->divisionType, cost.currency, false))) return {};
    runUntil([&] { return service.getActiveUserBattleEntry(next->id)->activeMatch.has_value(); }, longestWait);
    if (!answerTo(service.playJoinedEvent(next->id))) return {};
    const auto session = service.getCurrentMatchSession();
    const auto plays = golfer(division->needleSpeed);
    BattleShots shots;
    shots.strokes = [&](int stage, int number) {
        const auto& place = BattleShots::placeOf(*session, stage, number);
        MatchHoleInfo hole = holeOf(session->getStageConfig(stage));
        // The pin and the ball's place come from the session's current stage, and the stroke's
        // number picks its wind.
        hole.pin = place.pinIndex;
        const auto rest = golf.playShot(hole, plays, place.ballPos, number);
        return Stroke{
            .isHoled = rest.isSunk, .feet = rest.feet, .after = aims, .flight = flies, .isOutOfPlay = rest.isOutOfPlay};
    };
    const bool isOver = runUntil(
        [&] {
            if (auto shot = shots.due(session, TimeUtil::now()))
                getService<MatchServiceApi>().sendUserMatchAction(std::move(shot));
            return session->isEliminated || session->getBattleMatchCompletedEvent();
        },
        600);
    EXPECT_TRUE(isOver) << report();
    minutes += (toSeconds(TimeUtil::now() - entered) + results) / 60;
    // The place is read before the match is left. Without an entry or a rank it is 0.
    const auto row = session->getCurrentStageLBEntry();
    const BattleEnd end{division->divisionType, row ? row->rank.value_or(0) : 0};
    service.exitMatch(session->matchInfo->id);
    run(1);
    claimAll();
    return end;
}

// Plays the first tournament of the series that is open, not yet entered, within mostCoins, and
// accepted by the server. Others are skipped, and false means that none was left. The series is a
// bare prefix here, without the dash that nextBattle adds.
bool MonthPlayer::playRound(const std::string& series, std::int64_t mostCoins) {
    const auto shown = schedule();
    if (!shown) return false;
    auto& service = getService<TournamentServiceApi>();
    for (auto& tournament : *shown) {
        if (!tournament->id.starts_with(series) || !tournament->config->isPlayable()) continue;
        if (service.getUserTournamentEntry(tournament->id)) continue;
        const DivisionType own = service.getMaxEligibleDivision();
        const auto& divisions = tournament->config->divisions;
        // The division is the highest that the player may enter, and a tournament that lacks it is
        // passed over.
        const auto division = std::ranges::find(divisions, own, &TournamentConfigItem::DivisionConfig::divisionType);
        if (division == divisions.end() || (division->cost && division->cost->price > float(mostCoins))) continue;
        if (!answerTo(service.playEvent(tournament->id, own, 0, CurrencyType::Virtual, 0, false, false))) continue;
        const auto plays = golfer(division->needleSpeed);
        minutes += (untilTheFirstAim + results) / 60;
        const auto session = [&] { return std::shared_ptr<const MatchSession>(service.getCurrentMatchSession()); };
        const auto& planned = division->stages.at(0).holeInfo;
        int score = 0;
        playOut(
            session,
            [&](int hole) {
                const MatchInfo& round = *session()->matchInfo;
                // A hole that isn't finished counts as the most strokes allowed, in the score and
                // in what is sent, so its last allowed shot is sent as holed.
                const auto strokes =
                    golf.playHole(round.matchCourseInfo.holes.at(std::size_t(hole)), plays, round.maxAllowedShots)
                        .value_or(round.maxAllowedShots);
                // Five strokes on a par 4 add 1. Since playOut asks once for each hole, a returned
                // ball doesn't add to the score again.
                score += strokes - planned.at(std::size_t(hole)).par;
                return strokes;
            },
            [] { return 20.0f; });
        // Rounds of another length are left out, so that the scores of a division can be compared.
        if (planned.size() == 9) overPar[own].push_back(score);
        run(1);
        service.exitEvent(tournament->id);
        run(1);
        return true;
    }
    return false;
}

}
