/*
 * Declares the client's two message services. One keeps the list that the server pushes, the other
 * reads the player's own messages from the user. Both publish through members that build the event
 * from the present state whenever they are asked, so no finished event has to be stored.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/events/EventHub.h"
#include "features/news/MessagingServiceApi.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// The declaration is enough for a reference parameter and keeps the commands out of this header.
struct MessagesUpdatedMessage;

class MessagingService final : public Object, public MessagingServiceApi {
    using Messages = MessagingUpdatedEvent::Messages;

public:
    MessagingService();
    bool isInitialized() const override { return messages.has_value(); }
    Promise<> updateMessagingState(const std::vector<std::string>& messageIds) override;
    Promise<GrantRewardsResponse> claimNewsRewardItem(const std::string& messageId) override;
    // The list is empty before the first push and also when the server lists nothing;
    // isInitialized() tells the two apart.
    Messages getMessages() const override { return messages.value_or(Messages()); }
    MotdMessages getMotds() const override;
    ContextualOfferState getContextualOfferState(const User& user, const std::string& storeItemId) const override;

private:
    void take(const MessagesUpdatedMessage& push);

    // These references are bound once, in the constructor, so both services have to be there
    // before this one is made.
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    std::optional<Messages> messages;  // none before the first push
    // Once true, it stays true for the life of the service.
    bool wasContentReleased = false;
    // Says nothing before the first push, so that subscribers don't take a missing list for an
    // empty one.
    Published<MessagingUpdatedEvent> updated{[this](auto& tell) {
        if (messages) tell({.messages = *messages});
    }};
    Published<DLCManifestUpdatedEvent> contentReleased{[this](auto& tell) {
        if (wasContentReleased) tell({});
    }};
};

class UserMessageService final : public Object, public UserMessageServiceApi {
public:
    UserMessageService();
    Promise<> clearUserMessage(const std::string& messageId) override;

private:
    // Looks up the user each time. Without a user it tells an empty list rather than staying
    // silent.
    Published<UserMessagingUpdatedEvent> updated{[](auto& tell) {
        const auto user = getService<UserServiceApi>().getUser();
        tell({.messages = user ? user->userMessageData->messages : std::vector<UserMessageItem>()});
    }};
};

}
