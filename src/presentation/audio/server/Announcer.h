#pragma once
#include "server/GameServer.h"

namespace Game {

// Something for the announcer to say to a player: `server.tell(call, Announcement{Announcement::holed, ballRestsAt})`.
// The lines are the host's recordings in content/announcer. What nobody has recorded is not said.
struct Announcement {
    static constexpr std::string_view welcome = "welcome", leader = "leader", tenSeconds = "ten-seconds",
                                      holed = "holed", lowerHalf = "lower-half";
    std::string_view line;
    Instant time;
};
bool hasAnnouncer(const GameServer& server);  // for what is worked out only to be announced

}
