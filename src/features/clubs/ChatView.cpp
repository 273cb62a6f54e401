/*
 * Follows one chat channel, keeps its messages as rows with the newest first, and sends what the
 * player writes. enterChannel subscribes to the event that tells which chats are switched off; its
 * handler joins or leaves the channel, and the joined subscription feeds
 * handleChatMessagesUpdated. The rows in messages and the ids in existingMessageIds must be
 * cleared together. Text from the touch keyboard and from the input field meets in
 * messageInputText, from which sendChatMessage takes it. Unloading, destruction and leaveForGood
 * all end in cleanup.
 */
#include "features/clubs/ChatView.h"

#include "account/UserServiceApi.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "debug/DebugServiceApi.h"
#include "engine/blueprint/States.h"
#include "features/clubs/service/ClubNotices.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<ChatView> chatViewClass("ChatView");
const ComponentClass<ClubChatView> clubChatViewClass("ClubChatView");
const ComponentClass<LiveChatView> liveChatViewClass("LiveChatView");
constexpr int longestName = 14;
constexpr float followsWithin = 400;  // units from the newest line; a player further up is reading
constexpr Seconds layoutDelay = 0.1s, countFade = 0.3s;
constexpr int countFrom = 100;  // units; shorter texts need no counter
constexpr float noticeSeconds = 3;
}

void ChatView::describe(Fields<ChatView>& f) {
    using C = ChatView;
    f.inherit<UIView>();
    f("list", &C::list), f("inputField", &C::inputField), f("instructions", &C::instructions);
    f.optional("numCharacterFieldContainer", &C::numCharacterFieldContainer);
    f.optional("numCharacterField", &C::numCharacterField);
    f.optional("spinner", &C::spinner), f.optional("alerts", &C::alerts);
    f.optional("alertsPlace", &C::alertsPlace);
    f.optional("chatMessagePostedSfx", &C::chatMessagePostedSfx);
    f.method("sendChatMessage", &C::sendChatMessage), f.method("onChatButtonPress", &C::onChatButtonPress);
    f.method("onMuteChatToggle", &C::onMuteChatToggle), f.method("handleInputChange", &C::handleInputChange);
    f.method("handleInputEnd", &C::handleInputEnd), f.method("onSubmit", &C::onSubmit);
}

// --- the channel

void ChatView::enterChannel(ViewContext newContext, const std::string& channelId) {
    hasInit = true;
    context = newContext, chatChannelId = channelId;
    forceScroll = true;
    if (spinner) spinner->setActive(!chatChannelId.empty());
    // Comes last because a new subscriber hears the present state, and the handler reads the
    // context and channel id set above.
    EventHub::instance()->subscribe<ChatDisabledUpdatedEvent>(
        this, [this](const ChatDisabledUpdatedEvent&) { handleChatDisabled(); });
}
void ChatView::leaveForGood() {
    hasInit = false;
    // Leaves the channel before the rows are cleared, so that no update can fill them again.
    cleanup();
    clearMessages();
}

void ChatView::handleChatDisabled() {
    const bool isAllowed = getService<ChatServiceApi>().isChatChannelEnabled(context);
    const bool isEnabled = isAllowed && !chatChannelId.empty();
    // The old value shows whether this is a change: going from enabled to disabled clears the
    // rows, while a repeated "disabled" just refreshes the instructions.
    const bool wasEnabled = std::exchange(chatSettingEnabled, isEnabled);
    if (wasEnabled && !isEnabled) clearMessages();
    if (!wasEnabled) checkInstructions();
    if (alertsPlace) alertsPlace->setActive(!isAllowed);
    // The exchange stands last in the condition, so hasAlerts is set when the alerts are really
    // needed, and they load once.
    if (alertsPlace && !isAllowed && !std::exchange(hasAlerts, true))
        alerts->beginLoad(ViewPromise(), ViewData(context), {});
    if (!isEnabled) return leaveChat();
    // A muted chat stays out of the channel; onMuteChatToggle joins when the player unmutes it.
    if (!isChatMuted) joinChat();
}

void ChatView::joinChat() {
    // An existing subscription is kept, so a repeated event does not register a second one.
    if (chatChannelSubscription || chatChannelId.empty()) return trace("joinChat: failure");
    trace("joinChat: success");
    forceScroll = true;
    // The subscription is stored first, because the handler is called at once with what has been said so far.
    chatChannelSubscription = std::make_shared<ChatChannelSubscription>(chatChannelId);
    chatChannelSubscription->messagesUpdatedHandler = [this](const std::vector<ChatMessage>& all) {
        handleChatMessagesUpdated(all);
    };
    getService<ChatServiceApi>().registerSubscription(chatChannelSubscription);
}
void ChatView::leaveChat() {
    if (!chatChannelSubscription) return;
    trace("leaveChat:");
    // The member is emptied before unregistering, so a second call returns at the top.
    const auto subscription = std::exchange(chatChannelSubscription, nullptr);
    auto* services = ServiceLocator::instance();
    // destroyed() leads here as well, when the services may already be gone.
    if (services) services->getService<ChatServiceApi>().unregisterSubscription(subscription);
}

// --- lines

static std::string textOf(const ChatMessage& message) {
    const auto* typed = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get());
    if (typed) return oneLine(typed->text, ChatView::MAX_MESSAGE_LENGTH);
    const auto* phrase = message.inGameChatItem() ? message.inGameChatItem()->getPreCannedTextChatItem() : nullptr;
    // An item without words of its own, such as an emoji, becomes an ellipsis.
    return phrase ? phrase->text : "…";
}

std::shared_ptr<ClubChatListItemData> ChatView::rowOf(const ChatMessage& message) const {
    using enum ClubChatListItemData::ClubMessageType;
    const std::string name = message.sender.id.empty() && message.sender.name.empty()
                                 ? translate("chat", "unknown")
                                 : NameUtil::trimToLength(message.sender.name, longestName);
    // The id must not be empty, so a sender without one is not taken for this player.
    const bool isOwn = !message.sender.id.empty() && message.sender.id == getService<UserServiceApi>().getUserId();
    // Notices come first because they word themselves from the name. They are listed as automated
    // with the role MEMBER, even when this player caused them.
    if (const auto* notice = dynamic_cast<const ClubNotice*>(message.inGameChatItem()))
        return std::make_shared<ClubChatListItemData>(name, notice->getChatLoc(name), message, ChatItem_Automated,
                                                      GuildRole::MEMBER, isOwn);
    return std::make_shared<ClubChatListItemData>(
        name, textOf(message), message, isOwn ? ChatItem_User : ChatItem_Other, roleOf(message.sender), isOwn);
}

// Each update brings the whole history. Only new messages become rows. Own lines without an id are still on their way:
// they come anew with each update, and last as one that has an id.
void ChatView::handleChatMessagesUpdated(const std::vector<ChatMessage>& all) {
    if (isChatMuted) return;
    // Pruning drops everything, and the history in this same update fills the list again. Ids that
    // stayed behind would keep their messages from coming back.
    if (messages.size() > PRUNE_THRESHOLD) messages.clear(), existingMessageIds.clear();
    const bool wasAnyOnItsWay = std::erase_if(messages, [](auto& row) { return row->isOnItsWay(); }) > 0;
    ClubChatList::Data fresh;
    // insert().second is true for an id not seen before, while id 0 is not recorded and passes
    // each time. With 5 and 6 known, an update of 5, 6, 7 and 0 gives rows for 7 and 0.
    for (const ChatMessage& message : all)
        if (message.id == 0 || existingMessageIds.insert(message.id).second) fresh.push_back(rowOf(message));
    std::ranges::stable_sort(fresh, {}, [](auto& row) { return row->messageData.timestamp.value_or(Instant()); });
    // Sorting stably and then reversing puts the newest first, and of two messages with the same
    // time the later one in the history. A at 10:01, B at 10:01 and C at 10:02 become C, B, A.
    std::ranges::reverse(fresh);
    // Taken before the insertion. Rows that fill an empty list are not marked as new, and neither
    // are the player's own.
    const bool isFirst = messages.empty();
    for (auto& row : fresh) row->isNew = !isFirst && !row->isLocalPlayer;
    // Also needed when a waiting line was removed and nothing came in its place, or the list would
    // go on showing it.
    if (!fresh.empty() || wasAnyOnItsWay) {
        messages.insert(messages.begin(), fresh.begin(), fresh.end());
        list->setData(messages, false, isFirst);
    }
    checkInstructions();
    // In a quick series of updates each one cancels the step before it, so the list is adjusted
    // once, 0.1 seconds after the last.
    layoutStep.kill();
    layoutStep = callLater(this, layoutDelay, [this] { updateListUI(); }).onRealTime();
}

void ChatView::clearMessages() {
    // When the channel is joined again its history arrives anew, and remembered ids would keep it
    // from being shown.
    existingMessageIds.clear();
    messages.clear();
    if (list) list->setData({}, false, true);
    checkInstructions();
}

std::string ChatView::invitation() const { return translate("chat", "no-messages"); }
void ChatView::checkInstructions() {
    if (spinner) spinner->setActive(false);
    if (!instructions) return;
    instructions->node().setActive(messages.empty());
    // Being muted by the player takes precedence over a chat that is switched off.
    instructions->setText(isChatMuted          ? translate("chat", "message.self-muted")
                          : chatSettingEnabled ? invitation()
                                               : translate("chat", "message.unavailable"));
}

// Scrolls to new messages, unless the player is reading further up.
void ChatView::updateListUI() {
    // A position of -250 gives 250, which is within 400, so the list follows; -600 gives 600, and
    // the list stays where it is unless forced.
    const float away = -list->rectTransform().anchoredPosition().y;
    // The exchange uses up the request, so entering a channel or sending a message forces one
    // scroll, not the later ones.
    const bool isForced = std::exchange(forceScroll, false);
    if (isForced || away < followsWithin) list->verticalScrollTo(0, Scrolling::Smoothly, isForced ? 0.1f : 0.5f);
    // A line on its way has no lasting id yet; the sound waits for the update that brings one.
    if (messages.empty() || messages.front()->isOnItsWay()) return;
    const std::int64_t newest = messages.front()->messageData.id;
    // Silent for the first history, when no id has been seen yet. After that a different newest id
    // plays the sound, whoever wrote the message.
    if (lastSeenChatMessage && *lastSeenChatMessage != newest) UISounds::playSfx(enumText(chatMessagePostedSfx));
    lastSeenChatMessage = newest;
}

// --- writing

void ChatView::onMuteChatToggle() {
    // Flipped first, because checkInstructions chooses its text by it and
    // handleChatMessagesUpdated ignores messages while it is set.
    isChatMuted = !isChatMuted;
    setState(node(), isChatMuted ? "muted" : "");
    trace("onMuteChatToggle", isChatMuted ? "muted=True" : "muted=False");
    if (!isChatMuted) return checkInstructions(), joinChat();
    clearMessages();
    leaveChat();
}

void ChatView::onChatButtonPress() {
    if (!chatSettingEnabled) {
        UIManager::instance()->showNotification(std::make_shared<NotificationLoadData>(
            translate("common", "sorry"), translate("chat", "message.unavailable"), 0, noticeSeconds));
        return;
    }
    // Wanting to write ends the muting, which also joins the channel again.
    if (isChatMuted) onMuteChatToggle();
    if (keyboard) return;
    if (auto& open = world().part<TouchKeyboards>().open) keyboard = open(messageInputText, MAX_MESSAGE_LENGTH);
    // Without a touch keyboard, the text is typed directly into the input field.
    if (!keyboard) inputField->focus();
}

void ChatView::update() {
    UIView::update();
    if (!keyboard) return;
    // Copied before the status is looked at, so the last characters typed before the keyboard
    // closed are sent too.
    if (keyboard->text() != messageInputText) handleInputChange(keyboard->text());
    const TouchKeyboard::Status status = keyboard->status();
    if (status == TouchKeyboard::Status::visible) return;
    // Let go before sending, so that this ending is handled once.
    keyboard.reset();
    if (status == TouchKeyboard::Status::done) sendChatMessage();
    // An ending other than "done" drops the text unsent.
    handleInputChange("");
}

void ChatView::handleInputChange(const std::string& text) {
    messageInputText = text;
    // Text that came from the field itself is not written back into it.
    if (inputField->text() != text) inputField->setTextSilently(text);
    showCount();
}
void ChatView::handleInputEnd(const std::string& text) { messageInputText = withoutBlanksAround(text); }
void ChatView::onSubmit(const std::string& text) {
    handleInputEnd(text);
    sendChatMessage();
}

void ChatView::showCount() {
    const int length = lengthOf(messageInputText);
    if (numCharacterField) {
        numCharacterField->setText(std::to_string(length) + " / " + std::to_string(MAX_MESSAGE_LENGTH));
        // A text of exactly the greatest length still has the normal colour.
        numCharacterField->setColor(length > MAX_MESSAGE_LENGTH ? Palette::hazard : Palette::moss);
    }
    // The counter is hidden at 99 units and fades in at 100.
    if (numCharacterFieldContainer) numCharacterFieldContainer->fadeTo(length >= countFrom ? 1 : 0, countFade);
}

void ChatView::sendChatMessage() {
    // Trimmed here as well, because text from the touch keyboard does not pass through onSubmit.
    handleInputEnd(messageInputText);
    trace("sendChatMessage: (1) Enter", "message=" + messageInputText);
    if (!chatSettingEnabled) return onChatButtonPress();  // tells the player why
    // Must come before the check below: unmuting joins the channel and so creates the subscription
    // that is needed there.
    if (isChatMuted) onMuteChatToggle();
    if (messageInputText.empty() || !chatChannelSubscription)
        return trace("sendChatMessage: (2)  message or channel is invalid", "message=" + messageInputText);
    // A text that is too long is cut to the limit, not refused.
    const std::string text = firstUnits(messageInputText, MAX_MESSAGE_LENGTH);
    trace("sendChatMessage: (2) message and channel are valid", "message=" + text);
    forceScroll = true;
    const auto giveBack = [this, text] {  // so that it can be sent again
        // If the player has started another message in the meantime, that one is kept.
        if (messageInputText.empty()) handleInputChange(text);
    };
    getService<ChatServiceApi>()
        .sendMessage(chatChannelSubscription, ChatMessage(text))
        .then(this,
              [this, giveBack](const SentChatMessage& sent) {
                  trace("sendChatMessage: (3) sendMessage Response");
                  // A delivered answer can still carry a refusal. "USER_MUTED" and
                  // "EMOJIS_DISABLED" are explained in a popup and the text is gone; with another
                  // code the text goes back to the input without a message.
                  if (!sent.exception) return;
                  const bool isMuted = sent.exception->errorCode == "USER_MUTED";
                  if (!isMuted && sent.exception->errorCode != "EMOJIS_DISABLED") return giveBack();
                  trace(isMuted ? "sendChatMessage: (4) user muted" : "sendChatMessage: (4) nothing but emojis");
                  UIManager::instance()->openGenericPopup(
                      translate("common", "alert"), translate("chat", isMuted ? "message.muted" : "message.no-emojis"),
                      true, SoundClipTypes::popupEnterNegative);
              })
        .catchError(this, [this, giveBack](const Failure& failure) {
            trace("sendChatMessage: (3) sendMessage error", "error=" + std::string(failure.message()));
            giveBack();
        });
    // Emptied without waiting for the answer, so that the player can write on.
    handleInputChange("");
}

// --- the end

void ChatView::cleanup() {
    // May run more than once, for example on unloading and again on destruction, so each step here
    // allows for having been done already.
    layoutStep.kill();
    if (keyboard) std::exchange(keyboard, nullptr)->hide();
    if (auto* hub = EventHub::instance()) hub->unsubscribe<ChatDisabledUpdatedEvent>(this);
    leaveChat();
    // The next channel starts as disabled, so handleChatDisabled refreshes the instructions for
    // it.
    chatSettingEnabled = false;
}
void ChatView::beginUnload(const ViewPromise& unloadPromise) {
    cleanup();
    UIView::beginUnload(unloadPromise);
}
void ChatView::destroyed() {
    cleanup();
    UIView::destroyed();
}

// --- the chat of a battle

void LiveChatView::describe(Fields<LiveChatView>& f) {
    f.inherit<ChatView>();
    f.optional("verbose", &LiveChatView::verbose);
}

std::string LiveChatView::invitation() const { return translate("common", "chat-instructions_orig"); }

void LiveChatView::trace(std::string_view step, const std::string& details) const {
    // The breadcrumb holds just the step. The details, which can include the player's text, go to
    // the server log, and there only with verbose set.
    CrashManager::leaveBreadcrumb("LiveChatView " + std::string(step));
    // leaveChat traces while the view is being destroyed, when the locator may already be gone.
    auto* services = ServiceLocator::instance();
    if (verbose && services)
        services->getService<DebugServiceApi>()
            .serverLog("LiveChatView: " + std::string(step) + ": channelId=" + channel() + ", " + details)
            .ifPossible();
}

}
