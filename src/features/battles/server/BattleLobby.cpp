/*
 * Answers who is in a lobby and how many residents have joined the players there. Residents are
 * not stored: their number follows from the clock, growing from the arrival of the first entrant
 * until startsAt. Each call works it out anew, so the shared state needs no change while they
 * come.
 */
#include "features/battles/server/BattleLobby.h"

namespace Game {

void BattleEntrant::describe(Fields<BattleEntrant>& f) {
    f("user", &BattleEntrant::userId), f("division", &BattleEntrant::division), f("paid", &BattleEntrant::paid);
    f("masteryPins", &BattleEntrant::masteryPins), f("cameAt", &BattleEntrant::cameAt);
}
void BattleLobby::describe(Fields<BattleLobby>& f) {
    f("entrants", &BattleLobby::entrants), f("startsAt", &BattleLobby::startsAt), f("hasBegun", &BattleLobby::hasBegun);
    f("keptSince", &BattleLobby::keptSince);
}

// The pointer leads into `entrants` and is good only until that list changes.
const BattleEntrant* BattleLobby::find(const std::string& userId) const {
    const auto found = std::ranges::find(entrants, userId, &BattleEntrant::userId);
    return found == entrants.end() ? nullptr : &*found;
}

std::vector<const Resident*> residentsWaiting(GameServer& server, const Battle& battle, DivisionType division) {
    const BattleLobby& lobby = server.shared().get<BattleLobby>(battle.id);
    const auto players = std::ranges::count(lobby.entrants, division, &BattleEntrant::division);
    const int places = battle.division(division)->maxParticipants - int(players);
    // Must come before front(), which an empty list does not have.
    if (lobby.entrants.empty()) return {};
    const Instant first = lobby.entrants.front().cameAt;
    // The time since the first entrant, of whatever division, as a part of the whole wait. With 48
    // free places and 15 of 60 seconds gone it is 0.25, so 12 residents. The floor of one second
    // avoids dividing by zero, and past the start the share stays at 1.
    const double share = toSeconds(server.now() - first) / std::max(toSeconds(lobby.startsAt - first), 1.0);
    return BattleField::residentsOf(server, battle, division,
                                    std::size_t(std::max(0.0, places * std::min(share, 1.0))));
}

int golfersWaiting(GameServer& server, const Battle& battle) {
    const BattleLobby& lobby = server.shared().get<BattleLobby>(battle.id);
    std::set<DivisionType> divisions;
    // A set, so that residents of a division with several players are counted once. Divisions
    // without a player add nothing.
    for (auto& entrant : lobby.entrants) divisions.insert(entrant.division);
    int count = int(lobby.entrants.size());
    for (const DivisionType division : divisions) count += int(residentsWaiting(server, battle, division).size());
    return count;
}

}
