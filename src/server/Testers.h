#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// In the shared state: whether this server was started for testers. On any other server nobody is a tester, whatever a
// client says.
struct TesterServer {
    bool isOne = false;
    static void describe(auto& f) { f("isOne", &TesterServer::isOne); }
};
inline void letTestersIn(GameServer& server, bool isAllowed = true) {
    server.shared().change<TesterServer>().isOne = isAllowed;
}

// True if the player of this call may use the testers' commands. For other players these commands answer too, but
// change nothing, because a refusal would restart their game.
inline bool isTester(const ServerCall& call) {
    return call.player.get<User>().hasPermission(UserPermission::SUPERUSER);
}

}
