/*
 * Declares the service for the messages in the player's own document, which it reads afresh for
 * each event that it publishes.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/news/MessagingServiceApi.h"

namespace Game {

class UserMessageService final : public Object, public UserMessageServiceApi {
public:
    UserMessageService();
    Promise<> clearUserMessage(const std::string& messageId) override;

private:
    std::vector<UserMessageItem> messages() const;  // of the player's document

    UserServiceApi& users;
    // Captures `this`, so the function works only for the object in which it was made.
    Published<UserMessagingUpdatedEvent> updated{[this](auto& tell) { tell({.messages = messages()}); }};
};

}
