#pragma once
#include "features/clubs/server/ClubLife.h"
#include "features/clubs/server/ClubSettings.h"

namespace Game {

// What members decide about their club and write on its board. Most of it needs a role. All but `dismiss` throw
// ClubRefusal.
class ClubOffice {
public:
    ClubOffice(GameServer& server, Clubs& clubs, ClubMembers& members, ClubLife& life, ClubSettings& settings)
        : server(server), clubs(clubs), members(members), life(life), settings(settings) {}

    void sendAway(ServerCall& call, const std::string& userId);
    void giveRole(ServerCall& call, const std::string& userId, GuildRole role);
    void changeSettings(ServerCall& call, const std::string& clubId, const GuildSettings& wanted);
    void write(ServerCall& call, const std::string& text);
    void dismiss(ServerCall& call, const std::string& messageId);  // for this player alone

private:
    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
    ClubLife& life;
    ClubSettings& settings;
};

}
