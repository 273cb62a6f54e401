#pragma once
#include "features/clubs/server/ClubMembers.h"
#include "server/OneByOne.h"

namespace Game {

// Sunday night: writes down how the season went for each club, and gives the members what it brings.
class ClubSeasonEnd {
public:
    ClubSeasonEnd(GameServer& server, Clubs& clubs, ClubMembers& members)
        : server(server), clubs(clubs), members(members) {}

    void settle(const ClubSeason& season);

private:
    void settle(const ClubSeason& season, const std::string& clubId, const Clubs::Season& result);
    void promote(const StoredClub& club, const Clubs::Season& result, Instant when);
    void reward(const std::string& playerId, const StoredClub& club, const ClubSeason& season,
                const Clubs::Season& result);
    void payForgotten(ServerCall& call);

    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
    OneByOne apart;
};

}
