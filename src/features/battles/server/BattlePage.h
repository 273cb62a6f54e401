#pragma once
#include <string>

namespace Game {

// Tell it to call a battle off (server.tell(call, BattleCalledOff{id})): everybody has his fee back. Nobody but tests
// does.
struct BattleCalledOff {
    std::string battleId;
};

}
