#pragma once
#include "features/clubs/server/ClubLife.h"
#include "features/clubs/server/ClubMembers.h"
#include "features/clubs/service/GuildCommands.h"

namespace Game {

// Checks and changes a club's settings: its name, its description, its picture, and who may come in.
class ClubSettings {
public:
    ClubSettings(GameServer& server, Clubs& clubs);

    // Both throw ClubRefusal. A club may keep the name that it has.
    void checkName(const std::string& name, const std::string& ownClub);
    void check(const GuildSettings& wanted, const std::string& ownClub);

    void apply(StoredClub& club, const GuildSettings& wanted);
    bool takeLogo(const std::string& clubId, const GuildSettings& wanted);  // true when one waits for its approval now

private:
    GameServer& server;
    Clubs& clubs;
};

void approveLogo(GameServer& server, StoredClub& club);  // the one that waits takes the old one's place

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
