#pragma once
#include "server/GameServer.h"

namespace Game {

// While the host works on the game: content/events/maintenance.json. Nobody comes in then but the players whom the host
// has named, and those who still have a match to end.
struct Maintenance {  // in the shared state
    bool isOn = false;
    std::int64_t begun = 0;         // how many there were; a client knows during which it has signed in
    std::set<std::string> mayStay;  // ids of players
    static void describe(auto& f) {
        f("isOn", &Maintenance::isOn), f("begun", &Maintenance::begun), f("mayStay", &Maintenance::mayStay);
    }
    bool isClosedTo(const std::string& playerId) const { return isOn && !mayStay.contains(playerId); }
};

// Refuses a client that may not sign in now, because of a maintenance or because it is too old.
void checkEntry(ServerCall& call);

}
