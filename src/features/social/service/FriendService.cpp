/*
 * Keeps the client's copy of the friends and of who is online, and sends the player's friend
 * commands. Pushes on the friend topic replace the stored records, and the published states then
 * tell the rest of the game. Changes in presence also go to the login subscriptions, which collect
 * ids until their owner fetches them. A login and new friend data both try to offer the friends
 * from a social network, since either may come last. Commands go through ask when the caller needs
 * the refusal, otherwise through run.
 */
#include "features/social/service/FriendService.h"

#include "account/AuthServiceApi.h"
#include "account/KeepRecord.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "menu/DeepLinkingServiceApi.h"
#include "models/UserEvents.h"

namespace Game {

static constexpr auto restBetweenNotices = 30min;  // of one friend who comes and goes

// One listener's list of friends who have come online. takePresence feeds it through take, notify
// tells the listener that there is news, and the listener then fetches the ids.
class FriendService::LoginSubscription final : public FriendLoginSubscription {
public:
    LoginSubscription(FriendService& service, std::function<void()> notify)
        : service(&service), notify(std::move(notify)) {}

    // Hands over the list and empties it in one step, so the next call returns only ids added
    // since.
    std::vector<std::string> getLoginsAndMarkSeen() override { return std::exchange(waiting, {}); }
    // Takes this subscription off the service's list, so that later presence changes no longer
    // reach it. Does nothing when the reference to the service is empty.
    void unsubscribe() override {
        if (!service) return;
        std::erase_if(service->loginSubscribers, [this](auto& each) { return each.get() == this; });
    }

    void take(const std::vector<std::pair<std::string, bool>>& changes) {
        bool hasNews = false;
        for (auto& [userId, isConnected] : changes) {
            // Erased before anything else: a friend who leaves must not be announced any more, and
            // one who is added below must not stand in the list twice.
            const bool wasWaiting = std::erase(waiting, userId) > 0;
            const Instant now = TimeUtil::now();
            if (!isConnected) continue;
            // A friend announced at 12:00 who returns at 12:20, or at 12:30 sharp, is skipped; at
            // 12:31 they are announced again. A skipped return does not touch lastChecked, so the
            // rest counts from the last notice and not from the last visit.
            if (const auto last = lastChecked.find(userId);
                last != lastChecked.end() && now - last->second <= restBetweenNotices)
                continue;
            lastChecked[userId] = now;
            waiting.push_back(userId);
            // An id that was still waiting has had its notice, so it does not count as news.
            hasNews |= !wasWaiting;
        }
        // Called once for the whole batch and after the loop, so a listener who fetches the ids
        // right away gets them all.
        if (hasNews && notify) notify();
    }

private:
    Ref<FriendService> service;
    std::function<void()> notify;
    std::vector<std::string> waiting;
    // Kept when the waiting ids are fetched, otherwise the rest between notices would end with
    // each fetch.
    std::map<std::string, Instant> lastChecked;
};

FriendService::FriendService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    auto& topic = connection.serverProxy()->topic<FriendTopic>();
    topic.subscribe<FriendDataUpdatedMessage>(this, [this](const FriendDataUpdatedMessage& push) {
        // A push without data is dropped, because the queries read friendData without checking for
        // null.
        if (push.updatedFriendData) takeFriendData(push.updatedFriendData);
    });
    topic.subscribe<FriendPresenceUpdatedMessage>(
        this, [this](const FriendPresenceUpdatedMessage& push) { takePresence(push.updatedPresenceInfo); });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        if (!user || !event.sidebandData || !event.sidebandData->updatedFriendChallengeStats) return;
        const UpdatedFriendChallengeStats& changed = *event.sidebandData->updatedFriendChallengeStats;
        // The pair holds a key and its stats, so only this entry is replaced and the others stay
        // as they are.
        user->friendChallenge->stats[changed.first] = changed.second;
        eventBus().Publish(FriendChallengeStatsUpdatedEvent(changed));
    });
    EventHub::instance()->subscribe<UserLoginEvent>(this, [this](const UserLoginEvent&) {
        listenToLinks();
        offerNetworkFriends();
    });
}

// --- what the server tells

void FriendService::takeFriendData(std::shared_ptr<const FriendData> data) {
    // The flag must be set before publishing, because friendDataUpdated tells nothing while it is
    // false. The offer comes last, since it compares against the new friends.
    friendData = std::move(data);
    hasFriendData = true;
    friendDataUpdated.publishState();
    offerNetworkFriends();
}

// A push holds only those who have changed, so it is merged into a copy of the record; the old one
// may still be carried by an event. With A online and B offline, a push that says B is online
// keeps A and gives the single change (B, true).
void FriendService::takePresence(const FriendsPresence& told) {
    auto merged = std::make_shared<FriendsPresence>(*presence);
    std::vector<std::pair<std::string, bool>> changes;
    for (auto& [userId, info] : told) {
        const PresenceInfo* before = presence->get(userId);
        // Compared with the old record, not the merged one. Somebody who was not in it counts as
        // changed, even when offline.
        if (!before || before->connected != info.connected) changes.emplace_back(userId, info.connected);
        (*merged)[userId] = info;
    }
    presence = std::move(merged);
    // Walks a copy of the list, because a notified listener may unsubscribe and so change the
    // original. The new presence is already stored by then, so a listener who asks for it gets the
    // current one.
    for (auto& subscriber : std::vector(loginSubscribers)) subscriber->take(changes);
    presenceUpdated.publishState();
}

std::vector<std::string> FriendService::getFriendUserIds() const {
    std::vector<std::string> ids;
    for (auto& [id, each] : friendData->friends) ids.push_back(id);
    return ids;
}

// Messages are friend requests here, in either direction.
bool FriendService::hasMessagesFromUser(const std::string& userId) const {
    return friendData->hasReceivedFriendRequest(userId) || friendData->hasSentFriendRequest(userId);
}

// The service keeps a share of the subscription, so dropping the returned pointer does not end it;
// unsubscribe does.
std::shared_ptr<FriendLoginSubscription> FriendService::subscribeForFriendLogin(
    std::function<void()> loginNotifyCallback) {
    return loginSubscribers.emplace_back(std::make_shared<LoginSubscription>(*this, std::move(loginNotifyCallback)));
}

// --- commands

template <class Command>
Promise<> FriendService::run(const typename Command::Params& params) {
    // Drops the empty answer, so the caller learns only that the command has succeeded or failed.
    return connection.runCommand<Command>(params).then(this, [](const Empty&) {});
}
template <class Command>
Promise<FriendServiceApi::Refusal> FriendService::ask(const typename Command::Params& params) {
    // Unpacks the refusal from the answer. An empty one means that the server agreed.
    return connection.runCommand<Command>(params).then(
        this, [](const FriendCommandResult& result) -> Refusal { return result.exception; });
}

Promise<FriendServiceApi::Refusal> FriendService::sendFriendRequest(const std::string& friendId) {
    return ask<SendFriendRequestCommand>({friendId});
}
Promise<FriendServiceApi::Refusal> FriendService::consumeFriendReferralCode(const std::string& referralCode) {
    return ask<ConsumeFriendReferralCodeCommand>({referralCode});
}
Promise<> FriendService::cancelFriendRequest(const std::string& friendId) {
    return run<CancelFriendRequestCommand>({friendId});
}
Promise<> FriendService::acceptFriendRequest(const std::string& friendId) {
    return run<AcceptFriendRequestCommand>({friendId});
}
Promise<> FriendService::declineFriendRequest(const std::string& friendId, bool block) {
    return run<DeclineFriendRequestCommand>({friendId, block});
}
Promise<> FriendService::removeFriend(const std::string& friendId, bool block) {
    return run<RemoveFriendCommand>({friendId, block});
}
Promise<> FriendService::unblockFriendRequest(const std::string& friendId, std::optional<SNID> socialNetworkId,
                                              const std::string& socialNetworkUserId) {
    return run<UnblockFriendRequestCommand>({friendId, socialNetworkId, socialNetworkUserId});
}
Promise<> FriendService::sendAppInvite() { return run<SendAppInviteCommand>({}); }

// Uses a friend's link that is opened while the game runs. A link that has started the game is sent with the login.
void FriendService::listenToLinks() {
    // This runs at every login, so the earlier subscription is removed first and one link is not
    // used several times.
    EventHub::instance()->unsubscribe<ReferrerCodeUpdatedEvent>(this);
    EventHub::instance()->subscribe<ReferrerCodeUpdatedEvent>(this, [this](const ReferrerCodeUpdatedEvent& event) {
        if (!event.reffererCode || event.reffererCode->empty()) return;
        consumeFriendReferralCode(*event.reffererCode)
            .then(this,
                  [](const Refusal& refusal) {
                      // The link is cleared only once its code has been accepted; after a refusal
                      // it stays.
                      if (!refusal) getService<DeepLinkingServiceApi>().clearDeepLink();
                  })
            .ifPossible();
    });
}

// --- social networks

void FriendService::registerProvider(std::shared_ptr<FriendsProvider> provider) {
    // Read before the call below, which moves the provider away.
    const SNID network = provider->getSocialNetwork();
    // When the network is already taken, emplace keeps the first provider and returns false, which
    // becomes the exception.
    if (!providers.emplace(network, std::move(provider)).second)
        throw std::logic_error("FriendsProvider already registered for " + std::string(enumText(network)));
}

std::set<SNID> FriendService::getEnabledSocialNetworks() const {
    std::set<SNID> enabled;
    for (auto& [network, provider] : providers)
        if (provider->isEnabled()) enabled.insert(network);
    return enabled;
}

Promise<std::vector<SocialNetworkFriendInfo>> FriendService::getSocialNetworkFriends() {
    const auto active = getService<AuthServiceApi>().getActiveNetworkId();
    // Without an active network, or without a provider for it, the promise is resolved at once and
    // no provider is asked.
    const auto provider = active ? providers.find(*active) : providers.end();
    if (provider == providers.end()) return Promise<std::vector<SocialNetworkFriendInfo>>::resolved();
    return provider->second->getSocialNetworkFriends();
}

Promise<FriendServiceApi::Refusal> FriendService::addNetworkFriends(
    const Map<SNID, std::vector<std::string>>& networkFriends) {
    return ask<AddNetworkFriendsCommand>({networkFriends});
}

// Runs once after each start, when the player is signed in and the friends are known. It asks those to be friends whom
// the player knows on the social network but not here, unless the player has removed them.
void FriendService::offerNetworkFriends() {
    if (hasOfferedNetworkFriends || !hasFriendData || !users.getUser()) return;
    // Set before the request goes out, so that friend data arriving in the meantime cannot start a
    // second offer. It is not reset when the request fails.
    hasOfferedNetworkFriends = true;
    getSocialNetworkFriends()
        .then(this,
              [this](const std::vector<SocialNetworkFriendInfo>& found) {
                  Map<SNID, std::vector<std::string>> fresh;
                  for (auto& each : found) {
                      const auto& [network, id] = each.networkIdentity;
                      // Compares ids within one network: a found account 7 on Facebook matches a
                      // friend whose Facebook id is 7. A friend without an id for that network
                      // does not match.
                      const auto isThem = [&](auto& entry) {
                          const std::string* networkId = entry.second.networkUserIds.get(network);
                          return networkId && *networkId == id;
                      };
                      // Null when nothing is recorded as removed for this network, hence the check
                      // before contains.
                      const auto* removed = friendData->removedNetworkFriendIds.get(network);
                      if (std::ranges::any_of(friendData->friends, isThem) || (removed && removed->contains(id)))
                          continue;
                      fresh[network].push_back(id);
                  }
                  // When all of them are known or removed, no command is sent.
                  if (!fresh.empty()) addNetworkFriends(fresh).ifPossible();
              })
        .ifPossible();
}

ReferralService::ReferralService()
    : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    // The callback only publishes; updated then reads the record from the user itself.
    keepRecord(this, &User::referralUserData, [this] { updated.publishState(); });
}

Promise<> ReferralService::sendReferUsers(const std::vector<std::string>& userIdsReferred) {
    return connection.runCommand<ReferUsersCommand>({userIdsReferred}).then(this, [](const Empty&) {});
}

}
