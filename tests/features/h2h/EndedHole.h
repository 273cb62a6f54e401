#pragma once
#include "features/h2h/server/H2HReferee.h"
#include "server/GameServer.h"

namespace Game {

// The match that this player is in now, as the server has it; or none.
inline H2HMatch* matchPlayedBy(GameServer& server, const std::string& userId) {
    for (auto& id : server.shared().names<H2HMatch>())
        if (auto& each = server.shared().change<H2HMatch>(id); each.sideOf(userId) && !each.endedAt) return &each;
    return nullptr;
}

// The same, for what makes no sense without one.
inline H2HMatch& runningMatchOf(GameServer& server, const std::string& userId) {
    if (H2HMatch* match = matchPlayedBy(server, userId)) return *match;
    throw std::runtime_error("the player is in no match now");
}

// Ends the hole of the player's match, as if both balls were in the cup. The player has needed so many strokes more
// than the other one.
inline void endHole(GameServer& server, const std::string& userId, int strokesMore) {
    constexpr int strokes = 3;
    H2HMatch& match = runningMatchOf(server, userId);
    for (H2HSide& side : match.sides) {
        side.isHoled = true;
        side.feet.reset();
        side.awaited.shotIndex = strokes + (side.userId == userId ? strokesMore : 0);
    }
    match.holeEndsAt = server.now();
}

}
