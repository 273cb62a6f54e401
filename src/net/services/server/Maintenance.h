#pragma once
#include "server/GameServer.h"

namespace Game {

// While the host works on the game: content/events/maintenance.json. Nobody comes in then but the players whom the host
// has named, and those who still have a match to end.
struct Maintenance {  // in the shared state
    bool isOn = false;
    std::int64_t begun = 0;         // how many there were; a client knows during which it has signed in
    std::set<std::string> mayStay;  // ids of players
    std::set<std::string> stayed;   // during the latest one: their games know that it is over
    static void describe(auto& f) {
        f("isOn", &Maintenance::isOn), f("begun", &Maintenance::begun), f("mayStay", &Maintenance::mayStay);
        f("stayed", &Maintenance::stayed);
    }
    bool isClosedTo(const std::string& playerId) const { return isOn && !mayStay.contains(playerId); }
};

// Asked about the player of the call, who may end a match that goes on by the clock (GameServer::hear). A round that can
// be put aside is none, and nobody begins a match or goes on waiting for one while the game is closed to them.
struct MatchUnderWayAsked {
    bool& isUnderWay;
};

// Refuses a client that may not sign in now, because of a maintenance or because it is too old.
void checkEntry(ServerCall& call);

}
