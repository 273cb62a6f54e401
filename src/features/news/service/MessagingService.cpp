/*
 * Holds the client's copy of the message list and passes the player's actions on to the server.
 * Each push goes through take(), which merges it with the list already known, asks for the
 * pictures and then publishes the result. The player's state for the messages comes separately, in
 * sideband data, and is stored in the user. The commands leave the list here as it is; only take()
 * replaces it.
 */
#include "features/news/service/MessagingService.h"

#include "account/KeepRecord.h"
#include "core/Log.h"
#include "features/news/service/MessagingCommands.h"

namespace Game {

static const SubtypeOf<MessageItem, TipMessageItem> tipMessage("TipMessageItem");

MessagingService::MessagingService()
    : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    auto& topic = connection.serverProxy()->topic<MessagingTopic>();
    topic.subscribe<MessagesUpdatedMessage>(this, [this](const MessagesUpdatedMessage& push) { take(push); });
    topic.subscribe<DLCManifestUpdatedMessage>(this, [this](const DLCManifestUpdatedMessage&) {
        // The event itself passes, but the flag stays, so `contentReleased` can tell its state
        // again later.
        wasContentReleased = true;
        contentReleased.publish({});
    });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        // An update without messaging state must leave the user's present states alone. When there
        // is one, it replaces them as a whole.
        if (!user || !event.sidebandData || !event.sidebandData->messagingUserState) return;
        user->messagingUserStates = *event.sidebandData->messagingUserState;
        updated.publishState();
    });
}

// Builds the new list in the order of `orderedIds`. If a and b are known and a push lists b, c and
// sends only c, the result is the known b followed by the new c; a is dropped because it is no
// longer listed.
void MessagingService::take(const MessagesUpdatedMessage& push) {
    Messages next;
    for (auto& id : push.orderedIds) {
        // A message that was sent wins over the known one with the same id. An empty pointer
        // counts as not sent.
        if (const auto* sent = push.updatedMessages.get(id); sent && *sent) {
            next.push_back(*sent);
            continue;
        }
        // Before the first push there is nothing to search, and the iterator is only a
        // placeholder. The next line tests `messages` first, so that it is never compared or
        // followed.
        const auto known = messages ? std::ranges::find(*messages, id, &MessageItem::id) : Messages::iterator();
        if (messages && known != messages->end())
            next.push_back(*known);
        else
            LOG_WARNING("the server lists a message that it has not sent: " + id);
    }
    // The old list can be replaced only now, since the loop above still looks up messages in it.
    messages = std::move(next);
    if (AssetManager* assets = AssetManager::instance())
        for (auto& message : *messages) {
            assets->prefetchTextureIfNeeded(message->imageURL);
            assets->prefetchTextureIfNeeded(message->iconURL);
        }
    updated.publishState();
}

Promise<> MessagingService::updateMessagingState(const std::vector<std::string>& messageIds) {
    return connection.runCommand<UpdateMessagingStateCommand>({messageIds}).then([](const Empty&) {});
}

Promise<GrantRewardsResponse> MessagingService::claimNewsRewardItem(const std::string& messageId) {
    return connection.runCommand<ClaimRewardMessageItemCommand>({messageId})
        .then([](const ClaimRewardMessageItemCommand::Result& result) { return result.grantRewardsResponse; });
}

MessagingServiceApi::MotdMessages MessagingService::getMotds() const {
    // The event is made just for its all(), which picks the messages of one type. Before the first
    // push the list is empty.
    return MessagingUpdatedEvent{.messages = getMessages()}.all<MOTDMessageItem>();
}

MessagingServiceApi::ContextualOfferState MessagingService::getContextualOfferState(
    const User& user, const std::string& storeItemId) const {
    // The first match wins. An empty `storeItemId` matches nothing, not even an offer whose own id
    // is empty.
    for (auto& motd : getMotds())
        if (!storeItemId.empty() && motd->contextualOffer && motd->contextualOffer->storeItemId == storeItemId)
            return {user.messagingUserStates.valueOr(motd->id), motd};
    return {};
}

UserMessageService::UserMessageService() {
    keepRecord(this, &User::userMessageData, [this] { updated.publishState(); });
}

// The answer's `success` is not passed on: a resolved promise tells the caller only that the
// command was answered.
Promise<> UserMessageService::clearUserMessage(const std::string& messageId) {
    return getService<ConnectionServiceApi>()
        .runCommand<ClearUserMessageItemCommand>({messageId})
        .then([](const ClearUserMessageItemCommand::Result&) {});
}

}
