#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// In the shared state: whether this server was started for testers. On any other one nobody is a tester, whatever a
// client says.
struct TesterServer {
    bool isOne = false;
    static void describe(Fields<TesterServer>& f) { f("isOne", &TesterServer::isOne); }
};
inline void letTestersIn(GameServer& server, bool isAllowed = true) {
    server.shared().change<TesterServer>().isOne = isAllowed;
}

// Whether the player of this call may use the commands for testers. To others they answer as well, and change nothing:
// a refusal would start their game anew.
inline bool isTester(const ServerCall& call) {
    return call.player.get<User>().hasPermission(UserPermission::SUPERUSER);
}

}
