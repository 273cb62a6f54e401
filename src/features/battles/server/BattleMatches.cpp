/*
 * Runs battles from the moment the lobby closes until they are forgotten. begin() makes a match
 * for each division that is played, goOn() then lets a BattleReferee judge whatever is due, and
 * judge() hands out prizes and closes the battle for its players. callOff() ends a battle early
 * and pays back those who were still in it. The matches live in the shared state, while `running`
 * holds the ids to look after, including finished ones that are still remembered.
 */
#include "features/battles/server/BattleMatches.h"

#include "features/battles/server/BattleEntries.h"
#include "features/battles/server/BattleForm.h"
#include "features/clubs/server/ChatPage.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/news/server/Letters.h"

namespace Game {

static constexpr Duration remembersFor = 24h;

// Gives a referee only to a player of that match, and none if the id is of another kind, the match
// is gone or its battle is no longer planned.
std::optional<BattleReferee> BattleMatches::refereeOf(const ServerCall& call, const std::string& matchId) {
    if (!matchId.starts_with(BattleReferee::idBegins) || !server.shared().has<BattleMatch>(matchId)) return {};
    const auto battle = plans.find(matchOf(matchId).battleId);
    const bool isTheirs = std::ranges::count(matchOf(matchId).players, call.player.id, &BattlePlayer::userId);
    if (!battle || !isTheirs) return {};
    return std::optional<BattleReferee>(std::in_place, server, field, battle, matchId);
}
bool BattleMatches::isPlaying(const std::string& userId) const {
    return std::ranges::any_of(server.shared().names<BattleMatch>(), [&](auto& id) {
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        return !match.isOver && std::ranges::any_of(match.players, [&](const BattlePlayer& player) {
            // A place is given when a player is out, so somebody who has dropped out is free
            // although the match goes on.
            return player.userId == userId && !player.place;
        });
    });
}
void BattleMatches::showShot(const BattleReferee& referee) {
    // `counted` is empty when the referee has accepted no shot, and then there is nothing to show.
    if (referee.counted) ghosts.shot(referee.id, referee.battleMatch, *referee.counted);
}

void BattleMatches::begin(const BattlePointer& battle) {
    auto& lobby = server.shared().change<BattleLobby>(battle->id);
    lobby.hasBegun = true;
    plans.keepGround(*battle);
    lobby.keepIt(server.now());
    for (auto& division : battle->config->divisions) {
        const std::string id = BattleReferee::idOf(battle->id, division.divisionType);
        std::vector<BattlePlayer> players;
        for (auto& entrant : lobby.entrants) {
            // Leaves out entrants whom the server no longer knows. Later steps rely on this when
            // they call server.player() without a check.
            if (entrant.division != division.divisionType || !server.findPlayer(entrant.userId)) continue;
            BattlePlayer player;
            player.userId = entrant.userId, player.usesMasteryPin = entrant.masteryPins > 0;
            MatchReferee::enter(server, id, player);
            players.push_back(std::move(player));
        }
        // A division without players is still played if its star is watched, so `players` may be
        // empty in a running match.
        if (players.empty() && !stars.isWatched(*battle, division.divisionType)) continue;
        auto& match = server.shared().change<BattleMatch>(id);
        match.battleId = battle->id, match.division = division.divisionType;
        match.planned = battle->config->startTime;
        match.players = std::move(players);
        // Players go first and residents fill up what is left: 50 places and 3 players leave 47.
        // More players than places leave 0, not a negative number that would turn into a huge one.
        const auto places = std::size_t(std::max(0, division.maxParticipants - int(match.players.size())));
        // The players must be in the match by now, since the residents' skills are set to equal
        // theirs.
        chooseField(server, match, BattleField::residentsOf(server, *battle, division.divisionType, places),
                    stars.starOf(*battle, division.divisionType));
        for (auto& player : match.players)
            beginBattleFor(server.callOf(server.player(player.userId)), *battle, player, id, server.now());
        BattleReferee(server, field, battle, id).begin();
        running.insert(id);
    }
    schedule.tellAll();
}

// --- what is due

void BattleMatches::goOn() {
    // A finished match is left alone until it is old enough to be forgotten.
    for (auto& id : running)
        if (!matchOf(id).isOver || isForgotten(matchOf(id))) server.later({}, [this, id] { goOn(id); });
}
void BattleMatches::goOn(const std::string& id) {
    const auto battle = plans.find(matchOf(id).battleId);
    // Paying back needs the match and its lobby, so it comes before forget() removes both. A
    // battle taken out of the plans is not remembered for a day.
    if (!battle) callOff(matchOf(id).battleId);  // by the host
    if (!battle || isForgotten(matchOf(id))) return forget(id);
    if (matchOf(id).isOver) return;
    if (server.now() >= BattleReferee::nextDue(matchOf(id), *battle->config)) judge(battle, id);
    // Read after judge(), which may have ended the stage or the match. What follows is for a stage
    // whose results are still open.
    const BattleMatch& match = matchOf(id);
    if (!match.isRunning()) return;
    // Before the window opens there are no shots to show and no standings to tell.
    if (server.now() < match.clock(*battle->config).windowOpens) return;
    field.prepareStats(*battle, match.stage);
    ghosts.goOn(*battle, id, match);
    if (!match.players.empty()) standings.tell(*battle, id, match);
}

bool BattleMatches::isAnyRunning() {
    // `running` also holds matches that are over, so its size alone does not answer this.
    return std::ranges::any_of(running, [this](auto& id) { return !matchOf(id).isOver; });
}
void BattleMatches::moveAlong(Duration lost) {
    for (auto& id : running)
        server.later({}, [this, id, lost] {
            const auto battle = plans.find(matchOf(id).battleId);
            if (battle && !matchOf(id).isOver) BattleReferee(server, field, battle, id).moveAlong(lost);
        });
}
void BattleMatches::callOffPlayed() {
    const auto isIn = [](const BattlePlayer& player) { return !player.place; };
    for (auto& id : running)
        server.later({}, [this, id, isIn] {
            const BattleMatch& match = matchOf(id);
            // callOff() ends all divisions of the battle. The calls for its other matches then
            // find them over and do nothing.
            if (!match.isOver && std::ranges::any_of(match.players, isIn)) callOff(match.battleId);
        });
}

// Lets the referee go on, then settles with each player it returns. If that ended the match, it
// also closes the battle for all players and drops what was kept for showing it. The lambdas
// borrow `referee` and `one`, so oneByOne has to run them before it returns.
void BattleMatches::judge(const BattlePointer& battle, const std::string& id) {
    BattleReferee referee(server, field, battle, id);
    for (auto& one : referee.goOn(oneByOne))
        oneByOne("the prizes of " + id, one.player->userId, [&] {
            ServerCall& call = server.callOf(server.player(one.player->userId));
            endBattleFor(call, *battle, referee.battleMatch, id, one, referee.winner());
            // Asked for only after the final stage and with the guild bonus on, from the board of
            // the stage completed last. A rank of 0 stands for no placing and is not told.
            const int club = one.isFinalStage && battle->config->guildBonusEnabled
                                 ? boards.clubRankOf(call.player.id, referee.battleMatch.complete.back())
                                 : 0;
            if (club > 0) server.tell(call, ClubPlacedInBattle{club});
        });
    if (!referee.isOver()) return;
    for (auto& player : referee.battleMatch.players)
        oneByOne("the end of " + id, player.userId,
                 [&] { closeBattleFor(server.callOf(server.player(player.userId)), battle->id); });
    ghosts.forget(id);
    standings.forget(id);
    schedule.tellAll();
}

// --- the end

// Never before its time in the calendar: its id would be that of a battle to come.
bool BattleMatches::isForgotten(const BattleMatch& match) const {
    // Counts from the later of results and planned start. A battle planned for 12:00 with results
    // at 11:40 is forgotten after 12:00 the next day.
    return match.isOver && std::max(match.resultsAt.value_or(Instant()), match.planned) + remembersFor < server.now();
}
void BattleMatches::forget(const std::string& id) {
    // Takes the battle's id from the match, so the match can be removed only afterwards.
    forgetLobby(matchOf(id).battleId);
    server.shared().remove<BattleMatch>(id);
    running.erase(id);
}
void BattleMatches::forgetLobby(const std::string& battleId) {
    endChat(server, std::string(BattleSchedule::chatBegins) + battleId);
    server.shared().remove<BattleLobby>(battleId);
}

void BattleMatches::letGo(const std::function<bool(const std::string& userId)>& isGone) {
    ServerState& shared = server.shared();
    // The match itself stays, even if this leaves it without players.
    for (auto& id : shared.names<BattleMatch>())
        if (std::ranges::any_of(shared.get<BattleMatch>(id).players, isGone, &BattlePlayer::userId))
            std::erase_if(shared.change<BattleMatch>(id).players, [&](auto& player) { return isGone(player.userId); });
}

// Works for a battle in the lobby as well as for one being played. Entrants are released first,
// then the matches are marked as over.
void BattleMatches::callOff(const std::string& battleId) {
    ServerState& shared = server.shared();
    shared.change<BattleLobby>(battleId).hasBegun = true;  // nobody enters it any more
    // A copy, so that the loop does not depend on what happens to the lobby's list meanwhile.
    for (auto& entrant : std::vector(shared.get<BattleLobby>(battleId).entrants))
        if (ServerPlayer* player = server.findPlayer(entrant.userId))
            oneByOne(battleId, player->id, [&] {
                release(server.callOf(*player), battleId, BattleReferee::idOf(battleId, entrant.division));
            });
    // Must come after the releases: release() takes a match that is over as finished, and would
    // close it without paying anything back.
    for (auto& id : shared.names<BattleMatch>()) {
        if (matchOf(id).battleId != battleId) continue;
        auto& match = shared.change<BattleMatch>(id);
        // A match that was over already keeps the time of its own results, from which its day of
        // being remembered counts.
        if (!std::exchange(match.isOver, true)) match.resultsAt = server.now();
    }
    schedule.tellAll();
}
// A player whose battle was over before keeps the prize and does not get the fee back.
void BattleMatches::release(ServerCall& call, const std::string& battleId, const std::string& matchId) {
    // Without a match the battle has not got beyond the lobby, and paying back is all there is to
    // settle.
    if (server.shared().has<BattleMatch>(matchId)) {
        auto& match = server.shared().change<BattleMatch>(matchId);
        const BattlePlayer* player = match.find(call.player.id);
        // Covers a match that is over, a player who is not in it and one who already has a place.
        // For these the battle is closed and payBack() is not reached.
        if (match.isOver || !player || player->place) return closeBattleFor(call, battleId);
        auto complete = std::make_shared<BattleMatchCompleteEvent>();
        complete->timestamp = server.now(), complete->cancelled = true;
        // The client in the match hears of the cancelled end before its ticket is closed.
        tellMatch(server, matchId, {call.player.id}, {complete});
        closeMatchTicket(call, player->token);
    }
    payBack(call, battleId);
    // The message below goes to a connection; a player without one is told by tellCalledOff()
    // instead.
    if (!call.player.isConnected()) return tellCalledOff(call);
    BattleCancelledMessage message;
    message.battleId = battleId;
    call.player.push<BattleTopic>(std::move(message));
}

}
