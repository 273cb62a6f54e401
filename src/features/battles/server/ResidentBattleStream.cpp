/*
 * Turns a resident's part in a battle match into spectator packets, each with the time from which
 * it may go out. `until` drives everything: it looks up the match, lets begin, playStage and
 * endStage append to `due` whatever the match has reached, and gives the packets whose time has
 * come. playBalls sets the pace of the shots, and tellPoints adds the scores to them. `start` and
 * `inventory` come from begin and are used by the later steps, so begin has to run first.
 */
#include "features/battles/server/ResidentBattleStream.h"

#include <numeric>

#include "features/battles/BattleModeEvents.h"
#include "features/battles/server/BattleReferee.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/server/ResidentShot.h"

namespace Game {

static constexpr Duration untilGetReady = 5s;  // before the countdown, for reading the intro
static constexpr Duration picksNextBall = 500ms;

// A template used only by the methods below, so its body can stand here; it has to be visible
// wherever it is called.
template <class Action>
Action& ResidentBattleStream::tell(Instant when) {
    // The action is queued while its fields are still unset; callers complete it through the
    // reference before `until` can give it out.
    auto action = std::make_shared<Action>();
    action->time = float(toSeconds(when - start));
    add(when, std::make_shared<SpectatorGameActionPacket>(action));
    return *action;
}

SpectatorStreamPackets ResidentBattleStream::until(Instant when) {
    SpectatorStreamPackets packets;
    // Without a match nothing is set up, so a stream may be asked early and starts by itself on a
    // later call.
    if (!server.shared().has<BattleMatch>(matchId)) return packets;
    const BattleMatch& match = server.shared().get<BattleMatch>(matchId);
    const auto give = [&] {
        while (next < due.size() && due[next].when <= when) packets.push_back(due[next++].packet);
    };
    if (!inventory) begin(match);
    // True on the first call as well, since `stage` begins at -1. For a resident who is out it
    // stays true, and the calls only empty the queue.
    if (match.stage != stage) {
        give();
        const bool isIn = match.stage == 0 || match.complete.at(std::size_t(match.stage) - 1).isAdvancing(golfer.id);
        if (!isIn) return packets;
        playStage(match);
    }
    if (!isStageOver && match.complete.size() > std::size_t(stage)) endStage(match);
    give();
    return packets;
}

void ResidentBattleStream::begin(const BattleMatch& match) {
    start = match.stageStart;
    inventory = std::make_shared<Inventory>(golfer.inventory());
    // Trophies are asked for as of `start`, here and in recordOf, however late a shot is.
    RoundStart round(inventory, golfer.trophies(start), match.division, match.stage);
    round.manifestId = battle->ground.manifestId;
    add(start, std::make_shared<InitializeSpectatorGamePacket>(golfer.id, matchId, start, round));
    tell<GameModeStartedEvent>(start);
}

// --- a stage

void ResidentBattleStream::playStage(const BattleMatch& match) {
    // Only given packets are erased. The rest may still be due and is merged by the sort at the
    // end.
    due.erase(due.begin(), due.begin() + std::ptrdiff_t(next));
    next = 0, stage = match.stage, isStageOver = false;
    const BattleClock clock(match, *battle->config);
    for (auto& resident : field.playingResidents(*battle, matchId, match))
        if (resident.golfer == &golfer) playBalls(match, resident.balls);

    const auto& settings = battle->config->stages.at(std::size_t(stage));
    auto& intro = tell<BattleStageIntroSetDataEvent>(match.stageStart);
    intro.stage = settings.stage, intro.secondsPerRound = settings.secondsPerRound;
    intro.cutLine = battle->stage(match.division, stage).cutLine;
    // Stages count from 0, so with three of them index 2 is the final one.
    intro.finalStage = stage + 1 == battle->stages();
    tell<BattleTimerEmptyEvent>(match.stageStart);
    tell<BattleTimerGetReadyEvent>(clock.inputTold - untilGetReady);
    tell<BattleTimerReadyGoEvent>(clock.inputTold);
    auto& timer = tell<BattleShowTimerEvent>(clock.windowOpens);
    timer.stageEndTime = clock.windowCloses, timer.stageDuration = clock.windowCloses - clock.windowOpens;
    tell<BattleTimerTimesUpEvent>(clock.windowCloses);
    // `until` stops at the first packet that is not due, so one out of place would hold back those
    // behind it.
    std::ranges::stable_sort(due, {}, &Due::when);
}

// The resident thinks for as long as the table leaves time. Where that is too little, a ball comes a little later.
void ResidentBattleStream::playBalls(const BattleMatch& match, const std::vector<BattleField::ResidentBall>& balls) {
    auto mode = std::make_shared<BattleReplayGameModeData>();
    // Converted before dividing, so that 125 becomes 1.25 and not 1.
    mode->needleSpeed = float(battle->division(match.division)->needleSpeed) / 100;
    mode->battleId = battle->id, mode->divisionType = match.division;
    mode->battleDisplayName = battle->config->name;
    std::vector<int> best;
    Instant from = BattleClock(match, *battle->config).inputTold;
    for (auto& ball : balls) {
        const BeforeShot before = ball.shotIndex == 0 ? BeforeShot::Countdown : BeforeShot::NextBall;
        ReplayShotData shot = recordOf(match, ball);
        shot.createdTime = from, shot.gameModeData = mode;
        const Instant earliest = from + seconds(untilLetGo(shot, before));
        // How far the shot misses its time in the table, at least 0. A ball due at 30 s that can't
        // be let go before 32 s is 2 s late, and `thinks` is then 0.
        const Duration late = std::max(earliest - ball.letGoAt, Duration());
        const Random chance =
            golfer.chance(matchId + " " + std::to_string(stage) + " " + std::to_string(ball.shotIndex));
        const float thinks = float(toSeconds(ball.letGoAt + late - earliest));
        for (auto& [time, packet] : residentShot(shot, before, thinks, chance)) add(from + seconds(time), packet);
        tellPoints(ball, shot, late, best);
        // A ball that rests at 40 s by the table but is 2 s late lets the next shot begin at 42.5
        // s.
        from = ball.restsAt + late + picksNextBall;
    }
}

// The field supplies the shot itself; what is added here is the player, the equipment and the
// place in the match.
ReplayShotData ResidentBattleStream::recordOf(const BattleMatch& match, const BattleField::ResidentBall& ball) const {
    ReplayShotData shot = field.recordOf(*battle, match, ball);
    shot.userId = golfer.id;
    shot.inventory = inventory, shot.maxTrophyCount = golfer.trophies(start);
    shot.startingBallId = inventory->selectedBag().selectedBallId;
    shot.startingPinIds = inventory->selectedBag().selectedPinIds;
    shot.shotIndex = ball.shotIndex, shot.eventHoleIndex = stage, shot.holeAttempt = 0;
    return shot;
}

// Tells what the ball is worth, and what it adds to `best`: the scores that count, the highest first.
void ResidentBattleStream::tellPoints(const BattleField::ResidentBall& ball, const ReplayShotData& shot, Duration late,
                                      std::vector<int>& best) {
    const auto counting = std::size_t(battle->config->topScoreCount);
    // Uses `best` as it was before this ball. An equal score is enough: with 80, 60 and two that
    // count, a 60 is marked as top.
    const bool isTop = counting > 0 && ball.points > 0 && (best.size() < counting || ball.points >= best.back());
    auto worth = std::make_shared<ApproachShotSetDataEvent>();
    worth->time = float(toSeconds(ball.letGoAt + late - *shot.createdTime));
    worth->score = ball.points, worth->topX = isTop ? battle->config->topScoreCount : 0;
    // The worth is told when the ball is let go, the new sum further down only when it rests.
    add(ball.letGoAt + late, std::make_shared<SpectatorUserActionPacket>(shot, std::move(worth)));

    const int before = std::accumulate(best.begin(), best.end(), 0);
    if (ball.points > 0) best.push_back(ball.points);
    std::ranges::sort(best, std::greater());
    // Sorting the highest first makes this drop the lowest. From 80, 60 a 70 gives 80, 70: 140
    // becomes 150.
    if (counting > 0 && best.size() > counting) best.resize(counting);
    const int points = std::accumulate(best.begin(), best.end(), 0);
    if (points == before) return;
    auto& update = tell<BattlePointsUpdateEvent>(ball.restsAt + late);
    update.stagePoints = before, update.targetStagePoints = points;
}

// Tells the result as the table has it, and whether the resident goes on.
void ResidentBattleStream::endStage(const BattleMatch& match) {
    isStageOver = true;
    const BattleStageLeaderboard& table = match.complete.at(std::size_t(stage));
    const auto* row = table.find(golfer.id);
    // Without a time for the results the server's present time is taken. The last packet's time is
    // the lower limit, which keeps the queue in order after its only sort.
    const Instant when = std::max(match.resultsAt.value_or(server.now()), due.empty() ? start : due.back().when);
    if (row) {
        auto& result = tell<RoundStatsUpdateEvent>(when);
        result.score = row->points, result.shots = row->shotCount, result.holeOuts = row->holeOutCount;
        result.totalFeetFromPin = std::accumulate(row->bestShotDistances.begin(), row->bestShotDistances.end(), 0.0f);
        // A row can have no shots, and the average is then 0 instead of a division by zero.
        result.averageShotTime = row->shotCount > 0 ? row->aimSwingTimeTotal / float(row->shotCount) : 0;
        result.scorePercentiles = field.statsOfAll(*battle, stage).scorePercentiles;
    }
    // Stands outside the check for a row, so a resident without one can still be told the end.
    if (stage + 1 == battle->stages() || !table.isAdvancing(golfer.id)) tell<GameModeEndedEvent>(when);
}

}
