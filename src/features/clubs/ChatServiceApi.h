#pragma once
#include "core/Failures.h"
#include "core/events/EventHub.h"
#include "core/events/SubscriptionList.h"
#include "engine/async/Promise.h"
#include "features/clubs/ChatMessage.h"

namespace Game {

// Follows a channel. The handler gets the last messages, the oldest first, when it is registered and with each change.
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
enum class DefaultViewState { OPEN, CLOSED };

// The kinds of chats that the server has switched off: "battle" or "guilds". A new subscriber hears the present state.
struct ChatDisabledUpdatedEvent : EventHubEvent {
    std::set<std::string> channelsDisabled;
};
struct ChatSettingChangeEvent {};  // nothing raises it

class ChatServiceApi : public Publisher<ChatChannelSubscription> {
public:
    // Rejected for a subscription that is not registered. Messages that a player sends too quickly go to nobody, and
    // the sender does not notice.
    virtual Promise<SentChatMessage> sendMessage(const std::shared_ptr<ChatChannelSubscription>& subscription,
                                                 const ChatMessage& message) = 0;
    virtual InGameChatData getInGameChatData() const = 0;                  // in the present language
    virtual bool isChatChannelEnabled(ViewContext viewContext) const = 0;  // the server may switch some kinds off
    virtual bool isChatEmojiDisabled() const = 0;                          // likewise

    // Kept for callers: nobody is ever blocked in a chat, and nothing is stored or sent. Players are blocked among the
    // friends, and offensive texts are reported with FlaggedContentServiceApi.
    virtual Promise<std::optional<ChatUser>> blockUser(const std::string& userId) = 0;
    virtual Promise<bool> reportUser(const std::string& userId, const std::string& chatContext) = 0;
    virtual Promise<std::vector<ChatUser>> getBlockedUsers() = 0;
    virtual Promise<> unblockUser(const std::string& userId) = 0;

    virtual ChatSettingChangeEvent onChatSettingChange() const = 0;
    virtual void setAnitSpamChecking(bool enforce) = 0;
    virtual void setDefaultViewState(DefaultViewState state) = 0;  // kept for callers
    virtual DefaultViewState getDefaultViewState() const = 0;
};

}
