#pragma once
#include "features/replay/record/ReplayCatalog.h"
#include "features/replay/record/ReplayGameData.h"
#include "server/GameServer.h"

namespace Game {

// The round of a resident, which is made while somebody watches it.
class WatchedResident {
public:
    virtual ~WatchedResident() = default;
    // Gives what has happened until then and was not given before. The first call also gives all that a watcher needs
    // to see how things are now.
    virtual SpectatorStreamPackets until(Instant when) = 0;
};

// Somebody wants to watch a golfer. The page that holds the event says whether the golfer plays there now. For a
// resident it also gives the round; a player's round comes from the player's own client.
//     server.hear<WatchAsked>([this](ServerCall&, const WatchAsked& asked) { ... asked.isPlaying = true; });
struct WatchAsked {
    GameModeType mode;  // which kind of event
    const std::string& eventId;
    const std::string& userId;
    bool& isPlaying;
    std::unique_ptr<WatchedResident>& resident;
};

// A player's client begins to tell a round. The page that holds the match says whether others may watch it. Nothing is
// kept of other rounds.
struct StreamOffered {
    const std::string& matchId;
    bool& isWanted;
};

// Whether a player's round can be watched at this moment. A client does not send a round that began when the player was
// alone.
struct StreamAsked {
    const std::string& userId;
    bool& isThere;
};

}
