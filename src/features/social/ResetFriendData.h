#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: no friends, no requests, nobody blocked, on both sides. To others it changes nothing.
struct ResetFriendDataCommand : ClientCommand {};

}
