#pragma once
#include "core/events/EventHub.h"
#include "models/User.h"

namespace Game {

// The player is signed in, and the game data is there. New subscribers get it too.
struct UserLoginEvent : EventHubEvent {
    std::shared_ptr<User> user;
};
}
