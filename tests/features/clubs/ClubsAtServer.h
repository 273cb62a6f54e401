#pragma once
#include "features/clubs/server/ResidentClubs.h"
#include "server/GameServer.h"

// For tests of what clubs do by themselves while time goes by.
namespace Game {

inline const Instant monday = *readInstant("2026-06-01T09:00:00Z");  // a season begins
constexpr Duration day = std::chrono::days(1);

inline const StoredClub& residentsOf(GameServer& server, GuildJoinMode joinMode, std::size_t mostMembers = 15) {
    for (const StoredClub& club : residentClubs(server))
        if (club.joinMode == joinMode && club.members.size() <= mostMembers && club.minimumDivisionId <= 1 &&
            club.language == "en")
            return club;
    throw std::runtime_error("no such club of residents");
}

// Lets the server live on without anybody, as on a machine that stays on.
inline void letLive(GameServer& server, Instant until) {
    for (Instant when = server.now() + 10min; when < until; when += 10min) server.step(when);
}

}
