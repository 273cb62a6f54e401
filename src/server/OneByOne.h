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
