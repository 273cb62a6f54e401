#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "features/social/FriendData.h"
#include "features/social/SocialUserData.h"

// What the friends' services and screens tell. A new subscriber to one of the hub's events hears the present state,
// once the server has told it.
namespace Game {

struct FriendDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const FriendData> updatedFriendData;
};
struct FriendPresenceUpdatedEvent : EventHubEvent {
    std::shared_ptr<const FriendsPresence> updatedPresenceInfo;  // of everybody told so far
};
struct ReferralUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const ReferralUserData> referralUserData;
};
struct UserGiftDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const GiftUserData> giftUserData;
};

struct FriendChallengeStatsUpdatedEvent : EventBase {
    explicit FriendChallengeStatsUpdatedEvent(UpdatedFriendChallengeStats stats)
        : updatedFriendChallengeStats(std::move(stats)) {}
    UpdatedFriendChallengeStats updatedFriendChallengeStats;
};
struct FriendsTabViewedEvent : EventBase {};
struct GiftTabViewedEvent : EventBase {};

}
