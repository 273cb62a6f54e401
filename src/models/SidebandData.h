#pragma once
#include "core/collections/Pair.h"
#include "core/events/EventHub.h"
#include "models/GameNotification.h"
#include "models/UserSummary.h"

namespace Game {

struct LeaderboardEntry;
struct UpdatedFriendChallengeStats;
struct LeaderboardSidebandData {
    std::shared_ptr<LeaderboardEntry> userEntry;
    int totalEntries = 0;
    static void describe(auto& f) {
        f("userEntry", &LeaderboardSidebandData::userEntry), f("totalEntries", &LeaderboardSidebandData::totalEntries);
    }
};
struct StoreItemWrapper {
    std::vector<std::shared_ptr<StoreItemDefn>> updatedStoreItems;
    static void describe(auto& f) { f("updatedStoreItems", &StoreItemWrapper::updatedStoreItems); }
};

// The changes of the player's document that come with a reply or in a push. Missing parts have not changed. Each
// service applies the parts that it owns. A record replaces the old one completely, but the wallet is copied into the
// existing object.
struct SidebandData : PlayerRecords {
    std::optional<int> pinsEarned;
    std::shared_ptr<UserNotificationData> notificationData;
    std::optional<std::set<std::string>> updatedFtueStages, removedActivePromotionalContestIds, selectedClubIds;
    std::optional<std::vector<PromoCodeEntry>> updatedPromoCodeEntries;
    std::optional<std::vector<std::shared_ptr<RewardGrant>>> rewardsAdded;
    std::optional<std::vector<PassiveBonus>> passiveBonuses;
    std::optional<std::vector<std::shared_ptr<InventoryClub>>> updatedInventoryClubs;
    std::optional<std::vector<std::shared_ptr<InventoryBall>>> updatedInventoryBalls;
    std::optional<Map<std::string, std::shared_ptr<InventoryPin>>> inventoryPins;
    std::optional<Map<SpecialPin, int>> specialPins;
    std::optional<Map<int, std::string>> updatedSelectedBallIds;  // by the index of the bag
    std::optional<Map<int, std::vector<std::string>>> updatedSelectedPinIds;
    std::optional<std::vector<TourEntry>> updatedTourEntries;
    std::optional<Map<std::string, int>> storeItemsPurchased;
    std::optional<StoreItemWrapper> storeItemWrapper;
    std::optional<std::vector<std::shared_ptr<StoreItemDefn>>> updatedStoreItems;  // those in the wrapper
    std::optional<Map<CardType, int>> dailyClubsPurchased;
    std::optional<LeaderboardSidebandData> updatedLeaderboardEntry;
    std::optional<Map<std::string, std::shared_ptr<MessagingUserState>>> messagingUserState;
    std::shared_ptr<UpdatedFriendChallengeStats> updatedFriendChallengeStats;
    std::optional<Instant> bannerAdsDisabled;
    std::optional<bool> forcingFtueMatchId;

    void afterRead() {
        if (storeItemWrapper) updatedStoreItems = storeItemWrapper->updatedStoreItems;
    }
    static void describe(Fields<SidebandData>& f);
};

struct SidebandDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const SidebandData> sidebandData;
};

// Applies the parts that need no service of their own: the wallet, counters, consent, tutorial stages, grants and
// purchases. Returns the new grants.
std::vector<std::shared_ptr<RewardGrant>> applySideband(User& user, const SidebandData& sideband);

}
