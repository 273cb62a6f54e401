#include "features/clubs/server/ChatPage.h"

#include "features/clubs/service/ChatCommands.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr std::size_t messagesKept = 50, longestText = 500;           // bytes
constexpr std::string_view saidByPages = "private-chat-text-";        // phrases that no player can choose

struct ChatChannelState {
    std::int64_t lastId = 0;
    std::vector<ChatMessage> messages;
    std::set<std::string> listeners;
    static void describe(Fields<ChatChannelState>& f) {
        f("lastId", &ChatChannelState::lastId), f("messages", &ChatChannelState::messages);
        f("listeners", &ChatChannelState::listeners);
    }
};

void pushMessages(ServerPlayer& player, const std::string& channelId, std::vector<ChatMessage> messages) {
    ChatChannelUpdatedMessage update;
    update.channelId = channelId;
    update.messages = std::move(messages);
    player.push<ChatTopic>(std::move(update));
}

ChatMessage say(GameServer& server, const std::string& channelId, ChatMessage message) {
    auto& channel = server.shared().change<ChatChannelState>(channelId);
    message.id = ++channel.lastId;
    message.timestamp = server.now();
    channel.messages.push_back(message);
    if (channel.messages.size() > messagesKept) channel.messages.erase(channel.messages.begin());
    for (auto& id : channel.listeners)
        if (ServerPlayer* player = server.findPlayer(id)) pushMessages(*player, channelId, {message});
    return message;
}

class ChatPage : public ServerPage {
public:
    explicit ChatPage(GameServer& server) : server(server) {
        server.on<StartChatChannelSubscriptionCommand>([this](ServerCall& call, const ChatChannelParams& params) {
            StartChatChannelSubscriptionCommand::Result result;
            if (!isAllowed(call, params.channelId)) return result.exception = refusal("NOT_ALLOWED"), result;
            auto& channel = this->server.shared().change<ChatChannelState>(params.channelId);
            channel.listeners.insert(call.player.id);
            if (!channel.messages.empty()) pushMessages(call.player, params.channelId, channel.messages);
            return result;
        });
        server.on<StopChatChannelSubscriptionCommand>([this](ServerCall& call, const ChatChannelParams& params) {
            if (this->server.shared().has<ChatChannelState>(params.channelId))
                this->server.shared().change<ChatChannelState>(params.channelId).listeners.erase(call.player.id);
            return Empty();
        });
        server.on<SendChatMessageCommand>([this](ServerCall& call, const SendChatMessageCommand::Params& params) {
            SentChatMessage result;
            if (!isAllowed(call, params.channelId) || !canBeSaid(params.payload.get()))
                return result.exception = refusal("NOT_ALLOWED"), result;
            ChatMessage message;
            message.payload = params.payload;
            const auto shown = socialInfoOf(call, call.player.id);
            message.sender = {call.player.id, shown ? shown->name : "", shown ? shown->imageUrl : ""};
            message = say(this->server, params.channelId, std::move(message));
            result.sentMessageId = message.id;
            result.sentMessageTimestamp = *message.timestamp;
            return result;
        });
    }

private:
    static ServiceException refusal(const char* code) { return {"", code, "chat"}; }

    bool isAllowed(ServerCall& call, const std::string& channelId) {
        bool isAllowed = false;
        server.tell(call, ChatEntered{channelId, isAllowed});
        return isAllowed;
    }
    // Others see what comes through here: their games would fetch any picture that a message names.
    bool canBeSaid(const ChatMessage::Payload* payload) {
        if (auto* text = dynamic_cast<const ChatMessage::TextPayload*>(payload))
            return !text->text.empty() && text->text.size() <= longestText;
        auto* said = dynamic_cast<const ChatMessage::InGameChatItemPayload*>(payload);
        const InGameChatItem* item = said ? said->inGameChatItem.get() : nullptr;
        if (!item) return false;
        if (auto* phrase = item->getPreCannedTextChatItem()) return !phrase->id.starts_with(saidByPages);
        auto* emoji = item->getEmojiChatItem();
        return emoji && std::ranges::count(gameDataOf(server).inGameChatEmojis(), emoji->imageUrl);
    }

    GameServer& server;
};
const ServerPageClass<ChatPage> chatPage;

}

void sayInChat(GameServer& server, const std::string& channelId, const ChatUser& sender,
               std::shared_ptr<InGameChatItem> item) {
    ChatMessage message(std::move(item));
    message.sender = sender;
    say(server, channelId, std::move(message));
}
void endChat(GameServer& server, const std::string& channelId) {
    if (server.shared().has<ChatChannelState>(channelId)) server.shared().remove<ChatChannelState>(channelId);
}

}
