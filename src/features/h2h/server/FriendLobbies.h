#pragma once
#include "features/h2h/server/Matchmaker.h"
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
    static void describe(auto& f) {
        f("hostId", &FriendLobby::hostId), f("guestId", &FriendLobby::guestId);
        f("matchConfigId", &FriendLobby::matchConfigId), f("since", &FriendLobby::since);
        f("guestDoes", &FriendLobby::guestDoes), f("host", &FriendLobby::host), f("guest", &FriendLobby::guest);
        f("residentActsAt", &FriendLobby::residentActsAt), f("hostAwaySince", &FriendLobby::hostAwaySince);
    }
};

// Challenges between friends, from the invitation to the match. Each ends in one of two ways: the match begins when
// both friends are in, or the challenge is closed and the guest is told so. Nobody pays until both are in.
class FriendLobbies {
public:
    FriendLobbies(GameServer& server, Matchmaker& matchmaker);

    void join(ServerCall& call, const std::string& id, const H2HEntrant& entrant);
    bool cancel(const std::string& userId);  // false when the player waits in none
    void leave(const std::string& userId);   // went elsewhere: closes their own lobby; as a guest, they only step out
    void forget(const std::string& userId);  // the player is gone for good
    void goOn();                             // what is due

private:
    using Challenge = InitiateFriendMatchCommand::Params;

    std::vector<std::string> ids() { return server.shared().names<FriendLobby>(); }
    const FriendLobby* find(const std::string& id);  // or none
    FriendLobby& change(const std::string& id) { return server.shared().change<FriendLobby>(id); }

    // Returns the lobby's id. If nobody can come to it, it is closed already, and the host hears that on entering.
    std::string open(ServerCall& host, const Challenge& challenge);
    bool isPossible(ServerCall& host, const Challenge& challenge);
    std::string newId();
    std::string add(FriendLobby lobby);
    void begin(const std::string& id);

    void decline(ServerCall& call, const std::string& id);
    void stepOut(const std::string& id);  // the guest, who may come back
    void close(const std::string& id, const char* why);
    void rest(const FriendLobby& over);

    std::shared_ptr<UserLobby> shown(const std::string& id) const;
    void invite(const std::string& id);
    void tell(const std::string& userId, std::shared_ptr<UserLobby> lobby);  // of what it is now; nothing for residents
    void tellHost(const std::string& id);
    void tellDeclined(const std::string& hostId, const std::string& guestId, const std::string& id);

    void challengeFrom(const std::string& residentId, ServerCall& guest);
    const H2HConfigItem* highestTourFor(const User& guest, const std::string& residentId) const;  // or none
    bool arePlaying(const std::string& residentId, const std::string& guestId) const;
    bool isStar(const std::string& userId) const;
    void goOn(const std::string& id);
    void goOnForResident(const std::string& id);

    GameServer& server;
    Matchmaker& matchmaker;
    // Until when a host may not challenge the same friend once more, by host and guest.
    std::map<std::pair<std::string, std::string>, Instant> resting;
    struct TooSoon {
        std::string lobbyId, guestId;
    };
    std::map<std::string, TooSoon> tooSoon;  // by host: their last one that did so all the same
};

}
