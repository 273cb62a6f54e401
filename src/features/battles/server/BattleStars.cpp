/*
 * Decides which golfers a battle with stars features for a player, finds the match in which one of
 * them can be watched, and makes the packet stream for a watched resident. A request goes through
 * letWatch, which returns the match id and, for a resident, leaves a stream in the request. That
 * stream reads the shared BattleMatch anew on each call of `until` and keeps a queue of timed
 * packets: an opening, then the balls and timers of a stage, then its result. Star ids are cached
 * by battle and division, since both the view and the request need them.
 */
#include "features/battles/server/BattleStars.h"

#include <numeric>

#include "features/battles/BattleModeEvents.h"
#include "features/battles/server/BattleReferee.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/server/ResidentShot.h"

namespace Game {

static constexpr Duration untilGetReady = 5s;  // before the countdown, for reading the intro
static constexpr Duration picksNextBall = 500ms;

// A resident in a battle, as players see it who watch: the running stage from its beginning on, and each stage after
// it, until the resident is out. The balls are those of the table, and they fly at the times that it gives.
class ResidentBattleStream final : public WatchedResident {
public:
    ResidentBattleStream(GameServer& server, BattleField& field, BattlePointer battle, std::string matchId,
                         const Resident& golfer)
        : server(server), field(field), battle(std::move(battle)), matchId(std::move(matchId)), golfer(golfer) {}

    // Catches up with the match first, then gives what is due by `when`. The order counts: begin
    // sets `start`, from which action times are measured, and a stage has to be queued before its
    // end is, because both may have happened since the last call.
    SpectatorStreamPackets until(Instant when) override {  // none before the battle has begun
        SpectatorStreamPackets packets;
        if (!server.shared().has<BattleMatch>(matchId)) return packets;
        const BattleMatch& match = server.shared().get<BattleMatch>(matchId);
        // Stops at the first packet that is not due yet, so it relies on `due` being sorted.
        // `next` moves past what was given, and no packet goes out twice.
        const auto give = [&] {
            while (next < due.size() && due[next].when <= when) packets.push_back(due[next++].packet);
        };
        if (!inventory) begin(match);
        if (match.stage != stage) {
            // Has to come before the check below, which returns early for a resident who is out.
            // `stage` stays unchanged in that case, so later calls come through here again and
            // still give the rest of the queue.
            give();
            // The table that leads to stage n is complete[n - 1]: for stage 2 it is the one at
            // index 1. Stage 0 has none before it.
            const bool isIn =
                match.stage == 0 || match.complete.at(std::size_t(match.stage) - 1).isAdvancing(golfer.id);
            if (!isIn) return packets;
            playStage(match);
        }
        // A stage has its table once there are more tables than its index: stage 1 needs two.
        // `isStageOver` keeps the result from being queued again on the next call.
        if (!isStageOver && match.complete.size() > std::size_t(stage)) endStage(match);
        give();
        return packets;
    }

private:
    struct Due {
        Instant when;
        std::shared_ptr<SpectatorStreamPacket> packet;
    };

    // Runs once, as a set `inventory` marks it done. `start` is the beginning of the stage that
    // runs at the first call, so for somebody who comes in stage 2 the times count from there and
    // not from the start of the battle.
    void begin(const BattleMatch& match) {
        start = match.stageStart;
        inventory = std::make_shared<Inventory>(golfer.inventory());
        RoundStart round(inventory, golfer.record(server, start).trophies, match.division, match.stage);
        round.manifestId = battle->ground.manifestId;
        add(start, std::make_shared<InitializeSpectatorGamePacket>(golfer.id, matchId, start, round));
        tell<GameModeStartedEvent>(start);
    }

    // Drops what was given and resets `next`; packets of the earlier stage that are still waiting
    // stay and are sorted in with the new ones.
    void playStage(const BattleMatch& match) {
        due.erase(due.begin(), due.begin() + std::ptrdiff_t(next));
        next = 0, stage = match.stage, isStageOver = false;
        const BattleClock clock = match.clock(*battle->config);
        // Compares addresses, not ids: the golfer held here must be the very object that the field
        // refers to.
        for (auto& resident : field.playingResidents(*battle, matchId, match))
            if (resident.golfer == &golfer) playBalls(match, resident.balls);

        const auto& settings = battle->config->stages.at(std::size_t(stage));
        auto& intro = tell<BattleStageIntroSetDataEvent>(match.stageStart);
        intro.stage = settings.stage, intro.secondsPerRound = settings.secondsPerRound;
        intro.cutLine = battle->stage(match.division, stage).cutLine;
        intro.finalStage = stage + 1 == battle->stages();
        tell<BattleTimerEmptyEvent>(match.stageStart);
        // If input is told 12 s after the stage starts, this comes at 7 s, and the intro has the
        // time before it.
        tell<BattleTimerGetReadyEvent>(clock.inputTold - untilGetReady);
        tell<BattleTimerReadyGoEvent>(clock.inputTold);
        auto& timer = tell<BattleShowTimerEvent>(clock.windowOpens);
        timer.stageEndTime = clock.windowCloses, timer.stageDuration = clock.windowCloses - clock.windowOpens;
        tell<BattleTimerTimesUpEvent>(clock.windowCloses);
        // The balls were added before the intro and timers, so the queue is out of order until
        // here. Stable, so that the intro stays ahead of the empty timer, which has the same time.
        std::ranges::stable_sort(due, {}, &Due::when);
    }

    // The resident thinks for as long as the table leaves time. Where that is too little, a ball comes a little later.
    void playBalls(const BattleMatch& match, const std::vector<BattleField::ResidentBall>& balls) {
        auto mode = std::make_shared<BattleReplayGameModeData>();
        mode->needleSpeed = float(battle->division(match.division)->needleSpeed) / 100;
        mode->battleId = matchId, mode->divisionType = match.division;
        mode->battleDisplayName = battle->config->name;
        std::vector<int> best;
        // The moment from which a shot's packets are timed: at first when input is told, later
        // when the ball before has come to rest and 500 ms have passed.
        Instant from = match.clock(*battle->config).inputTold;
        for (auto& ball : balls) {
            const BeforeShot before = ball.shotIndex == 0 ? BeforeShot::Countdown : BeforeShot::NextBall;
            ReplayShotData shot = recordOf(match, ball);
            shot.createdTime = from, shot.gameModeData = mode;
            const Instant earliest = from + seconds(untilLetGo(shot, before));
            // Say `from` is 10 s and the shot needs 3 s, so `earliest` is 13 s. If the table lets
            // go at 12 s, `late` is 1 s and `thinks` is 0; if it does at 15 s, `late` is 0 and
            // `thinks` is 2 s.
            const Duration late = std::max(earliest - ball.letGoAt, Duration());
            // The spaces keep the texts apart: without them stage 1, ball 11 and stage 11, ball 1
            // would both end in 111.
            const Random chance =
                golfer.chance(matchId + " " + std::to_string(stage) + " " + std::to_string(ball.shotIndex));
            const float thinks = float(toSeconds(ball.letGoAt + late - earliest));
            for (auto& [time, packet] : residentShot(shot, before, thinks, chance)) add(from + seconds(time), packet);
            tellPoints(ball, shot, late, best);
            // The delay is carried on, so a late ball pushes the next one back until the table
            // leaves enough spare time to make up for it.
            from = ball.restsAt + late + picksNextBall;
        }
    }

    // Needs `inventory` and `start`, so begin must have run. The stage is passed on as the hole
    // index.
    ReplayShotData recordOf(const BattleMatch& match, const BattleField::ResidentBall& ball) const {
        ReplayShotData shot = field.recordOf(*battle, match, ball);
        shot.userId = golfer.id;
        shot.inventory = inventory, shot.maxTrophyCount = golfer.record(server, start).trophies;
        shot.startingBallId = inventory->selectedBag().selectedBallId;
        shot.startingPinIds = inventory->selectedBag().selectedPinIds;
        shot.shotIndex = ball.shotIndex, shot.eventHoleIndex = stage, shot.holeAttempt = 0;
        return shot;
    }

    // Tells what the ball is worth, and what it adds to `best`: the scores that count, the highest first. `late`: so
    // much later than the table has it.
    void tellPoints(const BattleField::ResidentBall& ball, const ReplayShotData& shot, Duration late,
                    std::vector<int>& best) {
        const auto counting = std::size_t(battle->config->topScoreCount);
        // Judged before the ball joins `best`. With three that count and 90, 70, 50 in it, a 50 is
        // still a top score and a 40 is not. `best.back()` is reached only when the list is full,
        // so never on an empty one.
        const bool isTop = counting > 0 && ball.points > 0 && (best.size() < counting || ball.points >= best.back());
        auto worth = std::make_shared<ApproachShotSetDataEvent>();
        // Counts from the beginning of this shot, unlike the times in `tell`; playBalls must have
        // set `createdTime`.
        worth->time = float(toSeconds(ball.letGoAt + late - *shot.createdTime));
        worth->score = ball.points, worth->topX = isTop ? battle->config->topScoreCount : 0;
        add(ball.letGoAt + late, std::make_shared<SpectatorUserActionPacket>(shot, std::move(worth)));

        // With two scores that count and 90, 70 so far, an 80 makes the list 90, 80 and the sum
        // goes from 160 to 170. A 60 is cut off again, the sum stays, and no update is told. A
        // count of 0 keeps all scores.
        const int before = std::accumulate(best.begin(), best.end(), 0);
        if (ball.points > 0) best.push_back(ball.points);
        std::ranges::sort(best, std::greater());
        if (counting > 0 && best.size() > counting) best.resize(counting);
        const int points = std::accumulate(best.begin(), best.end(), 0);
        if (points == before) return;
        auto& update = tell<BattlePointsUpdateEvent>(ball.restsAt + late);
        update.stagePoints = before, update.targetStagePoints = points;
    }

    // Tells the result as the table has it, and whether the resident goes on.
    void endStage(const BattleMatch& match) {
        isStageOver = true;
        const BattleStageLeaderboard& table = match.complete.at(std::size_t(stage));
        const auto* row = table.find(golfer.id);
        // Not before the last queued packet, so the result waits for balls that came late, and
        // `due` stays sorted without another sort.
        const Instant when = std::max(match.resultsAt.value_or(server.now()), due.empty() ? start : due.back().when);
        if (row) {
            auto& result = tell<RoundStatsUpdateEvent>(when);
            result.score = row->points, result.shots = row->shotCount, result.holeOuts = row->holeOutCount;
            result.totalFeetFromPin =
                std::accumulate(row->bestShotDistances.begin(), row->bestShotDistances.end(), 0.0f);
            result.averageShotTime = row->shotCount > 0 ? row->aimSwingTimeTotal / float(row->shotCount) : 0;
            result.scorePercentiles = field.statsOfAll(*battle, stage).scorePercentiles;
        }
        // Of three stages, index 2 ends the game in any case; 0 and 1 end it only for a resident
        // who does not advance.
        if (stage + 1 == battle->stages() || !table.isAdvancing(golfer.id)) tell<GameModeEndedEvent>(when);
    }

    void add(Instant when, std::shared_ptr<SpectatorStreamPacket> packet) { due.push_back({when, std::move(packet)}); }
    // Queues the action first and returns it for the caller to fill in, so the packet has to hold
    // this same object and not a copy.
    template <class Action>
    Action& tell(Instant when) {
        auto action = std::make_shared<Action>();
        action->time = float(toSeconds(when - start));
        add(when, std::make_shared<SpectatorGameActionPacket>(action));
        return *action;
    }

    GameServer& server;
    BattleField& field;
    const BattlePointer battle;
    const std::string matchId;
    // A reference, so the resident must outlive the stream.
    const Resident& golfer;
    std::shared_ptr<Inventory> inventory;  // none before the first packet
    Instant start{};                       // the actions' times count from here
    std::vector<Due> due;                  // of the present stage, in order
    std::size_t next = 0;
    // No stage has this index, so the first call sees a new stage even at stage 0.
    int stage = -1;
    bool isStageOver = false;
};

// The order of the ids counts too: a spectator with a and b gets "watches a b", with b and a
// another text.
std::string BattleStars::View::text() const {
    std::string all = isSpectator ? "watches" : "";
    for (auto& id : featured) all += " " + id;
    return all;
}

const BattleEntry* BattleStars::entryOf(ServerPlayer& player, const Battle& battle) const {
    const auto& data = player.get<User>().battleUserData;
    return data ? data->activeEntries.get(battle.id) : nullptr;
}

BattleStars::View BattleStars::seenBy(ServerPlayer& player, const Battle& battle) {
    if (!battle.plan->isWithStars) return {};
    const BattleEntry* entry = entryOf(player, battle);
    const DivisionType division = entry ? entry->division : highestDivisionOf(server, player);
    View view{.featured = {}, .isSpectator = !entry};
    const auto& entrants = server.shared().get<BattleLobby>(battle.id).entrants;
    // For a player with an entry, the first entrant of the same division; for a spectator the
    // condition is true at once, so the first entrant of any division.
    const auto first =
        std::ranges::find_if(entrants, [&](auto& entrant) { return !entry || entrant.division == division; });
    const bool isSelf = first != entrants.end() && first->userId == player.id;
    if (first != entrants.end() && !isSelf) view.featured.push_back(first->userId);
    if (const std::string& resident = starOf(battle, division); !resident.empty()) view.featured.push_back(resident);
    // Players come last in their own list, and only if somebody else is connected.
    if (isSelf && server.connectedPlayers().size() > 1) view.featured.push_back(player.id);
    return view;
}

// Goes by who could be watching, not by open streams: a player without an entry counts for their
// highest division alone.
bool BattleStars::isWatched(const Battle& battle, DivisionType division) {
    return battle.plan->isWithStars && std::ranges::any_of(server.connectedPlayers(), [&](ServerPlayer* player) {
               return !entryOf(*player, battle) && highestDivisionOf(server, *player) == division;
           });
}

std::string BattleStars::letWatch(ServerCall& call, const BattlePointer& battle, const WatchAsked& asked) {
    if (!battle->plan->isWithStars) return {};
    // Before the start there may be no match to search, so the player's view decides, and the id
    // is made from their highest division. Later the matches of all divisions are searched for the
    // golfer.
    if (!server.shared().get<BattleLobby>(battle->id).hasBegun) {
        if (!std::ranges::count(seenBy(call.player, *battle).featured, asked.userId)) return {};
        return letWatch(battle, highestDivisionOf(server, call.player), asked);
    }
    for (auto& division : battle->config->divisions) {
        const std::string id = BattleReferee::idOf(battle->id, division.divisionType);
        if (!server.shared().has<BattleMatch>(id)) continue;
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        const bool isHere = std::ranges::count(match.residents, asked.userId) ||
                            std::ranges::count(match.players, asked.userId, &BattlePlayer::userId);
        // The latest table decides. Before the first stage is complete there is none, and nobody
        // is out.
        const bool isOut = !match.complete.empty() && !match.complete.back().isAdvancing(asked.userId);
        if (isHere && !isOut && !match.isOver) return letWatch(battle, division.divisionType, asked);
    }
    return {};
}
// Makes the stream of a resident who is watched. Players' own clients send theirs.
std::string BattleStars::letWatch(const BattlePointer& battle, DivisionType division, const WatchAsked& asked) {
    const std::string matchId = BattleReferee::idOf(battle->id, division);
    // The request also carries the answer back: these members are written through a const
    // reference.
    asked.isPlaying = true;
    if (const Resident* golfer = findResident(server, asked.userId))
        asked.resident = std::make_unique<ResidentBattleStream>(server, field, battle, matchId, *golfer);
    return matchId;
}

const std::string& BattleStars::starOf(const Battle& battle, DivisionType division) {
    constexpr std::size_t mostKnown = 64;
    static const std::string none;
    if (!battle.plan->isWithStars) return none;
    // Emptying the map ends the life of references returned earlier, so a caller who keeps the id
    // has to copy it.
    if (residents.size() > mostKnown) residents.clear();
    // Creates an empty entry if there is none. Empty means that no star was found yet, so the
    // search is repeated on the next call.
    auto& chosen = residents[battle.id + std::string(enumText(division))];
    if (!chosen.empty()) return chosen;
    if (const Resident* star = BattleField::starOf(server, battle, division)) chosen = star->id;
    return chosen;
}

}
