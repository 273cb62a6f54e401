/*
 * Connects the current match to its chat channel and checks what the player may send. joinChat
 * puts a subscription into the session, whose handler copies arriving messages to `chat` and
 * announces them; leaveChat undoes this. getInGameChatData has to run before a message can pass,
 * because sending is checked against the data that it stores.
 */
#include "core/text/Translation.h"
#include "features/h2h/match/MatchChat.h"
#include "features/h2h/service/H2HService.h"

// What the two players of a match say to each other.
namespace Game {

static void forgetShownMessages() { World::current().part<H2HChatBubble::MessagesShown>().ids.clear(); }

void H2HService::joinChat(const H2HMatchSession& session) {
    forgetShownMessages();
    // A reference into the session, so the assignment below is what a later call sees: a second
    // start event then doesn't subscribe again.
    auto& subscription = session.chatChannelSubscription;
    if (subscription || session.matchInfo->chatChannelId.empty()) return;
    subscription = std::make_shared<ChatChannelSubscription>(session.matchInfo->chatChannelId);
    // Each update replaces the whole conversation instead of adding to it.
    subscription->messagesUpdatedHandler = [this](const std::vector<ChatMessage>& messages) {
        chat = messages;
        chatUpdated.publishState();
    };
    chatService.registerSubscription(subscription);
}

void H2HService::leaveChat(const H2HMatchSession& session) {
    // The session's pointer is emptied as it is read, so leaving twice unregisters once.
    if (auto subscription = std::exchange(session.chatChannelSubscription, nullptr))
        chatService.unregisterSubscription(subscription);
    chat.clear();
    forgetShownMessages();
}

// Shows a refusal in the bot's name on this device only: the message is published to listeners,
// but neither sent nor added to `chat`.
void H2HService::rejectBotRematch() {
    if (!currentMatchSession) return;
    ChatMessage message(
        std::make_shared<PreCannedTextChatItem>(rejectedRematchChatId, translate("ingamechat", rejectedRematchChatId)));
    message.sender = {currentMatchSession->opponentUserId, "bot", ""};
    chatUpdated.publish({{}, {std::move(message)}});
}

InGameChatData H2HService::getInGameChatData() { return inGameChatData = chatService.getInGameChatData(); }

// A player can only say what the window offers: the server says the rest for the players.
static bool isAllowed(const InGameChatData& data, const InGameChatItem& item) {
    // Phrases are compared by id and emojis by picture. Both items must be of the same kind, so a
    // phrase can't match an emoji, and an empty list allows nothing.
    auto isSame = [&](const std::shared_ptr<InGameChatItem>& allowed) {
        const auto *phrase = item.getPreCannedTextChatItem(), *allowedPhrase = allowed->getPreCannedTextChatItem();
        const auto *emoji = item.getEmojiChatItem(), *allowedEmoji = allowed->getEmojiChatItem();
        return (phrase && allowedPhrase && phrase->id == allowedPhrase->id) ||
               (emoji && allowedEmoji && emoji->imageUrl == allowedEmoji->imageUrl);
    };
    return std::ranges::any_of(data.filteredAllowableChatItems, isSame);
}

void H2HService::sendInGameChatMessage(const std::shared_ptr<InGameChatItem>& item) {
    const auto& session = currentMatchSession;
    // Whatever fails here is dropped without a word to the caller.
    if (!item || !session || !session->chatChannelSubscription || !isAllowed(inGameChatData, *item)) return;
    chatService.sendMessage(session->chatChannelSubscription, ChatMessage(item)).ifPossible();
}

}
