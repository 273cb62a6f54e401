#pragma once
#include "features/clubs/server/ClubTalk.h"
#include "server/OneByOne.h"

namespace Game {

// What comes to pass by itself: residents who join a player's club, answer and talk, and the end of each season. All of
// it happens in its order and at its time, also when the server has slept over it.
class ClubLife {
public:
    ClubLife(GameServer& server, Clubs& clubs, ClubMembers& members, ClubTalk& talk)
        : server(server), clubs(clubs), members(members), talk(talk) {}

    void catchUp();  // up to now

    // --- what follows from a player's deed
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
