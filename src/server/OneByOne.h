#pragma once
#include "engine/log/Log.h"
#include "server/GameServer.h"

namespace Game {

// Calls the action for a player in a call of its own, after the current one or later. Nothing happens if the account has
// ended by then.
inline void laterFor(GameServer& server, const std::string& playerId, std::function<void(ServerPlayer&)> action,
                     Duration delay = {}) {
    server.later(delay, [&server, playerId, action = std::move(action)] {
        if (ServerPlayer* player = server.findPlayer(playerId)) action(*player);
    });
}

// The same for each connected player. If the action fails for one of them, this is logged and does not affect the others.
inline void eachConnected(GameServer& server, const std::function<void(ServerPlayer&)>& action) {
    for (ServerPlayer* player : server.connectedPlayers()) laterFor(server, player->id, action);
}

// For changes that belong together and so must happen to several players or clubs within one call. If the change fails
// for one of them, the whole call is undone. The next attempt leaves that one out, so that the others lose nothing. If
// parts contain other parts, only the innermost one is left out. It is left out on this occasion alone, such as the end
// of one tournament: `occasion` names it.
class OneByOne {
public:
    void operator()(const std::string& occasion, const std::string& whose, const std::function<void()>& part) {
        if (failing.contains({occasion, whose})) return;
        const int before = failures;
        try {
            part();
        } catch (...) {
            if (failures++ == before && failing.emplace(occasion, whose).second)
                engine::logError("the server leaves out " + whose + " at " + occasion + ", where this fails:");
            throw;
        }
    }

private:
    std::set<std::pair<std::string, std::string>> failing;  // occasion and whose
    int failures = 0;
};

}
