/*
 * Decides whose tournament round can be watched, and turns a resident's round into a stream of
 * packets. WatchedRounds answers the server's questions about watching; for a resident on the
 * course it hands out a ResidentRoundStream. That stream is pulled through until(), which lets out
 * what is due and prepares the next hole once its queue has run empty. The shots of a hole are
 * spread over the time up to its end in the round, so the picture keeps pace with the table. What
 * has been handed out isn't repeated, so until() needs moments that don't go back.
 */
#include "features/tournaments/server/WatchedRounds.h"

#include "features/leaderboards/server/LeagueGroup.h"
#include "features/matches/MatchInfo.h"
#include "features/matches/server/BlownBall.h"
#include "features/matches/server/ShotLanding.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/server/ResidentShot.h"
#include "features/tournaments/TournamentModeEvents.h"
#include "features/tournaments/server/RoundReferee.h"
#include "server/GameDataPage.h"
#include "server/RecordedGolf.h"

namespace Game {

namespace {

// Between the end of one hole and the first shot on the next one.
constexpr Duration readsCard = 4s, readsStandings = 5s, holeComes = 3s, leaves = 4s;

// Seconds. Nothing moves meanwhile, unlike the ring before other shots.
constexpr float longestOverPutt = 6;

}

// Actions carry seconds since the tee time: something that happens 12 minutes into the round gets
// 720.
float ResidentRoundStream::secondsOfRound(Instant when) const { return float(toSeconds(when - round.teeTime)); }

void ResidentRoundStream::add(Instant when, std::shared_ptr<SpectatorStreamPacket> packet) {
    due.push_back({when, [packet = std::move(packet)] { return packet; }});
}
// Writes the time into the action itself, so each call needs an action of its own.
void ResidentRoundStream::tell(Instant when, std::shared_ptr<ReplayGameAction> action) {
    action->time = secondsOfRound(when);
    add(when, std::make_shared<SpectatorGameActionPacket>(std::move(action)));
}

SpectatorStreamPackets ResidentRoundStream::until(Instant when) {
    SpectatorStreamPackets packets;
    // No inventory yet means that this is the first call. Holes that are already over are passed
    // by, and the present one is caught up in one go, as all its packets up to now are due.
    if (!inventory) {
        const auto over = std::ranges::upper_bound(round.doneAt, when) - round.doneAt.begin();
        // With holes done at minutes 5, 9 and 14, a watcher who comes at minute 9 starts with
        // index 2. One who comes at minute 20 would get 3, which the cap turns into the last hole,
        // 2.
        nextHole = std::min(std::size_t(over), round.doneAt.size() - 1);
        begin();
    }
    for (;;) {
        while (next < due.size() && due[next].when <= when) packets.push_back(due[next++].make());
        // Something left in the queue lies in the future, so the caller has to come back later.
        // Only an empty queue leads on to the next hole.
        if (next < due.size() || nextHole >= round.doneAt.size()) return packets;
        prepare(nextHole++);
    }
}

void ResidentRoundStream::begin() {
    inventory = std::make_shared<Inventory>(round.golfer->inventory());
    // Trophies are taken as of the tee time here and for each shot, so that the two agree however
    // late somebody begins to watch.
    RoundStart start(inventory, round.golfer->record(server, round.teeTime).trophies, group.division, stage);
    start.manifestId = keepGround(server, groundNameOf(group.tournament->id), group.tournament->end()).manifestId;
    add(round.teeTime,
        std::make_shared<InitializeSpectatorGamePacket>(round.golfer->id, group.id(), round.teeTime, start));
    tell(round.teeTime, std::make_shared<GameModeStartedEvent>());
}

// --- a hole

void ResidentRoundStream::prepare(std::size_t hole) {
    due.erase(due.begin(), due.begin() + std::ptrdiff_t(next));
    next = 0;
    // If the hole before was done at 10:00:00, the standings come at 10:00:04, this hole loads at
    // 10:00:09 and its first shot begins at 10:00:12. The standings thus fall before the next hole
    // begins, and holes can be queued one after the other.
    const Instant begins = hole == 0 ? round.teeTime : round.doneAt[hole - 1] + readsCard + readsStandings,
                  ends = round.doneAt[hole];
    playHole(hole, begins);

    auto complete = std::make_shared<TournamentHoleCompleteEvent>();
    complete->holeIndex = int(hole), complete->finalShotIndex = round.holes[hole].strokes;
    complete->matchId = group.id(), complete->division = group.division;
    complete->matchScorecard = std::make_shared<MatchScorecard>();
    auto& card = complete->matchScorecard->playerScorecards[round.golfer->id];
    // The card runs up to and including this hole, hence the one more: after index 2 it has three
    // scores.
    card.holeScores.assign(round.holes.begin(), round.holes.begin() + std::ptrdiff_t(hole) + 1);
    tell(ends, std::move(complete));
    // Made only when it falls due, so the table is the one of that moment. The function holds
    // `this`, so the stream must stay where it is while the entry waits.
    due.push_back({ends + readsCard, [this] { return standings(); }});
    if (hole + 1 == round.doneAt.size())
        tell(ends + readsCard + readsStandings + leaves, std::make_shared<GameModeEndedEvent>());
    // until() stops at the first entry that isn't due, so the queue has to be in order of time.
    // Entries of the same moment stay in the order in which they were added.
    std::ranges::stable_sort(due, {}, &Due::when);
}

std::shared_ptr<SpectatorStreamPacket> ResidentRoundStream::standings() {
    auto shown = std::make_shared<TournamentHoleCompleteContinueEvent>();
    shown->time = secondsOfRound(server.now());
    shown->leaderboard = std::make_shared<TournamentLeaderboard>(tables.table(group, stage));
    shown->entry = std::make_shared<TournamentEntry>();
    shown->entry->tournamentId = group.tournament->id;
    shown->entry->division = group.division;
    shown->entry->tournamentInstanceId = group.id();
    return std::make_shared<SpectatorGameActionPacket>(std::move(shown));
}

// The resident thinks before each shot, so that the hole ends at the time that the table has for it.
void ResidentRoundStream::playHole(std::size_t hole, Instant begins) {
    const auto& division = *group.tournament->division(group.division);
    const auto& planned = group.stage(stage).holeInfo.at(hole);
    const auto* course = gameDataOf(server).courseConfig.get(planned.course);
    const std::string made = groundOf(server, groundNameOf(group.tournament->id)).made;
    const RecordedGolf golf(made, course ? (*course)->asset : "", planned.hole);
    const auto* played = golf.findRound(int(division.teeType), round.holes[hole].strokes, round.golfer->skill);

    auto loaded = std::make_shared<TournamentLoadHole>();
    loaded->holeIndex = int(hole), loaded->stageIndex = stage, loaded->division = group.division;
    loaded->startingPin = played ? played->pin : 0;
    tell(begins, std::move(loaded));
    // Without a recording the hole still loads, and prepare() still completes it on time; just no
    // ball is seen.
    if (!played) return;

    const Instant first = begins + holeComes;
    std::vector<ReplayShotData> shots = golf.shotsOf(*played);
    auto mode = std::make_shared<TournamentReplayGameModeData>();
    mode->needleSpeed = float(division.needleSpeed) / 100;
    mode->tournamentName = group.tournament->config->displayName;
    mode->divisionType = group.division;
    float needed = 0;
    const auto before = [](std::size_t shot) { return shot == 0 ? BeforeShot::Film : BeforeShot::Message; };
    for (std::size_t i = 0; i < shots.size(); ++i) needed += quickestShot(shots[i], before(i));
    // The time for thinking is what the shots themselves don't need. If they need more than there
    // is, it is 0.
    const float left = std::max(float(toSeconds(round.doneAt[hole] - first)) - needed, 0.0f);
    const auto isPutt = [](const ReplayShotData& shot) { return shot.shotSetupData->IsPutting(); };
    const auto putts = float(std::ranges::count_if(shots, isPutt)), others = float(shots.size()) - putts;
    // Time is shared out evenly, but a putt gets 6 seconds at most and the other shots take the
    // rest. With 60 seconds for two putts and two others, the even share of 15 becomes 6 for a
    // putt and (60 - 12) / 2 = 24 for another shot. With putts alone there is nobody to take the
    // rest, so the limit doesn't apply.
    const float overPutt = others > 0 ? std::min(left / float(shots.size()), longestOverPutt) : left / putts;
    const float overOther = others > 0 ? (left - putts * overPutt) / others : 0;

    const MatchHoleInfo everybodys = holeOfRound(group.tournament->id, division, stage, int(hole));
    const Vec3 north = HoleInPlay(made, (*course)->asset, planned.hole, 0, played->pin).north;
    Instant now = first;
    for (std::size_t i = 0; i < shots.size(); ++i) {
        ReplayShotData& shot = shots[i];
        shot.userId = round.golfer->id, shot.createdTime = now, shot.gameModeData = mode;
        shot.inventory = inventory, shot.maxTrophyCount = round.golfer->record(server, round.teeTime).trophies;
        shot.startingBallId = inventory->selectedBag().selectedBallId;
        shot.startingPinIds = inventory->selectedBag().selectedPinIds;
        if (const auto wind = roundWind(everybodys, int(i))) letWindBlow(shot, *wind, north);
        shot.shotIndex = int(i), shot.eventHoleIndex = int(hole), shot.holeAttempt = 0;
        // The text is made of group, hole and shot; nothing about the watcher or the present
        // moment goes into it.
        const Random chance = round.golfer->chance(group.id() + " " + std::to_string(hole) + " " + std::to_string(i));
        const float thinks = isPutt(shot) ? overPutt : overOther;
        for (auto& [time, packet] : residentShot(shot, before(i), thinks, chance)) add(now + seconds(time), packet);
        // Added after the packets of the shot although it may be due before some of them; the
        // sorting in prepare() puts it in its place.
        if (i == 0) tell(now + 1s, std::make_shared<TournamentReadyGoEvent>());
        now += seconds(quickestShot(shot, before(i)) + thinks);
    }
}

WatchedRounds::WatchedRounds(GameServer& server, TournamentPlans& plans, TournamentTables& tables,
                             TournamentEntries& entries)
    : server(server), plans(plans), tables(tables), entries(entries) {
    server.hear<WatchAsked>([this](ServerCall&, const WatchAsked& asked) {
        if (asked.mode == GameModeType::Tournament) letWatch(asked);
    });
    server.hear<StreamOffered>([this](ServerCall& call, const StreamOffered& offered) {
        // Adds to the answer with "or", so that a yes from somebody else stays a yes.
        offered.isWanted |= this->entries.refereeOf(call, offered.matchId).has_value();
    });
}

void WatchedRounds::letWatch(const WatchAsked& asked) {
    const auto tournament = plans.find(asked.eventId);
    const auto stage = tournament ? tournament->stageOn(server.now()) : std::nullopt;
    if (!stage) return;
    // For a connected player it is enough to say whether a round is under way; a stream is made
    // here only for residents.
    if (ServerPlayer* player = server.findPlayer(asked.userId)) {
        asked.isPlaying = !entries.roundUnderWay(*player, asked.eventId).empty();
        return;
    }
    // The question names no division, so each is searched for a resident with this id whose round
    // is on now.
    for (auto& division : tournament->config->divisions) {
        const TournamentGroup group{tournament, division.divisionType};
        const auto* round = tables.residentRound(group, *stage, asked.userId);
        if (!round || !round->isOn(server.now())) continue;
        asked.isPlaying = true;
        asked.resident = std::make_unique<ResidentRoundStream>(server, tables, group, *stage, *round);
        return;
    }
}

WatchedRounds::Watching WatchedRounds::of(ServerPlayer& player, const TournamentPointer& tournament) {
    const auto stage = tournament->stageOn(server.now());
    if (!stage) return {};
    // The player's own round goes first: whoever plays is shown to others and watches nobody.
    if (!entries.roundUnderWay(player, tournament->id).empty()) return {player.id, othersThan(player.id)};
    for (auto& id : playersIn(*tournament))
        if (id != player.id) return {id, {player.id}};
    const std::string resident = residentIn(player, tournament, *stage);
    return resident.empty() ? Watching{} : Watching{resident, {player.id}};
}

std::set<std::string> WatchedRounds::othersThan(const std::string& id) const {
    constexpr std::size_t most = 10;  // they stand for all
    std::set<std::string> others;
    for (auto& each : server.playerIds())
        if (each != id && others.size() < most) others.insert(each);
    return others;
}

// Looks them up once for all tournaments and all askers of this moment: there may be hundreds.
const std::vector<std::string>& WatchedRounds::playersIn(const Tournament& tournament) {
    // The exchange stores the present moment and gives back the earlier one, so the lists are
    // built once and then serve until now() moves on.
    if (std::exchange(playersSeenAt, server.now()) != server.now()) {
        playing.clear();
        for (ServerPlayer* player : server.connectedPlayers()) {
            bool isStreamed = false;
            server.tell(server.callOf(*player), StreamAsked{player->id, isStreamed});
            const auto& data = player->get<User>().tournamentUserData;
            if (!isStreamed || !data) continue;
            for (auto& [id, entry] : data->activeEntries)
                if (const std::string match = entries.roundUnderWay(*player, id);
                    !match.empty() && isListening(*player, match))
                    playing[id].push_back(player->id);
        }
    }
    // A tournament that nobody plays gets an empty list. The reference holds until the lists are
    // cleared at a later moment.
    return playing[tournament.id];
}

std::string WatchedRounds::residentIn(ServerPlayer& player, const TournamentPointer& tournament, int stage) {
    // The player's own division comes first and turns up again among the others, which only
    // repeats a search that found nobody. It may be missing from this tournament, hence the check
    // below.
    std::vector<DivisionType> wanted{highestDivisionOf(server, player)};
    for (auto& division : tournament->config->divisions) wanted.push_back(division.divisionType);
    for (const DivisionType type : wanted)
        if (tournament->division(type))
            if (const std::string id = residentOf({tournament, type}, stage); !id.empty()) return id;
    return {};
}

// Stays with the same resident until that round is finished.
std::string WatchedRounds::residentOf(const TournamentGroup& group, int stage) {
    std::string& chosen = residents[group.idOf(stage)];
    const auto* round = chosen.empty() ? nullptr : tables.residentRound(group, stage, chosen);
    if (!round || !round->isOn(server.now())) round = tables.onCourse(group, stage, server.now());
    // `chosen` refers into the map, so this remembers the choice for the next asker too; an empty
    // text means that nobody is on the course.
    return chosen = round ? round->golfer->id : "";
}

}
