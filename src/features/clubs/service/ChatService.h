/*
 * Declares the player's side of the chat, which holds channels only as long as they have
 * subscribers, and shares one pace and one store of unanswered lines between them. The channels
 * are reached through shared pointers, so that an answer from the server can still be handled
 * after the last subscriber has left.
 */
#pragma once
#include "core/events/EventHub.h"
#include "features/clubs/ChatServiceApi.h"
#include "features/clubs/service/ChatCommands.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/DivoServiceApi.h"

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
    bool isChatEmojiDisabled() const override { return globalChatEmojiDisabled; }
    // Blocking and reporting are answered here at once, without a command to the server: no user
    // comes back, and the list of blocked ones is empty.
    Promise<std::optional<ChatUser>> blockUser(const std::string&) override {
        return Promise<std::optional<ChatUser>>::resolved(std::nullopt);
    }
    Promise<bool> reportUser(const std::string&, const std::string&) override { return Promise<bool>::resolved(true); }
    Promise<std::vector<ChatUser>> getBlockedUsers() override {
        return Promise<std::vector<ChatUser>>::resolved(std::vector<ChatUser>());
    }
    Promise<> unblockUser(const std::string&) override { return Promise<>::resolved(); }
    ChatSettingChangeEvent onChatSettingChange() const override { return {}; }
    void setAnitSpamChecking(bool enforce) override { enforceAnitSpam = enforce; }
    // Only remembered for whoever asks; nothing in this class acts on it.
    void setDefaultViewState(DefaultViewState state) override { defaultViewState = state; }
    DefaultViewState getDefaultViewState() const override { return defaultViewState; }

private:
    struct Channel {  // one that somebody follows
        // It is `Starting` until the server has said yes.
        enum class State { Refused, Starting, Started };
        std::vector<ChatMessage> chatHistory;  // as they came
        SubscriptionList<ChatChannelSubscription> subscriptions;
        // Refused also stands for "not asked yet", which lets the first start() through.
        State state = State::Refused;
    };
    using ChannelPointer = std::shared_ptr<Channel>;

    // Null if nobody follows the channel.
    ChannelPointer find(const std::string& channelId) const;
    void start(const std::string& channelId);  // unless it has begun
    void handleDivoUpdated(const DivoUpdatedEvent& event);
    void receive(const std::string& channelId, const std::vector<ChatMessage>& messages);
    void addToHistory(const std::string& channelId, const std::vector<ChatMessage>& messages);
    // The channel must be followed, as its history is read without a check.
    std::vector<ChatMessage> linesOf(const std::string& channelId) const;  // the last ones are still on their way
    void tellLines(const std::string& channelId) const;
    Promise<SentChatMessage> send(const std::string& channelId, const ChatMessage& message);
    // Not a mere question: a message that passes is counted.
    bool isSpamMessage(Instant sendTime);

    ConnectionServiceApi& connection;
    std::map<std::string, ChannelPointer> channels;
    // Kept apart from the channels, so a line survives when its channel is left and followed again
    // before the answer.
    std::map<std::string, std::vector<ChatMessage>> onTheirWay;  // by channel, also by one that nobody follows now
    ChatUser chatUser;                                           // the player
    // Empty until the event with the game data comes; until then there is no limit on writing and
    // there are no emojis.
    GameData gameData;
    ChatPace pace;                             // in all channels
    // Lowered before each use, so the first id is -1.
    std::int64_t currentInvalidMessageId = 0;  // of those that nobody else sees
    bool enforceAnitSpam = true, globalChatEmojiDisabled = false;
    DefaultViewState defaultViewState = DefaultViewState::OPEN;
    std::set<std::string> chatChannelsDisabled;
    // Each publication reads the set anew, so chatChannelsDisabled has to be changed before
    // publishState() is called.
    Published<ChatDisabledUpdatedEvent> chatEnabledUpdated{
        [this](auto& tell) { tell({.channelsDisabled = chatChannelsDisabled}); }};
};

}
