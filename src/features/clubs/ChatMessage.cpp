/*
 * Registers the kinds of chat items and payloads by name, and finds the concrete kind behind a
 * base pointer.
 */
#include "features/clubs/ChatMessage.h"

namespace Game {

static const SubtypeOf<InGameChatItem, EmojiChatItem> emojiChatItem("EmojiChatItem");
static const SubtypeOf<InGameChatItem, PreCannedTextChatItem> preCannedTextChatItem("PreCannedTextChatItem");
static const SubtypeOf<ChatMessage::Payload, ChatMessage::TextPayload> textPayload("TextPayload");
static const SubtypeOf<ChatMessage::Payload, ChatMessage::InGameChatItemPayload> itemPayload("JsonNodePayload");

// The cast goes by the actual type, so another kind of item gives null.
const EmojiChatItem* InGameChatItem::getEmojiChatItem() const { return dynamic_cast<const EmojiChatItem*>(this); }
const PreCannedTextChatItem* InGameChatItem::getPreCannedTextChatItem() const {
    return dynamic_cast<const PreCannedTextChatItem*>(this);
}
const InGameChatItem* ChatMessage::inGameChatItem() const {
    // A missing payload stays null through the cast, so callers need just one check.
    const auto* said = dynamic_cast<const InGameChatItemPayload*>(payload.get());
    return said ? said->inGameChatItem.get() : nullptr;
}

}
