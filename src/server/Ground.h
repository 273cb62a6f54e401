#pragma once
#include "engine/describe/Fields.h"
#include "server/GameServer.h"

namespace Game {

// In the shared state: the release of the content on which the host holds all players, while testers look at newer ones
// (content/events/release.json). 0: they have the newest.
struct HeldRelease {
    int manifestId = 0;
    static void describe(engine::Fields<HeldRelease>& f) { f("manifestId", &HeldRelease::manifestId); }
};

// The holes of one release of the content.
struct Ground {
    int manifestId = 0;  // by which players load them; 0: the newest that they know
    std::string made;    // the folder with their ground and recorded golf, for HoleInPlay and RecordedGolf
    bool operator==(const Ground&) const = default;
};

// A hole may change at any time. What has begun keeps the ground on which it began, whatever is released meanwhile, and
// also over a new start of the server:
//     info.manifestId = keepGround(server, matchId, server.now() + 24h).manifestId;  // players load these holes
//     HoleInPlay(groundOf(server, matchId).made, "heron", 3, 0, 0)                   // and are judged by them
// Each thing has a name of its own, such as "h2h-17" or "tournament heron-nine-3". Only its first call keeps anything.
Ground keepGround(GameServer& server, const std::string& name, Instant until);
// The same on the ground of an earlier release. Does nothing if that one is no longer there.
void keepGround(GameServer& server, const std::string& name, Instant until, int manifestId);
// The newest ground for what has not begun, or is long over.
Ground groundOf(GameServer& server, const std::string& name = {});
void leaveGround(GameServer& server, const std::string& name);  // for what is over before that instant

// The releases that somebody may still ask for.
std::set<int> releasesInUse(GameServer& server);
void forgetOldGround(GameServer& server);

}
