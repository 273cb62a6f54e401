#pragma once
#include "features/social/FriendData.h"
#include "models/GlobalGameData.h"
#include "server/GameServer.h"

// Who is friends with whom. A player's client sees the player's own record: player.get<FriendData>(). Residents have no
// record, but may stand in it. Every change here reaches both players at once. Nobody learns that they were blocked.
namespace Game {

bool areFriends(GameServer& server, const std::string& playerId, const std::string& otherId);
const GlobalGameData::FriendConfig& friendLimits(GameServer& server);

// Why something was refused, by the reasons that clients know; none when it was done.
using FriendRefusal = std::optional<ServiceException>;

// Sends a request. Two players who have asked each other are friends at once. It also ends the player's own block.
FriendRefusal askToBeFriends(ServerCall& call, const std::string& otherId, Friend::Source source);
void hearRequest(ServerCall& call, const std::string& askingId, Instant when);  // unless they are blocked
// Who has asked the player becomes a friend. While one of the two lists is full, the request waits.
void acceptFriend(ServerCall& call, const std::string& otherId);
void withdrawRequest(ServerCall& call, const std::string& otherId);
enum class AndBlock { No, Yes };
void declineFriend(ServerCall& call, const std::string& otherId, AndBlock block);
void removeFriend(ServerCall& call, const std::string& otherId, AndBlock block);
void makeFriends(ServerCall& call, const std::string& otherId, Friend::Source source, Instant when);
void forgetFriend(GameServer& server, const std::string& playerId);  // among all others
void tellFriends(ServerPlayer& player);                              // sends the whole record

// What a friend does who is online: a word that clients know, as in an invitation that is put off.
inline constexpr const char* inTournament = "in-tournament";
// Whether somebody is online, as friends see it: players may hide, and a short cut of the connection is not noticed.
PresenceInfo presenceOf(GameServer& server, const std::string& userId);

}
