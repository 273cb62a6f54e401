#pragma once
#include "server/GameServer.h"

namespace Game {

// Under which a player's devices are reached from outside. His client registers them once he has signed in.
struct PushTokens {
    std::set<std::string> tokens;
    static void describe(Fields<PushTokens>& f) { f("tokens", &PushTokens::tokens); }
};

// Says something to a player who has put the game aside: within a minute his device shows it in his language, as it
// does with reminders. Nothing for one who is playing, who has not answered the question about consent yet, or whose
// switches forbid this kind.
//     pushLine(server, friendOfHis, PushedLine::FriendOnline, user.username);
enum class PushedLine { Challenge, FriendOnline };
void pushLine(GameServer& server, ServerPlayer& to, PushedLine line, const std::string& from);

}
