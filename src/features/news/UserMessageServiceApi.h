#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/Messages.h"

namespace Game {

// The player's letters have changed. A new subscriber hears the present ones, even if the list is empty.
struct UserMessagingUpdatedEvent : EventHubEvent {
    std::vector<UserMessageItem> messages;  // in the server's order
};

// Messages to this player alone.
class UserMessageServiceApi {
public:
    virtual ~UserMessageServiceApi() = default;
    virtual Promise<> clearUserMessage(const std::string& messageId) = 0;  // for good; the list is updated first
};

}
