#pragma once
#include "features/matches/MatchUserData.h"
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// The id of the match to which a ticket in the player's document leads; empty when it is over.
inline std::string matchOfTicket(ServerPlayer& player, const std::string& token) {
    const auto& tickets = player.get<User>().matchUserData;
    const MatchTicket* ticket = tickets ? tickets->activeMatches.get(token) : nullptr;
    return ticket ? ticket->matchId : "";
}

}
