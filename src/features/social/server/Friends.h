#pragma once
#include "features/social/FriendData.h"
#include "server/GameServer.h"

// Who is whose friend. What a player's client sees of it is his record: player.get<FriendData>(). Residents have none,
// but may stand in it. Whatever changes here reaches both at once; nobody learns that he was blocked.
namespace Game {

bool areFriends(GameServer& server, const std::string& playerId, const std::string& otherId);

// Why it was not done, as clients know the reasons; none when it was.
using FriendRefusal = std::optional<ServiceException>;

// Two who have asked each other are friends. Whom the player has blocked before he has blocked no longer.
FriendRefusal askToBeFriends(ServerCall& call, const std::string& otherId, Friend::Source source);
void hearRequest(ServerCall& call, const std::string& askingId, Instant when);  // unless he is blocked
void acceptFriend(ServerCall& call, const std::string& otherId);                // who has asked him
void withdrawRequest(ServerCall& call, const std::string& otherId);
enum class AndBlock { No, Yes };
void declineFriend(ServerCall& call, const std::string& otherId, AndBlock block);
void removeFriend(ServerCall& call, const std::string& otherId, AndBlock block);
void makeFriends(ServerCall& call, const std::string& otherId, Friend::Source source, Instant when);
void tellFriends(ServerPlayer& player);  // all that there is

// --- codes: six letters and digits, small or capital, by which players find each other
void giveFriendCode(ServerCall& call);                                          // unless he has one
std::string playerWithCode(GameServer& server, const std::string& friendCode);  // empty for nobody's
// A request to whom it belongs. The first one says who has brought the player here.
FriendRefusal useFriendCode(ServerCall& call, const std::string& friendCode);
void payReferrer(ServerCall& call);  // of this player: once, when he has come far enough

// --- who is there, as friends see it
PresenceInfo presenceOf(GameServer& server, const std::string& userId);
void tellPresence(GameServer& server, const std::string& userId);  // to all his friends who are there

// In the shared state: players from their login on, until they have had no link for a while.
struct OnlinePlayers {
    struct Online {
        bool isShown = true;  // the player wants it
        std::optional<Instant> lostAt;
        static void describe(Fields<Online>& f);
    };
    Map<std::string, Online> players;
    Instant noted{};  // the server was there then
    static void describe(Fields<OnlinePlayers>& f);
};
struct LastSeen {  // by his friends
    Instant when{};
    static void describe(Fields<LastSeen>& f);
};
struct ResidentVisit {  // in the shared state, by the resident: he is there outside of his hours
    Instant until{};
    static void describe(Fields<ResidentVisit>& f);
};

}
