#pragma once
#include "features/clubs/ChatServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class ChatService final : public Object, public ChatServiceApi {
public:
    static constexpr std::size_t MAX_PAST_MESSAGES = 50;  // kept of each channel

    ChatService();
    void registerSubscription(std::shared_ptr<ChatChannelSubscription> subscription) override;
    void unregisterSubscription(const std::shared_ptr<ChatChannelSubscription>& subscription) override;
    Promise<SentChatMessage> sendMessage(const std::shared_ptr<ChatChannelSubscription>& subscription,
                                         const ChatMessage& message) override;
    InGameChatData getInGameChatData() const override;
    bool isChatChannelEnabled(ViewContext viewContext) const override;

private:
    struct Channel {  // one that somebody follows
        std::vector<ChatMessage> chatHistory;  // as they came
        SubscriptionList<ChatChannelSubscription> subscriptions;
        bool isStarted = false;  // the server has said yes
    };
    using ChannelPointer = std::shared_ptr<Channel>;

    ChannelPointer find(const std::string& channelId) const;
    void start(const std::string& channelId);
    void receive(const std::string& channelId, const std::vector<ChatMessage>& messages);
    void addToHistory(const ChannelPointer& channel, const std::vector<ChatMessage>& messages);
    bool isSpamMessage(Instant sendTime);

    ConnectionServiceApi& connection;
    std::map<std::string, ChannelPointer> channels;
    ChatUser chatUser;  // the player
    GameData gameData;
    std::vector<Instant> lastSubmitTimes;      // in all channels
    std::int64_t currentInvalidMessageId = 0;  // of those that nobody else sees
};

}
