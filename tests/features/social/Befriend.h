#pragma once
#include "features/social/server/Friends.h"

namespace Game {

// Makes two golfers friends at once: a Phone, or another player of a test, and a player or a resident.
template <class Player>
void befriend(Player& player, const std::string& otherId) {
    player.asServer([&](ServerCall& call) { makeFriends(call, otherId, Friend::Source::ingame, call.server.now()); });
}

}
