/*
 * Takes players into the lobby of a battle, fixes when it begins and tells those inside and
 * outside who waits. join() puts the battle into `waiting`; from then on goOn() looks at it again
 * and again until it has begun, was missed or was called off. The entrants and the start live in
 * the shared BattleLobby, while the maps here only remember what was told and may be lost.
 * Actually beginning or ending a battle is left to `matches`.
 */
#include "features/battles/server/BattleLobbies.h"

#include "account/server/Newcomers.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "net/services/server/Maintenance.h"

namespace Game {

static constexpr Duration waitsAlone = 15s, waitsForOthers = 60s;
static constexpr Duration lobbyInterval = 2s;  // between two messages

// An estimate from skill and age, not a count of anything played. Skill 0.5 gives 0.175 a day, so
// 100 days after joining it is 17, cut down from 17.5. A joining date still ahead counts as 0
// days.
int finalRoundsOf(const Resident& resident, Instant now) {
    constexpr float least = 0.05f, most = 0.3f;  // a day, by their skill
    const double days = toSeconds(now - resident.joined) / toSeconds(24h);
    return int(std::max(days, 0.0) * double(least + (most - least) * resident.skill));
}

const char* BattleLobbies::join(ServerCall& call, const JoinBattleCommand::Params& params) {
    const auto battle = plans.find(params.battleId);
    if (!battle) return "UNKNOWN_BATTLE";
    if (schedule.stateOf(*battle) != BattleState::FILLING) return "BATTLE_ALREADY_STARTED";
    const bool isAlone = Newcomers::othersThan(server, call.player.id).empty();
    // An arranged start goes before both waiting times. These count from now, so what they give
    // depends on when this player joins.
    const Instant latest =
        schedule.arrangedStart(*battle).value_or(server.now() + (isAlone ? waitsAlone : waitsForOthers));
    // The earlier of calendar and waiting time, but never sooner than leastInLobby from now. A
    // player who is alone and joins ten minutes ahead starts in 15 seconds, or after leastInLobby
    // if that is longer.
    const Instant start =
        std::max(std::min(schedule.startOf(*battle), latest), server.now() + BattleSchedule::leastInLobby);
    // Nothing is kept or followed for a player who was refused.
    if (const char* why = enterBattle(call, *battle, start, params)) return why;
    plans.keepGround(*battle);
    follow(battle->id);
    return nullptr;
}

void BattleLobbies::goOn() {
    // The id is captured as a copy, since goOn(id) may erase the entry that it comes from.
    for (auto& [id, told] : waiting) server.later({}, [this, id] { goOn(id); });
}
void BattleLobbies::goOn(const std::string& id) {
    // Comes first, so that a lobby emptied by it is already treated as empty below.
    payBackAtMaintenance(id);
    const BattleLobby& lobby = server.shared().get<BattleLobby>(id);
    const auto battle = plans.find(id);
    Instant& told = waiting[id];
    // Reads `battle`, so it may be called only once that is known not to be null, as the order of
    // the condition below ensures.
    const auto isMissed = [&] { return schedule.startOf(*battle) + BattleSchedule::latestStart < server.now(); };
    // The host has called it off, the server has slept, or everybody has left.
    if (!battle || (!lobby.hasBegun && isMissed())) {
        matches.callOff(id);
        matches.forgetLobby(id);
        waiting.erase(id);
    } else if (lobby.hasBegun) {
        waiting.erase(id);
    } else if (lobby.entrants.empty()) {
        // An Instant() in `told` means that nothing is left to take back. Resetting it here lets
        // the others hear once, not at every turn, that the lobby is empty.
        if (std::exchange(told, {}) != Instant()) tellOthers(*battle);
    } else if (server.now() >= lobby.startsAt) {
        // The entry stays in `waiting` for now; the next turn sees hasBegun and erases it.
        matches.begin(battle);
    } else if (server.now() >= told + lobbyInterval) {
        told = server.now();
        tellThoseInside(*battle);
        tellOthers(*battle);
    }
}

bool BattleLobbies::isAnybodyIn() {
    return std::ranges::any_of(waiting, [this](auto& each) {
        const BattleLobby& lobby = server.shared().get<BattleLobby>(each.first);
        return !lobby.hasBegun && !lobby.entrants.empty();
    });
}
void BattleLobbies::moveAlong(Duration lost) {
    for (auto& [id, told] : waiting)
        server.later({}, [this, id, lost] {
            const BattleLobby& lobby = server.shared().get<BattleLobby>(id);
            // Checked again inside the call, because the battle may have begun or the lobby
            // emptied by the time it runs.
            if (!lobby.hasBegun && !lobby.entrants.empty()) server.shared().change<BattleLobby>(id).startsAt += lost;
        });
}

// Who can't play then would only lose the fee.
void BattleLobbies::payBackAtMaintenance(const std::string& id) {
    const auto& maintenance = server.shared().get<Maintenance>();
    if (!maintenance.isOn || server.shared().get<BattleLobby>(id).hasBegun) return;
    // Walks over a copy, so that the loop holds even if leaveLobby() takes the entrant out of the
    // list.
    for (auto& entrant : std::vector(server.shared().get<BattleLobby>(id).entrants)) {
        ServerPlayer* player = server.findPlayer(entrant.userId);
        if (player && maintenance.isClosedTo(player->id)) leaveLobby(server.callOf(*player), id);
    }
}

void BattleLobbies::letGo(const std::function<bool(const std::string& userId)>& isGone) {
    ServerState& shared = server.shared();
    for (auto& id : shared.names<BattleLobby>()) {
        // Looks before it asks for a changeable lobby, so that lobbies without a gone player are
        // left untouched.
        if (std::ranges::none_of(shared.get<BattleLobby>(id).entrants, isGone, &BattleEntrant::userId)) continue;
        auto& lobby = shared.change<BattleLobby>(id);
        std::erase_if(lobby.entrants, [&](auto& entrant) { return isGone(entrant.userId); });
        // The start was set for somebody who waited. Without entrants it must not stay, or the
        // lobby would come due for nobody.
        if (lobby.entrants.empty()) lobby.startsAt = {};
    }
}

// --- what is told

void BattleLobbies::tellThoseInside(const Battle& battle) {
    std::map<DivisionType, BattleUpdateLobbyMessage> standings;
    BattlePlayerCountUpdatedMessage count;
    count.battleId = battle.id, count.playerCount = golfersWaiting(server, battle);
    for (auto& entrant : server.shared().get<BattleLobby>(battle.id).entrants) {
        ServerPlayer* player = server.findPlayer(entrant.userId);
        if (!player || !player->isConnected()) continue;
        // The standing is the same for a whole division, so it is made once for the first
        // connected entrant of it and then reused.
        if (!standings.contains(entrant.division)) standings[entrant.division] = standingOf(battle, entrant.division);
        player->push<BattleTopic>(standings[entrant.division]);
        player->push<BattleTopic>(count);
    }
}

// Puts players and residents of one division into a single list, then sorts it twice: by coins for
// one board, by final rounds for the other. The bag of each golfer also adds one to the count of
// its selected ball.
BattleUpdateLobbyMessage BattleLobbies::standingOf(const Battle& battle, DivisionType division) {
    constexpr std::size_t mostLeaders = 24;
    BattleUpdateLobbyMessage message;
    message.battleId = battle.id;
    std::vector<BattleLobbyLeader> all;
    for (auto& entrant : server.shared().get<BattleLobby>(battle.id).entrants) {
        ServerPlayer* player = server.findPlayer(entrant.userId);
        if (entrant.division != division || !player) continue;
        const User& user = player->get<User>();
        all.push_back(
            {player->id, user.battleUserData->getTotalCoinsWon(), user.battleUserData->getTotalFinalRounds()});
        ++message.topBalls[user.inventory->selectedBag().selectedBallId];
    }
    for (const Resident* resident : residentsWaiting(server, battle, division)) {
        all.push_back({resident->id,
                       CoinsBoard::coinsOf(*resident, PlayedIn::Battle, server.now(), LeaderboardSpan::ALL_TIME),
                       finalRoundsOf(*resident, server.now())});
        ++message.topBalls[ballOf(*resident)];
    }
    // Taken from the whole list: with 40 golfers it says 40, though each board shows 24.
    message.divisionPlayerCount = int(all.size());
    std::ranges::sort(all, std::greater(), &BattleLobbyLeader::coins);
    // Sorting moves the elements and not the iterators, so `end` also fits the second order.
    const auto end = all.begin() + std::min(all.size(), mostLeaders);
    message.leadersCoins.assign(all.begin(), end);
    std::ranges::sort(all, std::greater(), &BattleLobbyLeader::finalRounds);
    message.leadersFinalRounds.assign(all.begin(), end);
    return message;
}

// Tells players outside the lobby, who may want to join. They hear of players alone, as soon as these have changed.
void BattleLobbies::tellOthers(const Battle& battle) {
    const BattleLobby& lobby = server.shared().get<BattleLobby>(battle.id);
    BattleUpdateLobbyMessage message;
    message.battleId = battle.id;
    // Begins with the battle's id, so even an empty lobby differs from the "" that is noted for a
    // player inside.
    std::string names = battle.id;
    for (auto& entrant : lobby.entrants) {
        message.leadersCoins.push_back({.userId = entrant.userId});
        names += " " + entrant.userId;
    }
    message.leadersFinalRounds = message.leadersCoins;
    message.divisionPlayerCount = int(message.leadersCoins.size());
    for (ServerPlayer* player : server.connectedPlayers()) {
        if (!schedule.isTold(player->id)) continue;
        const bool isIn = lobby.find(player->id);
        // The exchange comes first in the condition, so it also runs for players inside and notes
        // "" for them. Once they leave, the names differ and they are told again. Somebody who
        // already heard "b1 u7" gets nothing until that text changes.
        if (std::exchange(toldNames[player->id], isIn ? "" : names) != names && !isIn)
            player->push<BattleTopic>(message);
    }
}

const std::string& BattleLobbies::ballOf(const Resident& resident) {
    auto& ball = balls[resident.number];
    // The inventory is asked for once per resident; later calls take the ball from the map.
    if (ball.empty()) ball = resident.inventory().selectedBag().selectedBallId;
    return ball;
}

}
