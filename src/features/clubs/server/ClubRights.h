#pragma once
#include "features/clubs/server/Clubs.h"

namespace Game {

// Why something that a player wants is refused, as a code that clients know. Thrown before anything has changed.
struct ClubRefusal {
    const char* code;
};

// These throw ClubRefusal.
const StoredClub& knownClub(Clubs& clubs, const std::string& clubId);
const StoredClub& clubOfPlayer(Clubs& clubs, const ServerCall& call);
// What the player may do in this club.
GuildInfo::GuildMember rightsIn(const StoredClub& club, const ServerCall& call);

}
