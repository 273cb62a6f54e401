#pragma once
#include <optional>
#include <string>

#include "engine/describe/Fields.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// What one player has seen of one of the server's messages. Only the server writes it.
struct MessagingUserState {
    std::string id;  // of the message
    // Until then it does not show by itself again; none: no wait.
    std::optional<Instant> nextDisplayTime;
    int timesSeen = 0;

    static void describe(auto& f) {
        f("id", &MessagingUserState::id);
        f("nextDisplayTime", &MessagingUserState::nextDisplayTime);
        f("timesSeen", &MessagingUserState::timesSeen);
    }
};

}
