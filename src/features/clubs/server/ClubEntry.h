#pragma once
#include "features/clubs/server/ClubLife.h"
#include "features/clubs/server/ClubOffice.h"

namespace Game {

// All ways in which a player comes into a club or lets somebody in. They throw ClubRefusal.
class ClubEntry {
public:
    ClubEntry(GameServer& server, Clubs& clubs, ClubMembers& members, ClubLife& life, ClubSettings& settings)
        : server(server), clubs(clubs), members(members), life(life), settings(settings) {}

    std::string found(ServerCall& call, const GuildSettings& wanted);  // returns the new club's id
    void join(ServerCall& call, const std::string& clubId);
    void apply(ServerCall& call, const std::string& clubId);
    void invite(ServerCall& call, const std::string& userId);
    void answerInvitation(ServerCall& call, const std::string& clubId, bool isAccepted);
    void answerApplication(ServerCall& call, const std::string& userId, bool isAccepted);

private:
    void checkRoom(const StoredClub& club, const std::string& userId);
    void letIn(const std::string& clubId, const std::string& userId, ClubMembers::Way way);

    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
    ClubLife& life;
    ClubSettings& settings;
};

}
