#pragma once
#include "features/clubs/server/ClubLife.h"

namespace Game {

// Counts what players earn for their clubs by all that they do, and tells the members.
class ClubPoints {
public:
    ClubPoints(GameServer& server, Clubs& clubs, ClubMembers& members, ClubLife& life);

    // Returns what was added: 0 without a club.
    int add(const std::string& userId, GuildPointsCategory category, int points);
    // Tells players who are in the game when the points of their club have changed, by themselves or by others.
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
