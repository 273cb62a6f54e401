/*
 * Shows one chat channel as a list of rows and sends what the player writes into it. `init` names
 * the channel and listens for changes of the chat setting, and the handler of that event does the
 * joining. The subscription then brings the history, which `handleChatMessagesUpdated` turns into
 * rows, newest first. Text from the input field and from a touch keyboard meets in
 * `messageInputText`, from which `sendChatMessage` takes it. Muting empties the list and leaves
 * the channel; unmuting joins again. `unInit`, `beginUnload` and `destroyed` all go through
 * `cleanup`.
 */
#include "features/clubs/LiveChatView.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NameUtil.h"
#include "core/text/Translation.h"
#include "features/clubs/service/ClubNotices.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<LiveChatView> liveChatViewClass("LiveChatView");
constexpr int longestName = 14;
constexpr float followsWithin = 400;  // units from the newest line: who is further up is reading
constexpr Seconds layoutDelay = 0.1s, countFade = 0.3s;
constexpr int countFrom = 100;  // units: below that nobody needs to know how many are left
constexpr float noticeSeconds = 3;
}

void LiveChatView::describe(Fields<LiveChatView>& f) {
    using C = LiveChatView;
    f.inherit<UIView>();
    // `inputField` is used below without a test, so it must be there. The elements given as
    // `optional` may be missing and are tested before each use.
    f("list", &C::list), f("inputField", &C::inputField);
    f.optional("numCharacterFieldContainer", &C::numCharacterFieldContainer);
    f.optional("numCharacterField", &C::numCharacterField);
    f.optional("spinner", &C::spinner), f.optional("noChatMessagesText", &C::noChatMessagesText);
    f.optional("chatMessagePostedSfx", &C::chatMessagePostedSfx), f.optional("showClubLogo", &C::showClubLogo);
    f.method("sendChatMessage", &C::sendChatMessage), f.method("onChatButtonPress", &C::onChatButtonPress);
    f.method("onMuteChatToggle", &C::onMuteChatToggle), f.method("handleInputChange", &C::handleInputChange);
    f.method("handleInputEnd", &C::handleInputEnd), f.method("onSubmit", &C::onSubmit);
}

// --- the host's

void LiveChatView::init(const std::string& channelId, ViewContext context) {
    hasInit = true;
    chatChannelId = channelId, viewContext = context;
    forceScroll = true;
    // Without a channel nothing is joined, so no update would ever come to switch the spinner off
    // again.
    if (spinner) spinner->setActive(!chatChannelId.empty());
    EventHub::instance()->subscribe<ChatDisabledUpdatedEvent>(
        this, [this](const ChatDisabledUpdatedEvent&) { handleChatDisabled(); });
}
// The channel is left before the rows go, so that an update which still slips in does not stay in
// the list.
void LiveChatView::unInit() {
    hasInit = false;
    cleanup();
    clearMessages();
}

void LiveChatView::handleChatDisabled() {
    // An empty channel id counts as disabled too, so this one flag refuses writing in both cases.
    const bool isEnabled =
        getService<ChatServiceApi>().isChatChannelEnabled(viewContext) && !chatChannelId.empty();
    // Only the change from enabled to disabled empties the list; an event that changes nothing
    // leaves the rows alone.
    if (chatSettingEnabled && !isEnabled) clearMessages();
    chatSettingEnabled = isEnabled;
    if (!isChatMuted) joinChat();
}

void LiveChatView::joinChat() {
    // Makes repeated calls harmless: a view holds at most one subscription, and without a channel
    // it holds none.
    if (chatChannelSubscription || chatChannelId.empty()) return;
    forceScroll = true;
    // Kept first: the handler is called at once, with what has been said so far.
    chatChannelSubscription = std::make_shared<ChatChannelSubscription>(chatChannelId);
    // The handler keeps a bare `this`, so the subscription has to be given up before the view
    // goes.
    chatChannelSubscription->messagesUpdatedHandler = [this](const std::vector<ChatMessage>& all) {
        handleChatMessagesUpdated(all);
    };
    getService<ChatServiceApi>().registerSubscription(chatChannelSubscription);
}
void LiveChatView::leaveChat() {
    // The member is emptied before the service is told, so a second call finds nothing to do.
    // Without a locator the subscription is merely dropped.
    const auto subscription = std::exchange(chatChannelSubscription, nullptr);
    auto* services = ServiceLocator::instance();
    if (subscription && services) services->getService<ChatServiceApi>().unregisterSubscription(subscription);
}

// --- lines

GuildRole LiveChatView::roleOf(const std::string&) const { return GuildRole::MEMBER; }

std::shared_ptr<ClubChatListItemData> LiveChatView::rowOf(const ChatMessage& message) const {
    using enum ClubChatListItemData::ClubMessageType;
    // A sender is unknown only when both id and name are empty.
    const std::string name = message.sender.id.empty() && message.sender.name.empty()
                                 ? translate("chat", "unknown")
                                 : NameUtil::trimToLength(message.sender.name, longestName);
    // The empty id is ruled out first, or a message without a sender could match a player whose
    // own id is still empty.
    const bool isOwn = !message.sender.id.empty() && message.sender.id == getService<UserServiceApi>().getUserId();
    // Casting a null item gives null, so messages without one go on below. A notice gets the
    // automated template and the role MEMBER, whoever caused it.
    if (const auto* notice = dynamic_cast<const ClubNotice*>(message.inGameChatItem()))
        return std::make_shared<ClubChatListItemData>(name, notice->getChatLoc(name), message, ChatItem_Automated,
                                                      GuildRole::MEMBER, showClubLogo, isOwn);
    const auto* typed = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get());
    const auto* phrase = message.inGameChatItem() ? message.inGameChatItem()->getPreCannedTextChatItem() : nullptr;
    // Typed text comes before a ready-made phrase. A message with neither still gets a row, which
    // shows "…".
    return std::make_shared<ClubChatListItemData>(name,
                                                  typed    ? typed->text
                                                  : phrase ? phrase->text
                                                           : "…",
                                                  message, isOwn ? ChatItem_User : ChatItem_Other,
                                                  roleOf(message.sender.id), showClubLogo,
                                                  isOwn);
}

// Each update brings the whole history: only what is new becomes a row.
void LiveChatView::handleChatMessagesUpdated(const std::vector<ChatMessage>& all) {
    if (isChatMuted) return;
    // Rows and ids must go together. The update holds the whole history, so all of it then counts
    // as new and is built afresh; if the ids stayed, the old rows would never come back.
    if (messages.size() > PRUNE_THRESHOLD) messages.clear(), existingMessageIds.clear();
    ClubChatList::Data fresh;
    for (const ChatMessage& message : all)
        if (existingMessageIds.insert(message.id).second) fresh.push_back(rowOf(message));
    // Sorted oldest first and then reversed, because the front of the list is the newest line:
    // times 5, 3, 9 become 3, 5, 9 and then 9, 5, 3. Of two lines with the same time, the later
    // one in the update ends up in front.
    std::ranges::stable_sort(fresh, {}, [](auto& row) { return row->messageData.timestamp.value_or(Instant()); });
    std::ranges::reverse(fresh);
    // Asked before the insertion, which would change the answer.
    const bool isFirst = messages.empty();
    if (!fresh.empty()) {
        // New rows go in front as a block; their times are compared only with each other, not with
        // those of older rows.
        messages.insert(messages.begin(), fresh.begin(), fresh.end());
        list->setData(messages, false, isFirst);
    }
    if (noChatMessagesText) noChatMessagesText->setActive(messages.empty());
    if (spinner) spinner->setActive(false);
    // A further update restarts the wait, so a burst is laid out once: with updates at 0 and 0.05
    // s, the step runs at 0.15 s.
    layoutStep.kill();
    layoutStep = callLater(this, layoutDelay, [this] { updateListUI(); }).onRealTime();
}

void LiveChatView::clearMessages() {
    // With the ids gone, the same history counts as new when the channel is joined again.
    existingMessageIds.clear();
    messages.clear();
    if (noChatMessagesText) noChatMessagesText->setActive(true);
    if (list) list->setData({}, false, true);
}

// Follows what is new, unless the player reads further up.
void LiveChatView::updateListUI() {
    // With y at -150 the view is 150 units away and follows; at -900 it stays, unless forced.
    const float away = -list->rectTransform().anchoredPosition().y;
    // Used up here, so that one join or one sent message forces a single scroll.
    const bool isForced = std::exchange(forceScroll, false);
    if (isForced || away < followsWithin) list->verticalScrollTo(0, false, isForced ? 0.1f : 0.5f);
    if (messages.empty()) return;
    const std::int64_t newest = messages.front()->messageData.id;
    // The first history makes no sound, as nothing has been seen before it. After that, a newest
    // line with another id does.
    if (lastSeenChatMessage && *lastSeenChatMessage != newest) UISounds::playSfx(enumText(chatMessagePostedSfx));
    lastSeenChatMessage = newest;
}

// --- writing

void LiveChatView::onMuteChatToggle() {
    isChatMuted = !isChatMuted;
    if (!isChatMuted) return joinChat();
    // The muted flag is already set, so an update that arrives between these two calls is ignored
    // and the list stays empty.
    clearMessages();
    leaveChat();
}

void LiveChatView::onChatButtonPress() {
    if (!chatSettingEnabled) {
        UIManager::instance()->showNotification(std::make_shared<NotificationLoadData>(
            translate("common", "sorry"), translate("chat", "message.unavailable"), 0, noticeSeconds));
        return;
    }
    // Whoever wants to write also wants to read, so the button ends the muting.
    if (isChatMuted) onMuteChatToggle();
    if (keyboard) return;
    if (auto& open = world().part<TouchKeyboards>().open) keyboard = open(messageInputText, MAX_MESSAGE_LENGTH);
    // Where `open` is unset or gives no keyboard, the player types into the field itself.
    if (!keyboard) inputField->focus();
}

void LiveChatView::update() {
    UIView::update();
    if (!keyboard) return;
    // The keyboard is asked in each update, so its last text has been copied before its status is
    // looked at.
    if (keyboard->text() != messageInputText) handleInputChange(keyboard->text());
    const TouchKeyboard::Status status = keyboard->status();
    if (status == TouchKeyboard::Status::visible) return;
    // The text is in `messageInputText` by now, so the keyboard can go first. If it closes with
    // any status but `done`, the text is thrown away.
    keyboard.reset();
    if (status == TouchKeyboard::Status::done) sendChatMessage();
    handleInputChange("");
}

void LiveChatView::handleInputChange(const std::string& text) {
    messageInputText = text;
    // Text that came from the field is already there; only text from elsewhere has to be written
    // into it.
    if (inputField->text() != text) inputField->setTextSilently(text);
    showCount();
}
void LiveChatView::handleInputEnd(const std::string& text) {
    // Cuts blanks at both ends: in "  hi  " the text begins at 2 and ends at 3, which leaves 3 + 1
    // - 2 = 2 characters. Blanks alone give an empty text.
    const auto begin = text.find_first_not_of(' ');
    messageInputText = begin == text.npos ? "" : text.substr(begin, text.find_last_not_of(' ') + 1 - begin);
}
void LiveChatView::onSubmit(const std::string& text) {
    handleInputEnd(text);
    sendChatMessage();
    inputField->focus();  // Enter has taken it away
}

void LiveChatView::showCount() {
    const int length = lengthOf(messageInputText);
    if (numCharacterField) {
        numCharacterField->setText(std::to_string(length) + " / " + std::to_string(MAX_MESSAGE_LENGTH));
        numCharacterField->setColor(length > MAX_MESSAGE_LENGTH ? Palette::hazard : Palette::moss);
    }
    // At 99 units the counter is hidden, at 100 it fades in.
    if (numCharacterFieldContainer) numCharacterFieldContainer->fadeTo(length >= countFrom ? 1 : 0, countFade);
}

void LiveChatView::sendChatMessage() {
    handleInputEnd(messageInputText);
    if (!chatSettingEnabled) return onChatButtonPress();  // says why
    // A muted chat has no subscription. Unmuting joins at once, so the next test finds one.
    if (isChatMuted) onMuteChatToggle();
    if (messageInputText.empty() || !chatChannelSubscription) return;
    // The counter only warns about a text that is too long; the cut happens here.
    const std::string text = firstUnits(messageInputText, MAX_MESSAGE_LENGTH);
    forceScroll = true;
    getService<ChatServiceApi>()
        .sendMessage(chatChannelSubscription, ChatMessage(text))
        .then(this,
              [](const SentChatMessage& sent) {
                  if (sent.exception && sent.exception->errorCode == "USER_MUTED")
                      UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                                              translate("chat", "message.muted"), true,
                                                              SoundClipTypes::popupEnterNegative);
              })
        .ifPossible();
    // Does not wait for the answer: `text` is a copy, and the player can go on writing.
    handleInputChange("");
}

// --- the end

void LiveChatView::cleanup() {
    // Can run several times for one view, so each step has to bear repetition: the keyboard and
    // the subscription are taken out of their members before use.
    layoutStep.kill();
    if (keyboard) std::exchange(keyboard, nullptr)->hide();
    if (auto* hub = EventHub::instance()) hub->unsubscribe<ChatDisabledUpdatedEvent>(this);
    leaveChat();
    chatSettingEnabled = false;
}
void LiveChatView::beginUnload(const ViewPromise& unloadPromise) {
    // Comes before the base class, so that no delayed step or update reaches a view that is being
    // unloaded.
    cleanup();
    UIView::beginUnload(unloadPromise);
}
void LiveChatView::destroyed() {
    cleanup();
    UIView::destroyed();
}

}
