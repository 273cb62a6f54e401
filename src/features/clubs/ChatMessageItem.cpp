/*
 * Shows one chat item as a phrase or a picture. Both fields start hidden; setData turns on the one
 * that fits, and keeps the item and callback for onPress.
 */
#include "features/clubs/ChatMessageItem.h"

#include "core/Failures.h"

namespace Game {

static const ComponentClass<ChatMessageItem> chatMessageItemClass("ChatMessageItem");

void ChatMessageItem::describe(Fields<ChatMessageItem>& f) {
    f.optional("textField", &ChatMessageItem::textField);
    f.optional("emojiImage", &ChatMessageItem::emojiImage);
    f.method("onPress", &ChatMessageItem::onPress);
}

void ChatMessageItem::created() {
    // A preview keeps both fields as they are laid out.
    if (world().part<Blueprints>().isPreview) return;
    if (textField) textField->node().setActive(false);
    if (emojiImage) emojiImage->node().setActive(false);
}

Promise<> ChatMessageItem::setData(Item inGameChatItem, Callback callback) {
    item = std::move(inGameChatItem);
    onChosen = std::move(callback);
    const auto* phrase = item ? item->getPreCannedTextChatItem() : nullptr;
    const auto* emoji = item ? item->getEmojiChatItem() : nullptr;
    // A phrase without a text field to show it falls through to the rejection below, because it is
    // no emoji.
    if (phrase && textField) {
        textField->node().setActive(true);
        textField->setText(phrase->text);
        return Promise<>::resolved();
    }
    if (!emoji || !emojiImage)
        return Promise<>::rejected(std::runtime_error("ChatMessageItem does not support this type of chat item."));
    emojiImage->node().setActive(true);
    return emojiImage->setImageUrl(emoji->imageUrl).then(this, [this] {
        // A load can succeed and still leave no sprite; throwing here turns that into a rejection
        // for the caller.
        if (!emojiImage->image->sprite()) throw NonFatalException("an emoji without a picture");
    });
}

void ChatMessageItem::onPress() {
    if (onChosen) onChosen(item);
}

}
