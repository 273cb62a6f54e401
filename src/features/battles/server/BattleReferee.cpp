/*
 * Runs one division's match from stage to stage. goOn switches between runStage, which lasts until
 * the results are fixed, and closeStage, which leaves them standing for a while and begins the
 * next stage; battleMatch tells which one is due, so a call goes on from wherever the match
 * stands. Shots come in through show and afterShot, and are kept as balls with the instant at
 * which they rest. Standings are asked of the field for an instant, so the same match gives the
 * table of now, of a landing or of the end. begin has to come before goOn.
 */
#include "features/battles/server/BattleReferee.h"

#include "features/battles/BattleUserData.h"
#include "features/battles/server/BattleForm.h"
#include "features/battles/service/BattleRules.h"
#include "features/equipment/server/GearPage.h"
#include "physics/ground/Cup.h"
#include "presentation/audio/server/Announcer.h"
#include "server/GameDataPage.h"

namespace Game {

// The reference battle is bound through this->its, since the parameter of that name has been moved
// from by then. This needs its to stay declared before battle in the class, as members are
// initialized in that order. battleMatch refers into the shared state, so what is set on it here
// is set there.
BattleReferee::BattleReferee(GameServer& server, BattleField& field, BattlePointer its, const std::string& matchId)
    : MatchReferee(server,
                   {.mode = PlayedIn::Battle, .id = matchId, .stage = server.shared().get<BattleMatch>(matchId).stage},
                   all(server.shared().change<BattleMatch>(matchId).players)),
      battleMatch(server.shared().change<BattleMatch>(matchId)),
      field(field),
      its(std::move(its)),
      battle(*this->its) {}

// --- the match

MatchHoleInfo BattleReferee::hole(int) const { return holeOf(stage()); }

MatchInfo BattleReferee::info() const {
    MatchInfo info;
    info.id = id;
    info.manifestId = battle.ground.manifestId;
    for (const MatchPlayer* player : players) {
        // Somebody whom the server does not find is left out, so this list may be shorter than
        // players.
        ServerPlayer* person = server.findPlayer(player->userId);
        if (person) info.players.push_back(matchPlayerOf(*person, player->usesMasteryPin));
    }
    for (auto& each : division().stages) info.matchCourseInfo.holes.push_back(holeOf(each));
    if (!info.matchCourseInfo.holes.empty()) info.matchCourseInfo.course = info.matchCourseInfo.holes.front().course;
    return info;
}

// The places take turns, shot by shot.
MatchReferee::BallPlace BattleReferee::placeOf(const MatchPlayer& player, const HoleInPlay& played) const {
    // With three places, a player with four strokes gets index 4 % 3 = 1, the second one. A stage
    // without places is played from the tee.
    const auto& places = stage().shotDefns;
    if (places.empty()) return {played.tee, true};
    return {places[std::size_t(player.strokes()) % places.size()].ballPos, false};
}

// --- what is told

void BattleReferee::tell(const std::vector<std::string>& userIds, std::shared_ptr<MatchEvent> event) const {
    tellMatch(server, id, userIds, {std::move(event)});
}
std::vector<std::string> BattleReferee::everybody() const {
    std::vector<std::string> ids;
    for (auto& player : battleMatch.players) ids.push_back(player.userId);
    return ids;
}

void BattleReferee::announce(std::string_view line, Instant when) const {
    for (auto& player : battleMatch.players)
        if (ServerPlayer* person = server.findPlayer(player.userId))
            server.tell(server.callOf(*person), Announcement{line, when});
}
void BattleReferee::announceShot(const BattlePlayer& player) const {
    // The table is asked for at two instants: when this ball rests, and now. A player who leads at
    // both has merely kept the lead and is not announced. hasAnnouncer is asked first, which
    // spares both tables where there is none.
    const auto leadsAt = [&](Instant when) {
        const auto table = field.table(battle, id, battleMatch, when);
        return !table.rows.empty() && table.rows.front().userId == player.userId;
    };
    if (player.isHoled)
        announce(Announcement::holed, player.landedAt);
    else if (hasAnnouncer(server) && leadsAt(player.landedAt) && !leadsAt(server.now()))
        announce(Announcement::leader, player.landedAt);
}

std::shared_ptr<BattleStageStartedEvent> BattleReferee::stageStarted(const BattleStageLeaderboard& table,
                                                                     const std::string& userId) const {
    auto event = made<BattleStageStartedEvent>();
    event->inputReadyTime = battleMatch.clock(*battle.config).windowOpens;
    event->leaderboard = table;
    // Somebody without a row gets the table alone.
    if (const auto* row = table.find(userId)) {
        event->userLeaderboardRow = *row;
        // Counts every shot that was taken: the last ball may still roll, and the next shot comes after it.
        const BattlePlayer* player = battleMatch.find(userId);
        if (player) event->userLeaderboardRow->shotCount = player->strokes();
    }
    return event;
}
std::shared_ptr<BattleStageInputStartedEvent> BattleReferee::inputStarted() const {
    const BattleClock clock = battleMatch.clock(*battle.config);
    auto event = made<BattleStageInputStartedEvent>();
    event->inputStartTime = clock.windowOpens, event->inputEndTime = clock.windowCloses;
    return event;
}

std::shared_ptr<BattleStageRankingUpdatedEvent> rankingOf(const BattleStageLeaderboard& table, int stage,
                                                          const std::string& userId) {
    const auto* row = table.find(userId);
    if (!row) return nullptr;
    // The time is left for the callers to set: BattleStandings compares the written rankings
    // before it does so, and a time in them would make two equal ones differ.
    auto event = std::make_shared<BattleStageRankingUpdatedEvent>();
    event->stageIndex = stage;
    event->rank = row->rank, event->points = row->points, event->topScores = row->topScores;
    event->maxPoints = table.rows.front().points;
    // The last row within the cut: with a maxAdvancingRank of 8 and 20 rows it is rows[7], with 5
    // rows it is rows[4]. A line of 0 leaves cutLinePoints unset, which also keeps the index from
    // going below zero.
    const auto line = std::min(std::size_t(table.maxAdvancingRank), table.rows.size());
    if (line > 0) event->cutLinePoints = table.rows[line - 1].points;
    return event;
}

std::shared_ptr<BattleStageResultsEvent> BattleReferee::results() const {
    auto event = made<BattleStageResultsEvent>();
    // endStage has to push the stage's table before this is called: at() throws when it is not
    // there.
    event->stageLeaderboard = battleMatch.complete.at(std::size_t(battleMatch.stage));
    std::vector<int> points;
    for (auto& row : event->stageLeaderboard.rows) points.push_back(row.points);
    event->divisionStats = statsOf(std::move(points));
    event->globalStats = field.statsOfAll(battle, battleMatch.stage);
    return event;
}

// Tells a player who comes back what was missed. That includes the ranking, since the stage's first row lacks the best
// shots.
void BattleReferee::follow(const std::string& userId, SentMatchEvents& missed) {
    auto started = made<BattleMatchStartedEvent>();
    started->completedStageLeaderboards = battleMatch.complete;
    missed.push_back(started);
    if (battleMatch.isRunning()) {
        const auto table = field.table(battle, id, battleMatch, server.now());
        missed.push_back(stageStarted(table, userId));
        // Before the window has been told to everybody, nothing is sent about it here: runStage
        // will tell this player along with the others.
        if (battleMatch.isInputTold) {
            auto input = inputStarted();
            // A shot from before the player's last ball rests would not count, nor would any after it.
            if (const BattlePlayer* player = battleMatch.find(userId))
                input->inputStartTime = std::max(input->inputStartTime, player->landedAt);
            missed.push_back(std::move(input));
        }
        if (auto ranking = rankingOf(table, battleMatch.stage, userId)) {
            ranking->timestamp = server.now();
            missed.push_back(ranking);
        }
    }
    if (battleMatch.isOver) missed.push_back(made<BattleMatchCompleteEvent>());
}

std::string BattleReferee::winner() const {
    const bool hasOne =
        battleMatch.isOver && !battleMatch.complete.empty() && !battleMatch.complete.back().rows.empty();
    return hasOne ? battleMatch.complete.back().rows.front().userId : "";
}

// --- the clock

Instant BattleReferee::nextDue(const BattleMatch& match, const BattleConfig& config) {
    // A stage has four instants: the window is told, the results are made, their showing ends, the
    // next stage begins. While runStage waits for somebody, the answer stays at clock.results,
    // which has then passed already, so callers must cope with an instant that is not in the
    // future.
    if (match.resultsAt)
        return *match.resultsAt + BattleClock::resultsAreShown +
               (match.isStageCompleteTold ? BattleClock::untilNextStage : 0s);
    const BattleClock clock = match.clock(config);
    return match.isInputTold ? clock.results : clock.inputTold;
}

void BattleReferee::begin() { beginStage(0, server.now()); }

void BattleReferee::beginStage(int stage, Instant start) {
    battleMatch.stage = stage;
    battleMatch.stageStart = start;
    battleMatch.isInputTold = battleMatch.isStageCompleteTold = false;
    // With resultsAt empty again, goOn turns back to runStage.
    battleMatch.resultsAt.reset();
    for (auto& player : battleMatch.players) {
        player.beginHole(stage);
        player.balls.clear(), player.gear.reset();
        // Players who have their place are reset like the others, but no window is opened for
        // them.
        if (!player.place) openWindow(player);
    }
    // Taken after the stage, its start and the players are set, since the table is made from
    // battleMatch. One table serves everybody, while the event is made for each player, as it
    // carries their own row.
    const auto table = field.table(battle, id, battleMatch, start);
    for (auto& player : battleMatch.players) tell({player.userId}, stageStarted(table, player.userId));
}

void BattleReferee::moveAlong(Duration lost) {
    // These are absolute instants, so they have to move by the same amount: a stage that began at
    // 100 s and lost 20 s now began at 120 s. Clients that know the old window are told the new
    // one below; if it has not been told yet, runStage does that in its time.
    battleMatch.stageStart += lost;
    if (battleMatch.resultsAt) *battleMatch.resultsAt += lost;
    for (MatchPlayer* player : players) player->moveAlong(lost, server.now());
    field.forgetShots(id);
    if (battleMatch.isRunning() && battleMatch.isInputTold) tell(everybody(), inputStarted());
}

void BattleReferee::openWindow(MatchPlayer& player) const {
    const BattleClock clock = battleMatch.clock(*battle.config);
    // The wait is given as a start and a length: a window from 10 s to 70 s becomes 10 s and 60 s.
    // Opening it again after a shot therefore does not put off its end.
    player.awaited.begin(clock.windowOpens, clock.windowCloses - clock.windowOpens);
}

// A ball that counts may still roll, or a player whose connection broke may have let one go.
bool BattleReferee::isAnybodyAwaited(const BattleClock& clock) {
    // Presence is looked at first, because awaySince decides below. The news is emptied so that
    // none of it is left over from this look.
    noticeWhoIsThere();
    news.clear();
    return std::ranges::any_of(battleMatch.players, [&](auto& player) {
        if (player.place) return false;
        const bool isRolling = !player.balls.empty() && player.balls.back().restsAt > server.now();
        // Whoever was away before the window opened and has not shot does not hold up the others.
        // With a window from 10 s, somebody without strokes who is away since 12 s is awaited, but
        // not one who is away since 5 s.
        const bool wasThere = player.strokes() > 0 || player.awaySince > clock.windowOpens;
        return isRolling || (player.awaySince && wasThere);
    });
}

std::vector<BattleReferee::Finished> BattleReferee::goOn(OneByOne& apart) {
    std::vector<Finished> finished;
    // A late call catches up here: results lead to closeStage, and a new stage leads back to
    // runStage, until one of them has nothing more to do yet. isOver has to end the loop, or
    // closeStage would begin a stage after the last one.
    for (bool isMoreDue = true; isMoreDue && !battleMatch.isOver;)
        isMoreDue = battleMatch.resultsAt ? closeStage() : runStage(apart, finished);
    return finished;
}

// Returns whether the results are there.
bool BattleReferee::runStage(OneByOne& apart, std::vector<Finished>& finished) {
    const Instant now = server.now();
    const BattleClock clock = battleMatch.clock(*battle.config);
    // The flag makes this happen once in a stage, even if the call comes late. The last
    // announcement is handed over ahead of its time: for a window that closes at 70 s, it is meant
    // for 60 s.
    if (!battleMatch.isInputTold && now >= clock.inputTold) {
        battleMatch.isInputTold = true;
        tell(everybody(), inputStarted());
        if (battleMatch.stage == 0) announce(Announcement::welcome, now);
        announce(Announcement::tenSeconds, clock.windowCloses - 10s);
    }
    // With results at 75 s and latestResults at 90 s, a ball that rolls at 80 s puts off the end,
    // but from 90 s on nobody is waited for. Presence is looked at between these two instants
    // alone, thanks to the order of the conditions.
    if (now < clock.results || (now < clock.latestResults && isAnybodyAwaited(clock))) return false;
    // This may be looked at late: the clock goes on as if it were not.
    battleMatch.resultsAt = std::min(now, clock.latestResults);
    for (auto& one : endStage(apart)) finished.push_back(one);
    return true;
}

// Returns whether the next stage has begun.
bool BattleReferee::closeStage() {
    const Instant complete = *battleMatch.resultsAt + BattleClock::resultsAreShown;
    if (server.now() < complete) return false;
    // goOn may come here many times while the next stage is not due, and the exchange lets the
    // event out the first time only.
    if (!std::exchange(battleMatch.isStageCompleteTold, true)) tell(everybody(), made<BattleStageCompleteEvent>());
    const Instant next = complete + BattleClock::untilNextStage;
    if (server.now() < next) return false;
    // The stage starts at the planned instant and not at now, so a late call does not push back
    // the stages that follow.
    beginStage(battleMatch.stage + 1, next);
    return true;
}

std::vector<BattleReferee::Finished> BattleReferee::endStage(OneByOne& apart) {
    // The furthest instant lets balls count that still roll when latestResults has ended the
    // waiting.
    const BattleStageLeaderboard table = field.table(battle, id, battleMatch, Instant::max());
    battleMatch.complete.push_back(table);
    const bool isFinalStage = battleMatch.stage + 1 == battle.stages();
    // A player who has come through a cut ends no lower than its line, even if a star has come along without a place.
    const int mostPlaces = battleMatch.stage == 0 ? division().maxParticipants
                                                  : battle.stage(battleMatch.division, battleMatch.stage - 1).cutLine;
    std::vector<Finished> finished;
    for (auto& player : battleMatch.players) {
        if (player.place) continue;
        const HolePlayed played{.on = occasion(), .strokes = player.strokes(), .isHoled = false, .shots = player.shots};
        if (player.strokes() > 0)
            apart("the holes of " + id, player.userId,
                  [&] { server.tell(server.callOf(server.player(player.userId)), played); });
        // The row is used unchecked, so the table has to hold one for each player without a place,
        // even for those who took no shot. The rank in it may be empty: then the player's form
        // learns nothing from this stage.
        const auto rank = table.find(player.userId)->rank;
        if (rank) server.player(player.userId).change<BattleForm>().learn(*rank, int(table.rows.size()));
        if (!isFinalStage && table.isAdvancing(player.userId)) continue;
        // A rank of 18 with 16 places gives place 16; no rank in a table of 12 rows gives place
        // 12. Having a place is what marks a player as out: later stages open no window for them
        // and do not wait for them.
        player.place = std::min(rank.value_or(int(table.rows.size())), mostPlaces);
        // This points into battleMatch.players, so that list must not change while the result of
        // goOn is in use.
        finished.push_back({&player, battleMatch.stage, isFinalStage});
    }
    battleMatch.isOver = isFinalStage;
    tell(everybody(), results());
    if (isFinalStage)
        tell(everybody(), made<BattleMatchCompleteEvent>());
    else
        announce(Announcement::lowerHalf, server.now());
    return finished;
}

// --- shots

void BattleReferee::afterShot(MatchPlayer& player) {
    openWindow(player);
    news.clear();  // the table says it all
}

void BattleReferee::show(const std::shared_ptr<UserShotTakenAction>& shot) {
    // Any other kind of shot leaves counted null, which also drops the shot before it.
    counted = std::dynamic_pointer_cast<BattleUserShotTakenAction>(shot);
    if (!counted) return;
    BattlePlayer& player = *battleMatch.find(shot->userId);
    const auto lies = holeInPlay().greenAt(shot->shotReplayData->results.stopPosition);
    using enum HoleInPlay::Green;
    // The client's own score serves just for this choice at the edge; further down it is replaced
    // by the one worked out here.
    const bool isOnGreen = lies == On || (lies == AtEdge && counted->score > 0);  // at the edge the client sees more
    const BattleScore score = BattleScore::of(division().tiebreakerPoints.value_or(BattleConfig::TiebreakerPoints()),
                                              battle.config->scoreMultiplier, isOnGreen && !player.isOutOfPlay,
                                              player.isHoled, *player.feet - Cup::innerLip);
    counted->score = score.points;
    player.ballId = counted->ballId;
    // restsAt is what isAnybodyAwaited looks at to see whether the last ball still rolls. The
    // swing time comes from the client and is held within a range: 75 becomes 60, and -1 becomes
    // 0.
    player.balls.push_back({.points = score.points,
                            .feet = *player.feet,
                            .isHoled = player.isHoled,
                            .restsAt = player.landedAt,
                            .aimSwingTime = std::clamp(counted->aimSwingTime, 0.0f, 60.0f)});
    // Comes after the ball has been added, since the tables that decide about a new leader have to
    // include it.
    announceShot(player);
}

// Gear is used up with the first shot of each stage. A player who comes back plays the stage with the same.
GearUsedUp BattleReferee::useGear(ServerCall& call) {
    const GearUsedUp used = MatchReferee::useGear(call);
    auto& data = call.player.change<User>().battleUserData;
    // Asking contains first matters, as the square brackets would add an empty entry for a battle
    // that the player has not entered. Without a match to note it in, the gear is still used up.
    if (!data || !data->activeEntries.contains(battle.id) || !data->activeEntries[battle.id].activeMatch) return used;
    auto& match = *data->activeEntries[battle.id].activeMatch;
    match.consumedBallStageIndex = match.consumedPinsStageIndex = battleMatch.stage;
    match.consumedBallId = used.ballId, match.consumedPinIds = used.pinIds;
    // Handed over last, when the entry already holds the stage and the gear.
    call.sideband().battleUserData = data;
    return used;
}

}
