#pragma once
#include "features/clubs/server/ClubSeasonEnd.h"
#include "features/clubs/server/ClubTalk.h"

namespace Game {

// What happens in clubs by itself: residents join a player's club, answer and talk, and each season ends. All of it
// happens in the order of time, even if the server was not running then.
class ClubLife {
public:
    ClubLife(GameServer& server, Clubs& clubs, ClubMembers& members, ClubTalk& talk)
        : server(server), clubs(clubs), members(members), talk(talk), seasonEnd(server, clubs, members) {}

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
    struct Due {
        std::string clubId;
        StoredClub::Plan plan;
    };
    std::optional<Due> nextDue() const;  // the earliest of all clubs; none when nothing is due yet
    void carryOut(const std::string& clubId, const StoredClub::Plan& plan);
    void chatter(const std::string& clubId, Instant when);
    void bringResident(const std::string& clubId, Instant when);
    const Resident* newcomer(const StoredClub& club, Instant when);
    bool canAskIn(const StoredClub& club, const std::string& residentId, const std::string& playerId);

    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
    ClubTalk& talk;
    ClubSeasonEnd seasonEnd;
    OneByOne apart;
};

}
