#pragma once
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/matches/MatchServiceApi.h"

namespace Game {

// One friend has challenged another one, and waits. In the shared state, by the lobby's id.
struct FriendLobby {
    std::string hostId, guestId, matchConfigId;
    Instant since{};
    std::string guestDoes;                  // "in-tournament": why he has put it off
    std::optional<H2HEntrant> host, guest;  // who has come in
    std::optional<Instant> residentActsAt;
    std::optional<Instant> hostAwaySince;
    static void describe(Fields<FriendLobby>& f);
};

// Challenges between friends, from the invitation to the match. Each ends in one of two ways: with both in it, or
// closed, and then the guest hears that it is no more. Until both are in nobody pays.
class FriendLobbies {
public:
    struct Search {  // the page for matches, which brings two together
        std::function<bool(const H2HConfigItem&, const std::array<H2HEntrant, 2>&)> begin;  // false: one cannot pay
        std::function<void(const H2HEntrant&, const char* why)> refuse;
    };
    FriendLobbies(GameServer& server, Search search);

    // The lobby's id. One to which nobody can come is closed already, so that the host hears it when he enters.
    std::string open(ServerCall& host, const InitiateFriendMatchCommand::Params& challenge);
    void join(ServerCall& call, const std::string& id, const H2HEntrant& entrant);
    bool cancel(const std::string& userId);  // false when he waits in none
    void leave(const std::string& userId);   // he is elsewhere now: his own ends, and where he is a guest waits on
    void forget(const std::string& userId);  // he is no more
    void goOn();                             // what is due

private:
    using Close = const char*;  // what the host hears
    void close(const std::string& id, Close why);
    void tellGuest(const std::string& id, bool isClosed);
    std::shared_ptr<UserLobby> shown(const std::string& id) const;
    void begin(const std::string& id);
    void goOn(const std::string& id);
    void goOnForResident(const std::string& id);
    std::vector<std::string> ids() { return server.shared().names<FriendLobby>(); }
    const FriendLobby* find(const std::string& id);
    FriendLobby& change(const std::string& id) { return server.shared().change<FriendLobby>(id); }
    std::string add(FriendLobby lobby);
    void rest(const FriendLobby& over);
    const H2HConfigItem* tourOf(const std::string& matchConfigId) const;

    GameServer& server;
    Search search;
    // Until when somebody may not challenge the same friend once more: by host and guest.
    std::map<std::pair<std::string, std::string>, Instant> resting;
};

}
