#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: removes the player's friends, requests and blocks, on both sides. For other players it does nothing.
struct ResetFriendDataCommand : ClientCommand {};

}
