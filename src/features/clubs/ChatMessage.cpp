#include "features/clubs/ChatMessage.h"

namespace Game {

static const SubtypeOf<InGameChatItem, EmojiChatItem> emojiChatItem("EmojiChatItem");
static const SubtypeOf<InGameChatItem, PreCannedTextChatItem> preCannedTextChatItem("PreCannedTextChatItem");
static const SubtypeOf<ChatMessage::Payload, ChatMessage::TextPayload> textPayload("TextPayload");
static const SubtypeOf<ChatMessage::Payload, ChatMessage::InGameChatItemPayload> itemPayload("JsonNodePayload");

const EmojiChatItem* InGameChatItem::getEmojiChatItem() const { return dynamic_cast<const EmojiChatItem*>(this); }
const PreCannedTextChatItem* InGameChatItem::getPreCannedTextChatItem() const {
    return dynamic_cast<const PreCannedTextChatItem*>(this);
}
const InGameChatItem* ChatMessage::inGameChatItem() const {
    const auto* said = dynamic_cast<const InGameChatItemPayload*>(payload.get());
    return said ? said->inGameChatItem.get() : nullptr;
}

void EmojiChatItem::describe(Fields<EmojiChatItem>& f) {
    f("id", &EmojiChatItem::id), f("imageUrl", &EmojiChatItem::imageUrl);
}
void PreCannedTextChatItem::describe(Fields<PreCannedTextChatItem>& f) { f("id", &PreCannedTextChatItem::id); }
void ChatUser::describe(Fields<ChatUser>& f) {
    f("id", &ChatUser::id), f("name", &ChatUser::name), f("imageUrl", &ChatUser::imageUrl);
}
void ChatMessage::TextPayload::describe(Fields<TextPayload>& f) { f("text", &TextPayload::text); }
void ChatMessage::InGameChatItemPayload::describe(Fields<InGameChatItemPayload>& f) {
    f("messageData", &InGameChatItemPayload::inGameChatItem);
}
void ChatMessage::describe(Fields<ChatMessage>& f) {
    f("id", &ChatMessage::id), f("sender", &ChatMessage::sender), f("payload", &ChatMessage::payload);
    f("timestamp", &ChatMessage::timestamp);
}

}
