#pragma once
#include "engine/log/Log.h"
#include "server/GameServer.h"

namespace Game {

// For who is here now, each in a call of its own behind the present one: what fails for one player is written down, and
// costs the others nothing.
inline void eachConnected(GameServer& server, const std::function<void(ServerPlayer&)>& action) {
    for (ServerPlayer* player : server.connectedPlayers())
        server.later({}, [&server, action, id = player->id] {
            if (ServerPlayer* his = server.findPlayer(id)) action(*his);
        });
}

// For what has to happen to several players, or clubs, within one call, since it belongs together. When it fails for
// one of them, that call is taken back. When it is tried again, that one is left out, and the others lose nothing. Of
// parts within parts only the innermost is left out.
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
