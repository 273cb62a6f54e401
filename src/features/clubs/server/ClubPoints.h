#pragma once
#include "features/clubs/server/ClubLife.h"

namespace Game {

// What players earn for their clubs by all that they do, and who hears of it.
class ClubPoints {
public:
    ClubPoints(GameServer& server, Clubs& clubs, ClubMembers& members, ClubLife& life);

    void add(const std::string& userId, GuildPointsCategory category, int points);
    // Whoever is in the game hears when the points of their club have changed, by themselves or by others.
    void tell();

private:
    void count(ServerCall& call, const struct MatchPlayed& match);
    void count(ServerCall& call, const struct EventEnded& event);

    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
    ClubLife& life;
    std::map<std::string, std::pair<int, Instant>> told;  // points of each club, as its players know them
};

}
