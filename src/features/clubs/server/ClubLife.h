#pragma once
#include "features/clubs/server/ClubTalk.h"
#include "server/OneByOne.h"

namespace Game {

// What happens in clubs by itself: residents join a player's club, answer and talk, and each season ends. All of it
// happens in the order of time, even if the server was not running then.
class ClubLife {
public:
    ClubLife(GameServer& server, Clubs& clubs, ClubMembers& members, ClubTalk& talk)
        : server(server), clubs(clubs), members(members), talk(talk) {}

    void catchUp();  // does all that is due by now

    // --- what follows from a player's deed
    void came(const std::string& playerId);
    void founded(const std::string& clubId);
    void entered(const std::string& clubId, const std::string& playerId, Instant when);
    void applied(const std::string& clubId, const std::string& playerId);
    void invited(const std::string& clubId, const std::string& userId);
    void logoSent(const std::string& clubId);
    void spoken(const std::string& clubId, const std::string& playerId, const std::string& text);

private:
    using What = StoredClub::Plan::What;
    void carryOut(const std::string& clubId, const StoredClub::Plan& plan);
    void bringResident(const std::string& clubId, Instant when);
    const Resident* newcomer(const StoredClub& club, Instant when);
    void endSeason(const ClubSeason& season);
    void endSeason(const ClubSeason& season, const std::string& clubId, const Clubs::Season& result);
    void reward(const std::string& playerId, const StoredClub& club, const ClubSeason& season,
                const Clubs::Season& result);
    void promote(StoredClub& club, const Clubs::Season& result, Instant when);
    Random chanceOf(const std::string& clubId, std::string_view what, Instant when) const;

    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
    ClubTalk& talk;
    OneByOne apart;
};

}
