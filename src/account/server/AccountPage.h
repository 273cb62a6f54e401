#pragma once
#include "account/AuthCredentials.h"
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
void endAccount(GameServer& server, ServerPlayer& player);
bool endAccountIfDue(GameServer& server, ServerPlayer& player);  // as its player has asked; false while it stays
// Whether the host wants terms accepted that this player has not accepted yet. They are asked at once.
bool askForTerms(ServerCall& call);

// --- who a client is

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
// The name of the login that a client proves by its token. Other ids that the client sends do not count.
std::optional<std::string> provenLogin(GameServer& server, const HttpHeaders& client);

// In the shared state: the tokens that the social networks would confirm. This server cannot ask the networks, so a
// test writes them.
struct NetworkTokens {
    Map<std::string, std::string> userIds;  // user ids by token
    static void describe(Fields<NetworkTokens>& f);
};
// The network's user to whom a token belongs: the network's own, or one that this server has issued.
std::optional<std::string> networkUserOf(GameServer& server, SNID network, const std::string& token);
AuthCredentials issueToken(GameServer& server, const NetworkIdentity& identity);

// --- phone numbers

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

// Reported when the server has written to a telephone. Whoever has a way to one hears it and takes the message there:
//     server.hear<TextMessage>([](ServerCall&, const TextMessage& message) { ... });
struct TextMessage {
    std::string number, text;
};

// --- who comes

// Reported when a player has opened the game by a friend's link, before the player's document is sent.
struct CameByInvitation {
    std::string friendCode;
};

// Reported before a login is answered. What pages change in the player's document goes out with it.
struct DocumentAsked {};

// --- pictures

// Pictures are stored by their path. A client gets an address that begins with the one by which it reached the server.
std::string pictureAddress(const ServerCall& call, const std::string& path);
// Players' games keep the host's pictures by their addresses. When a host replaces one under its own name, they have to
// fetch it again. This says whether a picture was replaced since then.
bool werePicturesReplaced(GameServer& server, Instant since);
// Another address for another picture, for one that is shown before the login.
std::string addressOfPresentPicture(const GameServer& server, const std::string& path);

}
