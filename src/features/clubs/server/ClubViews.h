#pragma once
#include "features/clubs/server/Clubs.h"

// Clubs as clients see them.
namespace Game {

// Only members get the messages, and who waits to come in.
std::shared_ptr<GuildInfo> infoFor(ServerCall& call, Clubs& clubs, const StoredClub& club);
GuildSummary summaryFor(ServerCall& call, Clubs& clubs, const StoredClub& club);

}
