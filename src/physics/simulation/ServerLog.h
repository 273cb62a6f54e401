#pragma once
#include <functional>
#include <string>

namespace Game {

// Lines for the player's log on the game server. A part of the world: whoever has the connection sets `send`.
struct ServerLog {
    std::function<void(const std::string& message)> send;
};

}
