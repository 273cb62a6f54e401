#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/news/MessagingUserState.h"
#include "features/store/RewardServiceApi.h"
#include "models/Messages.h"

namespace Game {

struct User;

// A message of the day for those who know the game: newcomers learn one thing after the other.
struct TipMessageItem final : MOTDMessageItem {
    static void describe(Fields<TipMessageItem>& f) { f.inherit<MOTDMessageItem>(); }
};

// The server's messages have changed, or what the player has seen of them. A new subscriber hears the present messages,
// once there are some.
struct MessagingUpdatedEvent : EventHubEvent {
    using Messages = std::vector<std::shared_ptr<MessageItem>>;
    Messages messages;  // in the server's order

    template <class Kind>  // such as AlertMessageItem
    std::vector<std::shared_ptr<Kind>> all() const {
        std::vector<std::shared_ptr<Kind>> found;
        for (auto& message : messages)
            if (auto one = std::dynamic_pointer_cast<Kind>(message)) found.push_back(std::move(one));
        return found;
    }
};

// What the server has to say to all players: news, messages of the day, offers, alerts and gifts.
class MessagingServiceApi {
public:
    using MotdMessages = std::vector<std::shared_ptr<MOTDMessageItem>>;

    virtual ~MessagingServiceApi() = default;
    virtual bool isInitialized() const = 0;  // the first list has come
    // Tells the server that the player has seen these messages. After that, the player's `messagingUserStates` say so.
    virtual Promise<> updateMessagingState(const std::vector<std::string>& messageIds) = 0;
    // Claims what a RewardMessageItem promises. Grants among it are claimed by the window that opens bags. The message
    // leaves the list by itself.
    virtual Promise<GrantRewardsResponse> claimNewsRewardItem(const std::string& messageId) = 0;
    virtual MessagingUpdatedEvent::Messages getMessages() const = 0;  // empty before the first list
    virtual MotdMessages getMotds() const = 0;                        // and the offers among them

    struct ContextualOfferState {
        std::shared_ptr<MessagingUserState> state;  // none while the player has not seen it
        std::shared_ptr<MOTDMessageItem> motd;      // none when no message offers it
    };
    // The first message that offers this item of the store.
    virtual ContextualOfferState getContextualOfferState(const User& user, const std::string& storeItemId) const = 0;
};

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
