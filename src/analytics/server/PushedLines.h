#pragma once
#include "server/GameServer.h"

namespace Game {

// The tokens by which push messages reach a player's devices. The client registers them once the player has signed in.
struct PushTokens {
    std::vector<std::string> tokens;  // the device that has come last stands last
    static void describe(auto& f) { f("tokens", &PushTokens::tokens); }
};

// Sends a message to a player whose game is in the background. Within a minute the device shows it in the player's
// language, like a reminder. Nothing is sent if the player is playing, has not yet answered the question about consent,
// or has switched this kind of message off.
//     pushLine(server, friendOfTheirs, PushedLine::FriendOnline, user.username);
enum class PushedLine { Challenge, FriendOnline };
void pushLine(GameServer& server, ServerPlayer& to, PushedLine line, const std::string& from);

}
