#pragma once
#include "core/Failures.h"
#include "core/events/SubscriptionList.h"
#include "engine/async/Promise.h"
#include "features/clubs/ChatMessage.h"

namespace Game {

// Somebody who follows a channel: he gets its last messages, the oldest first, when he begins and with each change.
struct ChatChannelSubscription : Subscription {
    explicit ChatChannelSubscription(std::string channelId) : channelId(std::move(channelId)) {}
    const std::string channelId;  // as the server gave it with the club, battle or match
    std::function<void(const std::vector<ChatMessage>& messages)> messagesUpdatedHandler;
};

struct SentChatMessage {
    std::int64_t sentMessageId = 0;  // below 0: only the sender sees it
    Instant sentMessageTimestamp{};
    std::optional<ServiceException> exception;
    static void describe(Fields<SentChatMessage>& f);
};

enum class ViewContext { BATTLE, GUILDS, ALL };  // where a chat is shown

class ChatServiceApi : public Publisher<ChatChannelSubscription> {
public:
    // Rejected for a subscription that is not registered. What is said too often in a short time goes to nobody, and
    // its sender does not notice.
    virtual Promise<SentChatMessage> sendMessage(const std::shared_ptr<ChatChannelSubscription>& subscription,
                                                 const ChatMessage& message) = 0;
    virtual InGameChatData getInGameChatData() const = 0;  // in the present language
    virtual bool isChatChannelEnabled(ViewContext viewContext) const = 0;  // the server may switch some kinds off
};

}
