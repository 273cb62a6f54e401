#pragma once
#include "core/collections/Pair.h"
#include "core/events/EventHub.h"
#include "models/UserSummary.h"

namespace Game {

struct LeaderboardEntry;
struct UpdatedFriendChallengeStats;
struct LeaderboardSidebandData {
    std::shared_ptr<LeaderboardEntry> userEntry;
    int totalEntries = 0;
    static void describe(Fields<LeaderboardSidebandData>& f);
};
struct StoreItemWrapper {
    std::vector<std::shared_ptr<StoreItemDefn>> updatedStoreItems;
    static void describe(Fields<StoreItemWrapper>& f);
};

// The changes of the player's document that come with a reply or in a push. Missing parts have not changed. Each
// service applies the parts that it owns. A record replaces the old one completely, but the wallet is copied into the
// existing object.
struct SidebandData {
    template <class T>
    using Part = std::shared_ptr<T>;
    Part<GlobalProgress> globalProgress;
    std::optional<int> pinsEarned;
    Part<UserNotificationData> notificationData;
    std::optional<std::set<std::string>> updatedFtueStages, removedActivePromotionalContestIds, selectedClubIds;
    std::optional<std::vector<PromoCodeEntry>> updatedPromoCodeEntries;
    std::optional<std::vector<std::shared_ptr<RewardGrant>>> rewardsAdded;
    std::optional<std::vector<PassiveBonus>> passiveBonuses;
    Part<ReferralUserData> referralUserData;
    Part<MysteryBoxUserData> mysteryBoxUserData;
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
    Part<Store> store;
    std::optional<Map<CardType, int>> dailyClubsPurchased;
    Part<LeagueUserData> leagueUserData;
    std::optional<LeaderboardSidebandData> updatedLeaderboardEntry;
    Part<GiftUserData> giftUserData;
    Part<TournamentUserData> tournamentUserData;
    Part<BattleUserData> battleUserData;
    Part<MatchUserData> matchUserData;
    Part<H2HUserData> h2hUserData;
    std::optional<Map<std::string, std::shared_ptr<MessagingUserState>>> messagingUserState;
    Part<LuckyShotUserData> luckyShotUserData;
    Part<UpdatedFriendChallengeStats> updatedFriendChallengeStats;
    Part<AchievementUserData> achievements;
    Part<RewardSeasonUserData> rewardSeason;
    Part<CrestalCupUserData> crestalCupUserData;
    Part<TargetedAdsConsentState> targetedAdsConsentState;
    std::optional<Instant> bannerAdsDisabled;
    Part<GuildUserData> guildUserData;
    Part<CourseMasteryUserData> courseMasteryData;
    Part<UserMessageData> userMessageData;
    Part<WatchAndEarnUserData> watchAndEarnUserData;
    Part<ChallengeUserData> challenge;
    std::optional<bool> forcingFtueMatchId;
    Part<QSchoolUserData> qSchool;
    Part<MiniGamesUserData> miniGamesUserData;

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
