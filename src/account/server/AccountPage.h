#pragma once
#include "models/User.h"
#include "server/GameServer.h"

// Accounts on the server. The player's document, as the login sends it, is `player.get<User>()`. Each page keeps there
// what its feature shows of the player, and sends its changes in a sideband.
namespace Game {

// Further data of an account.
struct Account {
    std::string phoneNumber;              // the number that secures it; empty without one
    std::vector<std::string> logins;      // names of its NetworkLogin records
    std::optional<Instant> deletionTime;  // when it will be deleted, if the player has asked for that
    static void describe(Fields<Account>& f);
};

// In the shared state: the player to whom a login belongs, by network and user id. A guest is known by the hash of
// their token; the token itself is never stored.
struct NetworkLogin {
    std::string playerId;
    static void describe(Fields<NetworkLogin>& f);
};
std::string loginName(SNID network, const std::string& networkUserId);
std::string guestLoginName(const std::string& token);
void addLogin(GameServer& server, ServerPlayer& player, const std::string& loginName);
// The player whose login comes with a request, such as the one that opens the socket. None if the login is unknown.
ServerPlayer* signedInPlayer(GameServer& server, const HttpHeaders& client);

// In the shared state: the tokens that the social networks would confirm. This server cannot ask the networks, so a
// test writes them.
struct NetworkTokens {
    Map<std::string, std::string> userIds;  // user ids by token
    static void describe(Fields<NetworkTokens>& f);
};

// In the shared state, by number: the account that a phone number secures.
struct PhoneNumber {
    std::string playerId;  // empty: no account
    static void describe(Fields<PhoneNumber>& f);
};

// The code that was sent to a player by text message: `player.get<PhoneCode>()`.
struct PhoneCode {
    enum class Purpose { None, Verification, Recovery };
    static constexpr Duration lifetime = std::chrono::minutes(10);
    static constexpr int mostTries = 3;  // for each code
    // The limit counts for the player who asks, not for the number, so that strangers cannot lock anybody out.
    static constexpr int mostMessagesADay = 3;  // it stands in the texts, too

    Purpose purpose{};
    std::string number, code;
    Instant expireTime{};
    int wrongTries = 0;
    static void describe(Fields<PhoneCode>& f);
};

// Reported when a player has opened the game by a friend's link, before the player's document is sent.
struct CameByInvitation {
    std::string friendCode;
};

// Reported before a login is answered. What pages change in the player's document goes out with it.
struct DocumentAsked {};

// Pictures are stored by their path. A client gets an address that begins with the one by which it reached the server.
std::string pictureAddress(const ServerCall& call, const std::string& path);

}
