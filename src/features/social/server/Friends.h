#pragma once
#include "features/social/FriendData.h"
#include "server/GameServer.h"

// Who is friends with whom. A player's client sees the player's own record: player.get<FriendData>(). Residents have no
// record, but may stand in it. Every change here reaches both players at once. Nobody learns that they were blocked.
namespace Game {

bool areFriends(GameServer& server, const std::string& playerId, const std::string& otherId);

// Why something was refused, by the reasons that clients know; none when it was done.
using FriendRefusal = std::optional<ServiceException>;

// Sends a request. Two players who have asked each other are friends at once. It also ends the player's own block.
FriendRefusal askToBeFriends(ServerCall& call, const std::string& otherId, Friend::Source source);
void hearRequest(ServerCall& call, const std::string& askingId, Instant when);  // unless they are blocked
void acceptFriend(ServerCall& call, const std::string& otherId);                // who has asked the player
void withdrawRequest(ServerCall& call, const std::string& otherId);
enum class AndBlock { No, Yes };
void declineFriend(ServerCall& call, const std::string& otherId, AndBlock block);
void removeFriend(ServerCall& call, const std::string& otherId, AndBlock block);
void makeFriends(ServerCall& call, const std::string& otherId, Friend::Source source, Instant when);
void tellFriends(ServerPlayer& player);  // sends the whole record

// --- codes: six letters and digits, small or capital, by which players find each other
void giveFriendCode(ServerCall& call);  // unless there is one already
// Empty for an unknown code.
std::string playerWithCode(GameServer& server, const std::string& friendCode);
// Sends a request to the code's owner. The owner of the player's first code counts as the one who brought them here.
FriendRefusal useFriendCode(ServerCall& call, const std::string& friendCode);
void payReferrer(ServerCall& call);      // who brought this player: once, after enough trophies
void forgetReferrals(ServerCall& call);  // of a player whose account ends

// --- who is there, as friends see it
PresenceInfo presenceOf(GameServer& server, const std::string& userId);
void tellPresence(GameServer& server, const std::string& userId);  // to all friends who are online

// In the shared state: players from their login until they have had no connection for a while.
struct OnlinePlayers {
    struct Online {
        bool isShown = true;  // as the player's settings say
        std::optional<Instant> lostAt;
        static void describe(Fields<Online>& f);
    };
    Map<std::string, Online> players;
    Instant noted{};  // when the server last noted that it runs
    static void describe(Fields<OnlinePlayers>& f);
};
struct LastSeen {  // online, as friends know it
    Instant when{};
    static void describe(Fields<LastSeen>& f);
};
struct ResidentVisit {  // in the shared state, by resident: online outside of their hours
    Instant until{};
    static void describe(Fields<ResidentVisit>& f);
};

}
