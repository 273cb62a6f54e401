#pragma once
#include "features/social/server/Friends.h"

// Codes by which players find each other: six letters and digits, small or capital. Whoever brings a new player by their
// code gets a bag, and so does the new player.
namespace Game {

void giveFriendCode(ServerCall& call);  // unless there is one already
// Empty for an unknown code.
std::string playerWithCode(GameServer& server, const std::string& friendCode);
// Sends a request to the code's owner. The owner of the player's first code counts as the one who brought them here.
FriendRefusal useFriendCode(ServerCall& call, const std::string& friendCode);
// Names the player to the one who brought them here. That one gets the bag once the player has enough trophies.
void thankReferrer(ServerCall& call);
void forgetReferrals(ServerCall& call);  // of a player whose account ends

}
