#pragma once
#include "features/replay/record/ReplayCatalog.h"
#include "features/replay/record/SpectatorPackets.h"
#include "server/GameServer.h"

namespace Game {

// The round of somebody who is always there, made as one watches it.
class WatchedResident {
public:
    virtual ~WatchedResident() = default;
    // What has happened until then and was not given before. The first call also brings all that a watcher needs to see
    // how things are now.
    virtual SpectatorStreamPackets until(Instant when) = 0;
};

// Somebody wants to watch a golfer. The page whose event that is hears it, and says whether he plays there now; of a
// resident it brings the round, a player's own client tells it.
//     server.hear<WatchAsked>([this](ServerCall&, const WatchAsked& asked) { ... asked.isPlaying = true; });
struct WatchAsked {
    GameModeType mode;  // which kind of event
    const std::string& eventId;
    const std::string& userId;
    bool& isPlaying;
    std::unique_ptr<WatchedResident>& resident;
};

// A player's client begins to tell a round. The page whose match that is says whether others may watch it; of no other
// one anything is kept.
struct StreamOffered {
    const std::string& matchId;
    bool& isWanted;
};

// Whether a player's round can be watched at this moment: who began it when he was alone tells nobody of it.
struct StreamAsked {
    const std::string& userId;
    bool& isThere;
};

}
