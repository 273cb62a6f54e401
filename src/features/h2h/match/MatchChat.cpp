/*
 * Lets a player pick a phrase or emoji and shows incoming ones in a bubble. H2HChatOpener opens
 * the window once at a time; the window fills its two grids from the service's allowed items,
 * sends the chosen one and closes. H2HChatBubble searches a message list for an unseen one from
 * its user, writes it and pops up. The ids already seen are kept in the world's MessagesShown
 * rather than in the bubble.
 */
#include "features/h2h/match/MatchChat.h"

#include <algorithm>
#include <filesystem>

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<H2HChatModalConroller> h2hChatModalClass("H2HChatModalConroller");

void H2HChatModalConroller::describe(Fields<H2HChatModalConroller>& f) {
    f.inherit<UIScreen>();
    f("grid", &H2HChatModalConroller::grid);
    f("emojis", &H2HChatModalConroller::emojis);
    f("chatItemBlueprint", &H2HChatModalConroller::chatItemBlueprint);
    f("emojiBlueprint", &H2HChatModalConroller::emojiBlueprint);
}

void H2HChatModalConroller::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                      const ViewData& restoreState) {
    h2hService = &getService<H2HServiceApi>();
    for (auto& item : h2hService->getInGameChatData().filteredAllowableChatItems) {
        const bool isPhrase = item->isPreCannedText();
        auto& cell = *(isPhrase ? chatItemBlueprint : emojiBlueprint)
                          .instantiate(isPhrase ? grid.get() : emojis.get())
                          .get<ChatMessageItem>();
        // Resolved on success and on failure alike, so the window waits for every cell but one
        // broken picture cannot stop it from opening.
        const Promise<> isThere("something to say");
        cell.setData(item, [this](const ChatMessageItem::Item& chosen) { onChatMessagePressed(chosen); })
            .then(this, [isThere] { isThere.resolve(); })
            .catchError(this, [&node = cell.node(), isThere](const Failure&) {  // what has no picture is not offered
                node.setActive(false);
                isThere.resolve();
            });
        addLoadDependency(isThere);
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void H2HChatModalConroller::onChatMessagePressed(const ChatMessageItem::Item& item) {
    h2hService->sendInGameChatMessage(item);
    // Closes at once, without waiting to learn whether the message arrived.
    dismiss();
}

// --- to it

void H2HChatOpener::open() {
    // A second press while the window is loading or open does nothing. The flag is cleared when
    // the window hides or fails to load; without both, chat could not be opened again.
    if (std::exchange(isOpen, true)) return;
    auto* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    // Each opening subscribes anew, so the old subscription goes first to keep a single one.
    popups->onViewDidHide.unsubscribe(this);
    popups->onViewDidHide.subscribe(this, [this](UIView* view) {
        // Other popups share this layer, and their hiding must not clear the flag.
        if (dynamic_cast<H2HChatModalConroller*>(view)) isOpen = false;
    });
    loadWindow(h2hChatModal).catchError(this, [this](const Failure& failure) {
        isOpen = false;
        tellFailure(failure);
    });
}

static const ComponentClass<H2HChatBubble> h2hChatBubbleClass("H2HChatBubble");

static constexpr Seconds bubbleFadesIn{0.22}, bubbleStays{3.5}, bubbleFadesOut{0.16};

void H2HChatBubble::started() {
    // If popUp ran before this, the bubble must stay visible.
    if (!wasShown) node().setActive(false);
}

// Returns the first match in list order, as a pointer into messages, so it is valid only as long
// as that list; null if there is none.
const ChatMessage* H2HChatBubble::newMessage(const std::vector<ChatMessage>& messages) const {
    const auto& seen = world().part<MessagesShown>().ids;
    auto isNew = [&](const ChatMessage& message) {
        const InGameChatItem* item = message.inGameChatItem();
        const auto* phrase = item ? item->getPreCannedTextChatItem() : nullptr;
        // An emoji has no phrase, so the left side is false and it can appear only in a bubble
        // that is not for rematches.
        return item && message.sender.id == userId && !seen.contains(message.id) &&
               (phrase && H2HServiceApi::isRematchChatId(phrase->id)) == rematchMessagesOnly;
    };
    const auto found = std::ranges::find_if(messages, isNew);
    return found == messages.end() ? nullptr : &*found;
}

bool H2HChatBubble::showNewMessageInList(const std::vector<ChatMessage>& messages, const std::string& locationSent) {
    if (userId.empty() || messages.empty()) return false;
    auto& seen = world().part<MessagesShown>().ids;
    // With 3 ids seen, a list of 4 is handled normally, but a list of 5 marks all except the
    // highest id as seen, whoever sent them.
    if (messages.size() >= seen.size() + 2) {  // after a gap only the newest is news
        const auto newest = std::ranges::max_element(messages, {}, &ChatMessage::id)->id;
        for (const ChatMessage& message : messages)
            if (message.id != newest) seen.insert(message.id);
    }
    const ChatMessage* message = newMessage(messages);
    if (!message) return false;
    // Recording an id of 0 here would make the next message without an id look already seen.
    if (message->id) seen.insert(message->id);  // the computer golfer's have none
    write(*message->inGameChatItem());
    popUp();
    // Rematch messages are shown but not reported to analytics.
    if (rematchMessagesOnly) return true;
    Json::Object told{{"MODE", "h2h"}, {"STAGE", locationSent}};
    if (const auto* emoji = message->inGameChatItem()->getEmojiChatItem()) {
        // An image at "emojis/smile.png" is reported as "smile".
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
    // Stops the timer of an earlier message: one that came 3 seconds ago would otherwise hide this
    // one after half a second.
    going.kill();
    // A rematch message stays up, with no timer to hide it.
    if (rematchMessagesOnly) return;
    // The 3.5 seconds include the fade-in, so the bubble is fully visible for about 3.28 and gone
    // after 3.66.
    going = callLater(this, bubbleStays, [this] {
        canvasGroup->fadeTo(0, bubbleFadesOut, Ease::inCubic).onComplete([this] { node().setActive(false); });
    });
    going.onRealTime();
}

}
