/*
 * Declares the services for friends and for referrals. Queries about friends are answered at once
 * from two records in memory, while commands return promises and leave those records alone; a push
 * from the server replaces them. Both records start out as empty objects, so queries work before
 * the first push. The published states build their events from whatever is current when they are
 * asked to tell.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/service/FriendCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class FriendService final : public Object, public FriendServiceApi {
public:
    FriendService();

    // Refers into the current record, which the next push may replace. Copy what has to last
    // longer.
    const Map<std::string, Friend>& getFriends() const override { return friendData->friends; }
    std::vector<std::string> getFriendUserIds() const override;
    bool isFriend(const std::string& friendId) const override { return friendData->isFriend(friendId); }
    const FriendData::Messages& getMessages() const override { return friendData->messages; }
    FriendData::Messages getSentFriendRequestMessages() const override {
        return friendData->sentFriendRequestMessages();
    }
    bool hasMessagesFromUser(const std::string& userId) const override;
    bool hasReceivedFriendRequestFromUser(const std::string& userId) const override {
        return friendData->hasReceivedFriendRequest(userId);
    }
    bool hasSentFriendRequestToUser(const std::string& userId) const override {
        return friendData->hasSentFriendRequest(userId);
    }
    // Here too the reference is good only until the next push replaces the record.
    const FriendsPresence& getCurrentPresenceInfos() const override { return *presence; }
    std::shared_ptr<FriendLoginSubscription> subscribeForFriendLogin(
        std::function<void()> loginNotifyCallback) override;

    Promise<Refusal> sendFriendRequest(const std::string& friendId) override;
    Promise<Refusal> consumeFriendReferralCode(const std::string& referralCode) override;
    Promise<> cancelFriendRequest(const std::string& friendId) override;
    Promise<> acceptFriendRequest(const std::string& friendId) override;
    Promise<> declineFriendRequest(const std::string& friendId, bool block) override;
    Promise<> removeFriend(const std::string& friendId, bool block) override;
    Promise<> unblockFriendRequest(const std::string& friendId, std::optional<SNID> socialNetworkId,
                                   const std::string& socialNetworkUserId) override;
    Promise<> sendAppInvite() override;

    void registerProvider(std::shared_ptr<FriendsProvider> provider) override;
    Promise<std::vector<SocialNetworkFriendInfo>> getSocialNetworkFriends() override;
    std::set<SNID> getEnabledSocialNetworks() const override;
    Promise<Refusal> addNetworkFriends(const Map<SNID, std::vector<std::string>>& networkFriends) override;

private:
    class LoginSubscription;

    // The bodies of run and ask are in the source file, so they can be used only there.
    template <class Command>
    Promise<> run(const typename Command::Params& params);
    template <class Command>
    Promise<Refusal> ask(const typename Command::Params& params);
    void takeFriendData(std::shared_ptr<const FriendData> data);
    void takePresence(const FriendsPresence& told);
    void listenToLinks();
    void offerNetworkFriends();

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // These records are replaced, never changed, because events carry them.
    std::shared_ptr<const FriendData> friendData = std::make_shared<FriendData>();
    std::shared_ptr<const FriendsPresence> presence = std::make_shared<FriendsPresence>();
    // The first flag tells the empty record of the start from one that the server has sent. The
    // second limits the offer of network friends to once in the life of this service.
    bool hasFriendData = false, hasOfferedNetworkFriends = false;
    // One provider for each network; registerProvider throws when a second one comes.
    std::map<SNID, std::shared_ptr<FriendsProvider>> providers;
    // Shared with the listeners, and also with the copy that takePresence walks, so a subscription
    // that leaves the list meanwhile stays alive until the walk is over.
    std::vector<std::shared_ptr<LoginSubscription>> loginSubscribers;
    // Silent until the first record has come, so that nobody takes the empty one for a player
    // without friends.
    Published<FriendDataUpdatedEvent> friendDataUpdated{[this](auto& tell) {
        if (hasFriendData) tell({{}, friendData});
    }};
    // Has no such condition, so it may tell a presence with nobody in it.
    Published<FriendPresenceUpdatedEvent> presenceUpdated{[this](auto& tell) { tell({{}, presence}); }};
};

class ReferralService final : public Object, public ReferralServiceApi {
public:
    ReferralService();
    Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) override;

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // Tells nothing while there is no user to read the record from.
    Published<ReferralUserDataUpdatedEvent> updated{[this](auto& tell) {
        if (const auto user = users.getUser(); user) tell({{}, user->referralUserData});
    }};
};

}
