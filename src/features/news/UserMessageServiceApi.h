#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/Messages.h"

namespace Game {

// The letters of the player have changed. A new subscriber hears those that he has, if only an empty list.
struct UserMessagingUpdatedEvent : EventHubEvent {
    std::vector<UserMessageItem> messages;  // in the server's order
};

// Messages to this player alone.
class UserMessageServiceApi {
public:
    virtual ~UserMessageServiceApi() = default;
    virtual Promise<> clearUserMessage(const std::string& messageId) = 0;  // for good; the shorter list comes first
};

}
