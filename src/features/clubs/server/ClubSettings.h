#pragma once
#include "features/clubs/server/ClubRights.h"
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
    void removeLogo(const std::string& path);

    GameServer& server;
    Clubs& clubs;
};

}
