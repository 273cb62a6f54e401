#pragma once
#include <string>

namespace Game {

// Tell this to the server to call a battle off (server.tell(call, BattleCalledOff{id})): everybody gets the fee back.
// Only tests do that.
struct BattleCalledOff {
    std::string battleId;
};

}
