/*
 * Picks the next unseen chat message of one player out of a list, draws it as a phrase or an
 * emoji, and fades the bubble in and out. The ids already shown live in a part of the world that
 * the bubbles share, so a message taken by one is not news to another. A bubble needs its user id
 * before it can show anything. Ordinary messages are also reported to analytics, those about a
 * rematch are not.
 */
#include "features/h2h/results/H2HChatBubble.h"

#include <algorithm>
#include <filesystem>

#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<H2HChatBubble> h2hChatBubbleClass("H2HChatBubble");

static constexpr Seconds bubbleFadesIn{0.22}, bubbleStays{3.5}, bubbleFadesOut{0.16};
static constexpr const char* computerGolfer = "bot";  // its messages have no ids of their own

void H2HChatBubble::describe(Fields<H2HChatBubble>& f) {
    f.optional("rematchMessagesOnly", &H2HChatBubble::rematchMessagesOnly);
    f("canvasGroup", &H2HChatBubble::canvasGroup);
    f("horizontalBubble", &H2HChatBubble::horizontalBubble), f("emojiBubble", &H2HChatBubble::emojiBubble);
    f("messageField", &H2HChatBubble::messageField);
    f("emojiImage", &H2HChatBubble::emojiImage);
}

// popUp may have run before this. Without the check, the bubble would be hidden again just as its
// first message appears.
void H2HChatBubble::started() {
    if (!wasShown) node().setActive(false);
}

// Returns the first match in list order, or null. The pointer leads into the given list and is
// valid only as long as that is.
const ChatMessage* H2HChatBubble::newMessage(const std::vector<ChatMessage>& messages) const {
    const auto& seen = world().part<MessagesShown>().ids;
    auto isNew = [&](const ChatMessage& message) {
        const InGameChatItem* item = message.inGameChatItem();
        const auto* phrase = item ? item->getPreCannedTextChatItem() : nullptr;
        // An emoji has no phrase, so the left side is false and only an ordinary bubble takes it.
        return item && message.sender.id == userId && !seen.contains(message.id) &&
               (phrase && H2HServiceApi::isRematchChatId(phrase->id)) == rematchMessagesOnly;
    };
    const auto found = std::ranges::find_if(messages, isNew);
    return found == messages.end() ? nullptr : &*found;
}

bool H2HChatBubble::showNewMessageInList(const std::vector<ChatMessage>& messages, const std::string& locationSent) {
    if (userId.empty() || messages.empty()) return false;
    auto& seen = world().part<MessagesShown>().ids;
    // With 3 ids seen, a list of 4 is handled as usual, but one of 5 marks all except the highest
    // id as seen, so old talk isn't replayed.
    if (messages.size() >= seen.size() + 2) {  // after a gap only the newest is news
        const auto newest = std::ranges::max_element(messages, {}, &ChatMessage::id)->id;
        for (const ChatMessage& message : messages)
            if (message.id != newest) seen.insert(message.id);
    }
    const ChatMessage* message = newMessage(messages);
    if (!message) return false;
    // Were a computer golfer's id recorded, a later message with the same id would be taken for
    // seen.
    if (message->sender.name != computerGolfer) seen.insert(message->id);
    write(*message->inGameChatItem());
    popUp();
    if (rematchMessagesOnly) return true;
    Json::Object told{{"MODE", "h2h"}, {"STAGE", locationSent}};
    if (const auto* emoji = message->inGameChatItem()->getEmojiChatItem()) {
        told["EMOJI_NAME"] = std::filesystem::path(emoji->imageUrl).stem().string();
        told["EMOJI_IMAGE"] = emoji->imageUrl;
    } else {
        // Reads back the translated text, so write must have run before.
        told["PHRASE"] = messageField->text();
    }
    AnalyticsUtils::post("send-chat", told);
    return true;
}

void H2HChatBubble::write(const InGameChatItem& item) {
    const auto* emoji = item.getEmojiChatItem();
    const auto* phrase = item.getPreCannedTextChatItem();
    horizontalBubble->setActive(!emoji);
    emojiBubble->setActive(emoji);
    if (emoji) emojiImage->setImageUrl(emoji->imageUrl).ifPossible();
    if (phrase) messageField->setText(translate("ingamechat", phrase->id));
}

void H2HChatBubble::popUp() {
    wasShown = true;
    node().setActive(true);
    UISounds::playSfx("GP_TextPopup");
    canvasGroup->setAlpha(0);
    canvasGroup->fadeTo(1, bubbleFadesIn);
    // Stops the hiding planned for an earlier message. Otherwise a second one, 3 seconds after the
    // first, would vanish after half a second.
    going.kill();
    if (rematchMessagesOnly) return;
    // The wait starts with the fade-in, so the bubble is gone about 3.66 seconds after it popped
    // up: 3.5 of waiting and 0.16 of fading.
    going = callLater(this, bubbleStays, [this] {
        canvasGroup->fadeTo(0, bubbleFadesOut, Ease::inCubic).onComplete([this] { node().setActive(false); });
    });
    going.onRealTime();
}

}
