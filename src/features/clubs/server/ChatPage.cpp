/*
 * Runs the chat channels on the server: shared state holds the latest lines and the listeners of
 * each channel, and each player's state holds the channels they listen to. A player's message has
 * to get through the checks on access, content and pace before it is numbered, stored and pushed
 * to the listeners. Other server code speaks through sayInChat, which goes straight to the storing
 * step. The two lists of who listens where mirror each other, so joining writes both and leaving
 * clears both.
 */
#include "features/clubs/server/ChatPage.h"

#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/clubs/service/ChatCommands.h"
#include "features/social/server/SocialPage.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// The limit holds for each channel separately.
constexpr std::size_t messagesKept = 50;
constexpr int longestText = 140;              // units
constexpr std::size_t longestPhraseId = 100;  // bytes
// No player can choose these phrases.
constexpr std::string_view saidByPages = "private-chat-text-";
constexpr Duration delays = 2s;  // by which two messages may come closer together

struct ChatChannelState {
    // Goes on counting when old lines are dropped, so a number is not given twice while the
    // channel exists.
    std::int64_t lastId = 0;
    std::vector<ChatMessage> messages;
    // Holds ids and not pointers, since a listener may be away when a message comes; say skips
    // those it cannot find.
    std::set<std::string> listeners;
    static void describe(Fields<ChatChannelState>& f) {
        f("lastId", &ChatChannelState::lastId), f("messages", &ChatChannelState::messages);
        f("listeners", &ChatChannelState::listeners);
    }
};
// The reverse of the listeners in the channels, so that a departure need not search every channel.
struct ChatsHeard {  // of a player
    std::set<std::string> channels;
    static void describe(Fields<ChatsHeard>& f) { f("channels", &ChatsHeard::channels); }
};

// Works on whole characters, because the ranges cannot be tested on single UTF-8 bytes. The
// joiner, the picture selector and the key sign go as well, as they would stay behind unseen: a
// keycap 1 becomes a plain "1". Plain symbols within the ranges, such as a black star, are removed
// too.
std::string withoutEmojis(std::string_view text) {
    constexpr char32_t joiner = 0x200D, asPicture = 0xFE0F, key = 0x20E3;
    std::u32string letters = decodeUtf8(text);
    std::erase_if(letters, [](char32_t c) {
        return (c >= 0x2300 && c < 0x2400) || (c >= 0x2600 && c < 0x27C0) || (c >= 0x2B00 && c < 0x2C00) ||
               (c >= 0x1F000 && c < 0x20000) || c == joiner || c == asPicture || c == key;
    });
    return encodeUtf8(letters);
}

void pushMessages(ServerPlayer& player, const std::string& channelId, std::vector<ChatMessage> messages) {
    ChatChannelUpdatedMessage update;
    update.channelId = channelId;
    update.messages = std::move(messages);
    player.push<ChatTopic>(std::move(update));
}

// Gives back the message with its id and time, which send needs for its answer.
ChatMessage say(GameServer& server, const std::string& channelId, ChatMessage message) {
    auto& channel = server.shared().change<ChatChannelState>(channelId);
    message.id = ++channel.lastId;
    // A time that the caller has set is kept.
    if (!message.timestamp) message.timestamp = server.now();
    channel.messages.push_back(message);
    if (channel.messages.size() > messagesKept) {  // who fills half of it pushes out their own lines, not the others'
        const auto isTheirs = [&](const ChatMessage& other) { return other.sender.id == message.sender.id; };
        // The new line is already counted. With 51 lines, a sender who has 26 of them loses their
        // own oldest; with 25, the oldest of the whole channel goes. One line leaves for each that
        // comes in, so the limit holds.
        const bool isHalf = std::ranges::count_if(channel.messages, isTheirs) > std::ptrdiff_t(messagesKept / 2);
        channel.messages.erase(isHalf ? std::ranges::find_if(channel.messages, isTheirs) : channel.messages.begin());
    }
    for (auto& id : channel.listeners)
        if (ServerPlayer* player = server.findPlayer(id)) pushMessages(*player, channelId, {message});
    return message;
}

class ChatPage : public ServerPage {
public:
    explicit ChatPage(GameServer& gameServer) : server(gameServer) {
        server.on<StartChatChannelSubscriptionCommand>([this](ServerCall& call, const ChatChannelParams& params) {
            StartChatChannelSubscriptionCommand::Result result;
            result.exception = whyClosed(call, params.channelId);
            // Leaves before anything is written, so a refused player is in neither list.
            if (result.exception) return result;
            auto& channel = server.shared().change<ChatChannelState>(params.channelId);
            channel.listeners.insert(call.player.id);
            call.player.change<ChatsHeard>().channels.insert(params.channelId);
            // Only the newcomer gets the stored lines; the others have had them already.
            if (!channel.messages.empty()) pushMessages(call.player, params.channelId, channel.messages);
            return result;
        });
        server.on<StopChatChannelSubscriptionCommand>([this](ServerCall& call, const ChatChannelParams& params) {
            // Needs no check of its own, since leaveChat does nothing for a player who is not
            // listening.
            leaveChat(server, params.channelId, call.player.id);
            return Empty();
        });
        server.on<SendChatMessageCommand>(
            [this](ServerCall& call, const SendChatMessageCommand::Params& params) { return send(call, params); });
        // A new run of the game enters the chats that it needs. All that an earlier run has left open is closed before.
        const auto leaveAll = [this](ServerPlayer& player) {
            if (!player.has<ChatsHeard>()) return;
            // Loops over a copy, because leaveChat erases from the very set that is being read.
            for (auto& channel : std::set(player.get<ChatsHeard>().channels)) leaveChat(server, channel, player.id);
        };
        server.when(PlayerMoment::Came, leaveAll);
        server.when(PlayerMoment::Gone, [this, leaveAll](ServerPlayer& player) {
            leaveAll(player);
            paces.erase(player.id);
            forgetLines(player.id);
            // A second pass after the current work, for lines that are added in the player's name
            // while others handle the same moment. The id is copied, as the player object may be
            // gone by then.
            server.later({}, [this, id = player.id] { forgetLines(id); });  // what pages say about the departure
        });
    }

private:
    static ServiceException refusal(const char* code) { return {"", code, "chat"}; }

    std::optional<ServiceException> whyClosed(ServerCall& call, const std::string& channelId) {
        // Starts as a refusal: unless a page that knows the channel answers the event and sets it,
        // nobody gets in. The same answer fills in the kind, which is why the switch is tested
        // afterwards.
        bool isAllowed = false;
        std::string kind;
        server.tell(call, ChatEntered{channelId, isAllowed, kind});
        if (!isAllowed) return refusal("NOT_ALLOWED");
        if (isSwitchedOff(server, SwitchedOff::chats, kind)) return refusal("CHAT_DISABLED");
        return std::nullopt;
    }

    SentChatMessage send(ServerCall& call, const SendChatMessageCommand::Params& params) {
        // Asked again for each message, because access may have ended since the player opened the
        // chat.
        if (const auto why = whyClosed(call, params.channelId)) return {.exception = why};
        const auto settings = remoteConfiguration(server);
        const DivoConfig* lettersOnly = settings.get("chatAlphaNumericOnly");
        // Without the setting, emojis are allowed.
        const bool hasEmojis = !lettersOnly || !lettersOnly->boolVal;
        ChatMessage message;
        message.payload = said(params.payload, hasEmojis);
        // On a refusal the content is tried again with emojis allowed, to find the reason. A text
        // of nothing but emojis passes that time and gives EMOJIS_DISABLED; a blank one fails
        // again and gives NOT_ALLOWED.
        if (!message.payload)
            return {.exception = refusal(said(params.payload, true) ? "EMOJIS_DISABLED" : "NOT_ALLOWED")};
        // Asked last, so messages refused above do not count towards the player's pace.
        if (saysTooMuch(call.player.id)) return {.exception = refusal("USER_MUTED")};
        const auto shown = socialInfoOf(call, call.player.id);
        // Name and picture come from the server's own record, not from what the player's game has
        // sent.
        message.sender = {call.player.id, shown ? shown->name : "", shown ? shown->imageUrl : ""};
        message = say(server, params.channelId, std::move(message));
        // Only typed text is announced to other pages, in the form in which it was stored; phrases
        // and emojis are not.
        if (auto* text = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get()))
            server.tell(call, ChatSpoken{params.channelId, text->text});
        return {.sentMessageId = message.id, .sentMessageTimestamp = *message.timestamp};
    }

    // The message as others read it; none when it may not be said. Pictures must be the game's own, because the other
    // players' games would fetch any picture that a message names.
    std::shared_ptr<ChatMessage::Payload> said(const std::shared_ptr<ChatMessage::Payload>& payload, bool hasEmojis) {
        if (auto* typed = dynamic_cast<const ChatMessage::TextPayload*>(payload.get())) {
            // Emojis go before the trimming, so "hi" followed by a blank and an emoji ends up as
            // "hi", and they take up none of the permitted length.
            const std::string written = hasEmojis ? typed->text : withoutEmojis(typed->text);
            const std::string text = withoutBlanksAround(oneLine(written, longestText));
            return text.empty() ? nullptr : std::make_shared<ChatMessage::TextPayload>(text);
        }
        auto* chosen = dynamic_cast<const ChatMessage::InGameChatItemPayload*>(payload.get());
        const InGameChatItem* item = chosen ? chosen->inGameChatItem.get() : nullptr;
        if (!item) return nullptr;
        // An id of 100 bytes still passes, one of 101 does not.
        if (auto* phrase = item->getPreCannedTextChatItem())
            return phrase->id.size() > longestPhraseId || phrase->id.starts_with(saidByPages) ? nullptr : payload;
        auto* emoji = item->getEmojiChatItem();
        // The picture's address must equal one in the game data exactly.
        const bool isOurs = emoji && std::ranges::count(gameDataOf(server).inGameChatEmojis(), emoji->imageUrl) > 0;
        return isOurs && hasEmojis ? payload : nullptr;
    }

    // Removes the lines of a player. Others may still have them on their devices until they open the chat again.
    void forgetLines(const std::string& gone) {
        ServerState& shared = server.shared();
        for (auto& id : shared.names<ChatChannelState>()) {
            const auto isTheirs = [&](const ChatMessage& message) { return message.sender.id == gone; };
            // Reads first, so that only channels that hold such lines are opened for change.
            if (std::ranges::none_of(shared.get<ChatChannelState>(id).messages, isTheirs)) continue;
            std::erase_if(shared.change<ChatChannelState>(id).messages, isTheirs);
        }
    }

    bool saysTooMuch(const std::string& playerId) {
        // The first message of a player creates their entry here, and it lasts until they leave.
        return paces[playerId].isTooMuch(gameDataOf(server).chatAntiSpamSettings(), server.now(), delays);
    }

    GameServer& server;
    std::map<std::string, ChatPace> paces;  // by player
};
const ServerPageClass<ChatPage> chatPage;

}

// Makes none of the checks that send makes; the caller answers for the channel, the sender and the
// content.
void sayInChat(GameServer& server, const std::string& channelId, ChatMessage message) {
    say(server, channelId, std::move(message));
}
void sayInChat(GameServer& server, const std::string& channelId, const ChatUser& sender,
               std::shared_ptr<InGameChatItem> item) {
    ChatMessage message(std::move(item));
    message.sender = sender;
    say(server, channelId, std::move(message));
}
void leaveChat(GameServer& server, const std::string& channelId, const std::string& playerId) {
    // Looks before it changes, so a channel that does not exist is not created by someone leaving
    // it.
    if (server.shared().has<ChatChannelState>(channelId) &&
        server.shared().get<ChatChannelState>(channelId).listeners.contains(playerId))
        server.shared().change<ChatChannelState>(channelId).listeners.erase(playerId);
    // For a player who is not there, only the channel's side is cleared.
    if (ServerPlayer* player = server.findPlayer(playerId);
        player && player->get<ChatsHeard>().channels.contains(channelId))
        player->change<ChatsHeard>().channels.erase(channelId);
}
void endChat(GameServer& server, const std::string& channelId) {
    if (!server.shared().has<ChatChannelState>(channelId)) return;
    // The listeners leave while the channel still exists, since its list is the only way to find
    // whose own lists need clearing. It is copied because each leaveChat shortens it.
    for (auto& id : std::set(server.shared().get<ChatChannelState>(channelId).listeners))
        leaveChat(server, channelId, id);
    server.shared().remove<ChatChannelState>(channelId);
}

}
