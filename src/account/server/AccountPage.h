#pragma once
#include "models/User.h"
#include "server/GameServer.h"

// Accounts on the server. The player's document, as the login sends it, is `player.get<User>()`: each page keeps there
// what its feature shows of the player, and says in a sideband what it has changed.
namespace Game {

// What else belongs to an account.
struct Account {
    std::string phoneNumber;              // that secures it; empty without one
    std::vector<std::string> logins;      // the names of its NetworkLogins
    std::optional<Instant> deletionTime;  // when it ends, if the player has asked for that
    static void describe(Fields<Account>& f);
};

// In the shared state: whom a sign-in belongs to, by network and user there. A guest is known by the hash of his token;
// the token itself is kept nowhere.
struct NetworkLogin {
    std::string playerId;
    static void describe(Fields<NetworkLogin>& f);
};
std::string loginName(SNID network, const std::string& networkUserId);
std::string guestLoginName(const std::string& token);
void addLogin(GameServer& server, ServerPlayer& player, const std::string& loginName);
// Whose sign-in a request brings, as the socket's opening does; none for nobody's.
ServerPlayer* signedInPlayer(GameServer& server, const HttpHeaders& client);

// In the shared state: what the social networks would say of their tokens. There are none here, so a test writes it.
struct NetworkTokens {
    Map<std::string, std::string> userIds;  // by token
    static void describe(Fields<NetworkTokens>& f);
};

// In the shared state, by the number: whose account it secures.
struct PhoneNumber {
    std::string playerId;  // empty: nobody's
    static void describe(Fields<PhoneNumber>& f);
};

// A text message that is under way to a player: `player.get<PhoneCode>()`.
struct PhoneCode {
    enum class Purpose { None, Verification, Recovery };
    static constexpr Duration lifetime = std::chrono::minutes(10);
    static constexpr int mostTries = 3;  // of one code
    // Counted for who asks, not for the number: a stranger shuts nobody out. Guests come without end, and this server
    // is only reached from its own machine, so that has a limit as well.
    static constexpr int mostMessages = 3, mostMessagesADay = 5, mostMessagesOfAllADay = 20;

    Purpose purpose{};
    std::string number, code;
    Instant expireTime{};
    int wrongTries = 0;
    static void describe(Fields<PhoneCode>& f);
};

// A deed: he opened the game by a friend's link. Told before his document goes out.
struct CameByInvitation {
    std::string friendCode;
};

// Pictures are kept by their path; a client gets the address by which it reached the server.
std::string pictureAddress(const ServerCall& call, const std::string& path);

}
