#pragma once
#include "engine/log/Log.h"
#include "server/GameServer.h"

namespace Game {

// Calls the action for each connected player, each in a call of its own after the current one. If it fails for one
// player, this is logged and does not affect the others.
inline void eachConnected(GameServer& server, const std::function<void(ServerPlayer&)>& action) {
    for (ServerPlayer* player : server.connectedPlayers())
        server.later({}, [&server, action, id = player->id] {
            if (ServerPlayer* his = server.findPlayer(id)) action(*his);
        });
}

// For changes that belong together and so must happen to several players or clubs within one call. If the change fails
// for one of them, the whole call is undone. The next attempt leaves that one out, so that the others lose nothing. If
// parts contain other parts, only the innermost one is left out.
class OneByOne {
public:
    void operator()(const std::string& whose, const std::function<void()>& part) {
        if (failing.contains(whose)) return;
        const int before = failures;
        try {
            part();
        } catch (...) {
            if (failures++ == before && failing.insert(whose).second)
                engine::logError("the server leaves out " + whose + " from now on, for whom this fails:");
            throw;
        }
    }

private:
    std::set<std::string> failing;
    int failures = 0;
};

}
