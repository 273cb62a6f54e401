#pragma once
#include "../../Phone.h"
#include "Gems.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/server/Clubs.h"

// How players with phones come into a club, for tests of what they do there.
namespace Game {

// Asks the clubs' service for something, as a screen does.
template <class F>
void askClubs(Phone& phone, F question) {
    {
        World::Scope inHand(phone.world);
        question(getService<GuildServiceApi>()).ifPossible();
    }
    phone.rest(2);
}

inline void foundClub(Phone& phone, GuildJoinMode joinMode = GuildJoinMode::PUBLIC) {
    giveGems(phone);
    const GuildSettings settings{.name = "Quiet Nine", .joinMode = joinMode, .minimumJoinDivisionId = 1};
    askClubs(phone, [&](auto& clubs) { return clubs.createGuild(settings); });
}

// The best club of the season that takes in whoever comes. It misses no stage.
inline std::string bestOpenClub(GameServer& server) {
    Clubs clubs(server);
    for (auto& row : clubs.standings(*clubs.seasons.at(server.now()), server.now())) {
        const StoredClub& club = *clubs.find(row.clubId);
        const bool hasRoom = int(club.members.size()) < clubs.mostMembers();
        if (hasRoom && club.joinMode == GuildJoinMode::PUBLIC && club.minimumDivisionId <= 1) return club.id;
    }
    throw std::runtime_error("there is no open club");
}

inline std::string joinBestClub(Phone& phone) {
    const std::string club = bestOpenClub(phone.server);
    askClubs(phone, [&](auto& clubs) { return clubs.joinGuild(club); });
    return club;
}

inline void goToClub(Phone& phone) {
    phone.tap("clubs", 2);
    if (phone.shows("guilds", "get-started")) phone.tapText("guilds", "get-started");  // the first time
}

}
