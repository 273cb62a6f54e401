#pragma once
#include "server/GameServer.h"

// Players' games keep the host's pictures by their addresses. When a host replaces one under its own name, they have to
// fetch it again.
namespace Game {

// Whether a picture of the host was replaced since then.
bool werePicturesReplaced(GameServer& server, Instant since);

// Another address for another picture, for one that is shown before the login.
std::string addressOfPresentPicture(const GameServer& server, const std::string& path);

}
