#pragma once
#include "server/GameServer.h"

namespace Game {

// Asked when the host looks at /collect/PLAYER. Pages add what they know of the player of the call.
struct PlayerPageAsked {
    std::string& html;
};

// Told when an account ends, for each device that only this player has used lately.
struct DeviceForgotten {
    const std::string& device;
};

// A link to the page of one player, by an id that this server has made.
std::string linkToPlayer(GameServer& server, const std::string& playerId);

}
