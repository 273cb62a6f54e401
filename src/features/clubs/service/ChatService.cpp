/*
 * Keeps the chat channels that somebody follows and brings their lines to the subscribers. Pushes
 * from the server go through receive() into the channel's history, and after each change the
 * subscribers get the whole list again. A typed line waits in onTheirWay from send() until its
 * echo or its answer, and linesOf() shows it below the history. The channel's state decides when
 * start() asks the server and when a stop is sent. Messages beyond the permitted pace stay on this
 * side, in the history of the player alone.
 */
#include "features/clubs/service/ChatService.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/service/ChatCommands.h"
#include "models/UserEvents.h"
#include "ui/localization/LocManager.h"

namespace Game {

static constexpr std::string_view phrases = "ingamechat";  // the file of texts

void SentChatMessage::describe(Fields<SentChatMessage>& f) {
    f("sentMessageId", &SentChatMessage::sentMessageId);
    f("sentMessageTimestamp", &SentChatMessage::sentMessageTimestamp);
    f("exception", &SentChatMessage::exception);
}

ChatService::ChatService() : connection(getService<ConnectionServiceApi>()) {
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent& event) { gameData = event.globalGameData; });
    EventHub::instance()->subscribe<UserLoginEvent>(this, [this](const UserLoginEvent& event) {
        // Without a user in the event, the last known one stays. receive() needs this id to
        // recognise the player's own lines.
        if (event.user) chatUser = {event.user->id, event.user->username, event.user->profilePicURL};
    });
    EventHub::instance()->subscribe<DivoUpdatedEvent>(
        this, [this](const DivoUpdatedEvent& event) { handleDivoUpdated(event); });
    connection.serverProxy()->topic<ChatTopic>().subscribe<ChatChannelUpdatedMessage>(
        this, [this](const ChatChannelUpdatedMessage& push) { receive(push.channelId, push.messages); });
}

ChatService::ChannelPointer ChatService::find(const std::string& channelId) const {
    auto found = channels.find(channelId);
    return found == channels.end() ? nullptr : found->second;
}

// --- who listens

void ChatService::registerSubscription(std::shared_ptr<ChatChannelSubscription> subscription) {
    ChannelPointer channel = find(subscription->channelId);
    const bool isNew = !channel;
    // Must be in the map before start() and linesOf(), which both look it up and use it without a
    // check.
    if (isNew) channel = channels[subscription->channelId] = std::make_shared<Channel>();
    channel->subscriptions.add(subscription);
    if (isNew) start(subscription->channelId);
    // The new subscriber gets the present lines at once, even if there are none; the others are
    // not told again.
    if (subscription->messagesUpdatedHandler) subscription->messagesUpdatedHandler(linesOf(subscription->channelId));
}

void ChatService::start(const std::string& channelId) {
    const ChannelPointer channel = find(channelId);
    // A new channel begins as Refused, so it passes. One that is Starting or Started does not ask
    // twice, which lets callers use this freely.
    if (channel->state != Channel::State::Refused) return;
    channel->state = Channel::State::Starting;
    connection.runCommand<StartChatChannelSubscriptionCommand>({channelId})
        .then(this,
              [this, channelId, channel](const StartChatChannelSubscriptionCommand::Result& result) {
                  // The closure holds the channel itself, as it may have left the map by now. If
                  // somebody has come back meanwhile, there is a new channel under this id with
                  // its own request, and no stop may be sent.
                  channel->state = result.exception ? Channel::State::Refused : Channel::State::Started;
                  if (!result.exception && !find(channelId))  // everybody has left meanwhile
                      connection.runCommand<StopChatChannelSubscriptionCommand>({channelId}).ifPossible();
              })
        .catchError(this, [channel] { channel->state = Channel::State::Refused; });
}

void ChatService::unregisterSubscription(const std::shared_ptr<ChatChannelSubscription>& subscription) {
    const ChannelPointer channel = find(subscription->channelId);
    if (!channel) return;
    channel->subscriptions.remove(subscription);
    if (!channel->subscriptions.isEmpty()) return;
    // While the channel is still Starting, no stop is sent here; the answer to the start does it
    // when it finds the channel gone.
    if (channel->state == Channel::State::Started)
        connection.runCommand<StopChatChannelSubscriptionCommand>({subscription->channelId}).ifPossible();
    // The history goes with the channel, but lines in onTheirWay stay until they are answered.
    channels.erase(subscription->channelId);
}

// --- messages

static void writeOut(const ChatMessage& message) {
    // The message is const, but its payload is shared, so the text is replaced for everybody who
    // holds it. A phrase without a translation keeps the text it came with.
    auto* said = dynamic_cast<ChatMessage::InGameChatItemPayload*>(message.payload.get());
    auto* phrase = said ? dynamic_cast<PreCannedTextChatItem*>(said->inGameChatItem.get()) : nullptr;
    auto* texts = LocManager::instance();
    if (phrase && texts && texts->hasTranslation(phrases, phrase->id))
        phrase->text = texts->translate(phrases, phrase->id);
}

static std::string typedIn(const ChatMessage& message) {
    const auto* typed = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get());
    // Phrases and emojis give an empty text. Such lines never wait in onTheirWay, so they match
    // nothing there.
    return typed ? typed->text : "";
}

void ChatService::receive(const std::string& channelId, const std::vector<ChatMessage>& messages) {
    const ChannelPointer channel = find(channelId);
    if (!channel) return;
    for (const ChatMessage& message : messages) {
        writeOut(message);
        // Words from earlier must not remove an equal line that is only now being sent.
        if (channel->state != Channel::State::Started) continue;  // it was said before the player came
        auto& own = onTheirWay[channelId];                        // a line comes back before its answer
        // Compared by text, as the waiting line does not have the server's id. One echo takes away
        // one line: after "hi" was sent twice, the first echo leaves the second waiting.
        const auto sent = std::ranges::find(own, typedIn(message), typedIn);
        if (message.sender.id == chatUser.id && sent != own.end()) own.erase(sent);
    }
    // Comes after the removal, so that subscribers do not see a line both as waiting and as
    // arrived.
    addToHistory(channelId, messages);
}

void ChatService::addToHistory(const std::string& channelId, const std::vector<ChatMessage>& messages) {
    // The channel has to exist; both callers have looked it up before.
    auto& history = find(channelId)->chatHistory;
    // A message that is delivered again has the same id and is left out.
    for (const ChatMessage& message : messages)
        if (std::ranges::find(history, message.id, &ChatMessage::id) == history.end()) history.push_back(message);
    // The oldest go first: 48 lines and 5 new ones make 53, so 3 are erased.
    if (history.size() > MAX_PAST_MESSAGES)
        history.erase(history.begin(), history.end() - std::ptrdiff_t(MAX_PAST_MESSAGES));
    tellLines(channelId);
}

std::vector<ChatMessage> ChatService::linesOf(const std::string& channelId) const {
    std::vector<ChatMessage> lines = find(channelId)->chatHistory;
    if (const auto own = onTheirWay.find(channelId); own != onTheirWay.end())
        lines.insert(lines.end(), own->second.begin(), own->second.end());
    return lines;
}

void ChatService::tellLines(const std::string& channelId) const {
    const ChannelPointer channel = find(channelId);
    if (!channel) return;
    // The list is made once, so all subscribers get the same lines.
    channel->subscriptions.notifySubscribers([lines = linesOf(channelId)](ChatChannelSubscription& subscription) {
        if (subscription.messagesUpdatedHandler) subscription.messagesUpdatedHandler(lines);
    });
}

Promise<SentChatMessage> ChatService::sendMessage(const std::shared_ptr<ChatChannelSubscription>& subscription,
                                                  const ChatMessage& message) {
    const ChannelPointer channel = subscription ? find(subscription->channelId) : nullptr;
    if (!channel) return Promise<SentChatMessage>::rejected(std::runtime_error("Invalid chat subscription"));
    const Instant sendTime = TimeUtil::now();
    ChatMessage own = message;
    own.sender = chatUser;
    // send() reads the time without a check, so it has to be set here.
    own.timestamp = sendTime;
    // This also counts the message, so it may be asked only once for each.
    if (!isSpamMessage(sendTime)) {
        start(subscription->channelId);  // if it was refused before, the player would write and see nothing
        return send(subscription->channelId, own);
    }
    // Ids run -1, -2 and so on. They must differ, or addToHistory() would take the second such
    // line for a repetition. The caller gets an ordinary result without an exception.
    own.id = --currentInvalidMessageId;
    addToHistory(subscription->channelId, {own});
    return Promise<SentChatMessage>::resolved(SentChatMessage{own.id, sendTime, {}});
}

// What was typed stands in the chat until it comes back as a line like all others, or is refused.
Promise<SentChatMessage> ChatService::send(const std::string& channelId, const ChatMessage& message) {
    // Only typed text is shown ahead; phrases and emojis appear when they come back.
    if (!typedIn(message).empty()) onTheirWay[channelId].push_back(message), tellLines(channelId);
    return connection.runCommand<SendChatMessageCommand>({channelId, message.payload, *message.timestamp})
        .finally(this,
                 [this, channelId, payload = message.payload] {
                     // Compared by pointer, so it finds exactly this message even among equal
                     // words. If the echo was first, nothing is erased and nobody is told. As it
                     // stands in finally, a failed command clears the line too.
                     if (std::erase_if(onTheirWay[channelId], [&](auto& own) { return own.payload == payload; }))
                         tellLines(channelId);
                 })
        .then(this, [this](const SentChatMessage& sent) {
            // The result is still passed on with its exception, so the caller learns of the
            // refusal as well.
            if (sent.exception && sent.exception->errorCode == "CHAT_DISABLED") chatEnabledUpdated.publishState();
            return sent;
        });
}

bool ChatService::isSpamMessage(Instant sendTime) {
    // The order counts: without game data, or with checking switched off, the message is not
    // counted in the pace either.
    return gameData && enforceAnitSpam && pace.isTooMuch(gameData->chatAntiSpamSettings(), sendTime);
}

// --- what can be said in a match

InGameChatData ChatService::getInGameChatData() const {
    InGameChatData data;
    auto* texts = LocManager::instance();
    auto addPhrases = [&](const std::string& begin, auto add) {
        // Numbers start at 1 and the first gap ends the search: with texts 1, 2 and 4, only 1 and
        // 2 are offered.
        for (int number = 1;; ++number) {
            const std::string id = begin + std::to_string(number);
            if (!texts || !texts->hasTranslation(phrases, id)) return;
            add(std::make_shared<PreCannedTextChatItem>(id, texts->translate(phrases, id)));
        }
    };
    auto addForAll = [&](std::shared_ptr<InGameChatItem> item) {
        data.allowableChatItems.push_back(item);
        data.filteredAllowableChatItems.push_back(std::move(item));
    };
    addPhrases("chat-text-", addForAll);
    // These are missing from the filtered list, unlike the phrases above.
    addPhrases("private-chat-text-", [&](auto item) { data.allowableChatItems.push_back(std::move(item)); });
    // An emoji's id is its place in the list, from 0.
    if (gameData && !isChatEmojiDisabled())
        for (int id = 0; auto& address : gameData->inGameChatEmojis())
            addForAll(std::make_shared<EmojiChatItem>(id++, address));
    return data;
}

// --- what the server switches off

void ChatService::handleDivoUpdated(const DivoUpdatedEvent& event) {
    if (!event.configs) return;
    if (const DivoConfig* emoji = event.configs->get("chatAlphaNumericOnly")) globalChatEmojiDisabled = emoji->boolVal;
    const DivoConfig* disabled = event.configs->get("chatChannelsDisabled");
    if (!disabled) return;
    std::set<std::string> kinds;
    try {
        // An empty text means that nothing is disabled. A missing entry or unreadable text leaves
        // the kinds as they were.
        if (!disabled->stringVal.empty()) kinds = readJson<std::set<std::string>>(disabled->stringVal);
    } catch (const JsonError&) {
        return;  // as it was
    }
    // exchange() stores the new kinds and returns the old ones, so this stops when nothing has
    // changed.
    if (std::exchange(chatChannelsDisabled, kinds) == kinds) return;
    chatEnabledUpdated.publishState();
    for (auto& [id, channel] : channels) start(id);  // what was refused may be allowed now
}

bool ChatService::isChatChannelEnabled(ViewContext viewContext) const {
    // ALL is never disabled, and each context other than BATTLE counts as "guilds".
    return viewContext == ViewContext::ALL ||
           !chatChannelsDisabled.contains(viewContext == ViewContext::BATTLE ? "battle" : "guilds");
}

}
