#pragma once
#include "models/Messages.h"
#include "server/GameServer.h"

namespace Game {

// Writes a letter to one player, who finds it among the news until they delete it. Id and time are filled in here.
//
//     writeLetter(server.callOf(other), {.name = "gift", .header = "gift.header", .description = "gift.body"});
//
// Header and description are keys of the file `userMessage`, unless the letter says that they are plain text.
void writeLetter(ServerCall& call, UserMessageItem letter);

// An event in which the player was does not go on, and has given back what it had cost. Its picture says which one.
void tellCalledOff(ServerCall& call, const std::string& picture = "/images/news/morning.png");

}
