#pragma once
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/matches/MatchServiceApi.h"

namespace Game {

// A friend who has challenged another one, and waits. Kept in the shared state, by the lobby's id.
struct FriendLobby {
    std::string hostId, guestId, matchConfigId;
    Instant since{};
    std::string guestDoes;                  // "in-tournament": why the guest has put it off
    std::optional<H2HEntrant> host, guest;  // set once they have come in
    std::optional<Instant> residentActsAt;
    std::optional<Instant> hostAwaySince;
    static void describe(Fields<FriendLobby>& f);
};

// Challenges between friends, from the invitation to the match. Each ends in one of two ways: the match begins when
// both friends are in, or the challenge is closed and the guest is told so. Nobody pays until both are in.
class FriendLobbies {
public:
    struct Search {  // the page that brings two players together
        // False: one cannot pay.
        std::function<bool(const H2HConfigItem&, const std::array<H2HEntrant, 2>&, Opponents)> begin;
        std::function<void(const H2HEntrant&, const char* why)> refuse;
    };
    FriendLobbies(GameServer& server, Search search);

    // Returns the lobby's id. If nobody can come to it, it is closed already, and the host hears that on entering.
    std::string open(ServerCall& host, const InitiateFriendMatchCommand::Params& challenge);
    void join(ServerCall& call, const std::string& id, const H2HEntrant& entrant);
    bool cancel(const std::string& userId);  // false when the player waits in none
    void leave(const std::string& userId);   // went elsewhere: closes their own lobby; as a guest, they only step out
    // The player is gone for good.
    void forget(const std::string& userId);
    void goOn();  // what is due

private:
    using Close = const char*;  // what the host hears
    void close(const std::string& id, Close why);
    void tellGuest(const std::string& id, bool isClosed);
    std::shared_ptr<UserLobby> shown(const std::string& id) const;
    void tellHost(const std::string& id);
    void tellDeclined(const std::string& hostId, const std::string& guestId, const std::string& id);
    void begin(const std::string& id);
    void goOn(const std::string& id);
    void goOnForResident(const std::string& id);
    std::vector<std::string> ids() { return server.shared().names<FriendLobby>(); }
    const FriendLobby* find(const std::string& id);
    bool isStar(const std::string& userId) const;
    FriendLobby& change(const std::string& id) { return server.shared().change<FriendLobby>(id); }
    std::string add(FriendLobby lobby);
    void rest(const FriendLobby& over);
    void challenge(ServerCall& guest, const std::string& residentId);
    const H2HConfigItem* highestTourFor(const User& guest, const std::string& residentId) const;  // or none

    GameServer& server;
    Search search;
    // Until when a host may not challenge the same friend once more, by host and guest.
    std::map<std::pair<std::string, std::string>, Instant> resting;
    struct TooSoon {
        std::string lobbyId, guestId;
    };
    std::map<std::string, TooSoon> tooSoon;  // by host: their last one that did so all the same
};

}
