#pragma once
#include "models/GuildSeasonConfig.h"
#include "models/Inventory.h"
#include "models/Messages.h"
#include "models/SmallRecords.h"

namespace Game {

// These are defined by their features; see FeatureRecords.h.
struct AchievementUserData;
struct BattleUserData;
struct ChallengeUserData;
struct CourseMasteryUserData;
struct CrestalCupUserData;
struct DebugSettings;
struct ExperimentUserData;
struct FriendChallengeUserData;
struct GiftUserData;
struct GuildMessageBase;
struct LeagueUserData;
struct LuckyShotUserData;
struct MatchUserData;
struct MessagingUserState;
struct MiniGamesUserData;
struct MysteryBoxUserData;
struct QSchoolUserData;
struct ReferralUserData;
struct RewardSeasonUserData;
struct TournamentUserData;
struct WatchAndEarnUserData;

enum class UserPermission {
    SUPERUSER,
    UNLIMITED_LEAGUES,
    NFL_ENABLED,
    NBA_ENABLED,
    MLB_ENABLED,
    NHL_ENABLED,
    LOL_ENABLED,
    SOCR_ENABLED
};
enum class SNID { ANONYMOUS_DEVICE = 0, FACEBOOK = 1, APPLE = 8 };

// The player's preferences, and what the player has already seen. They are stored on the server, so that they follow
// the account.
struct GlobalSettings {
    Map<std::string, bool> tutorialStepData;
    bool dontShowRateUs = false, isReturningUser = false;
    std::optional<Instant> rateUsCooldown, specialOfferPriorityResetCooldown;
    Map<std::string, Instant> alertsSeen;
    std::vector<std::string> achievementItemNotifsSeen, seenFriends, unseenReplays, listOfCollectedGoals,
        lastSeenActiveMissionIds;
    std::optional<std::vector<std::string>> notificationsDisabled;  // names of NotificationType
    std::optional<int> sequenceNumberOfLastLuckyShotMOTDShown;
    bool hasViewedBallCollection = false, hasViewedCrestalCup = false, hasViewedCourseMastery = false,
         hasViewedPinBag = false, hasViewedClubBag = false, hasViewedCountryClubs = false, hasViewedReplays = false,
         hasViewedUserProfile = false;
    bool showShotArcs = true, showOnlineStatus = true, showFriendsPushNotifications = true,
         showFriendsOnlinePushNotifications = true, showFriendsOnlineInGameNotifications = true,
         scorecardParRelative = true, allowGuildInvitations = true;
    std::set<std::string> seenVIPChallenges, hiddenTournamentIds;
    std::string lastUserTimedGoalChallengeId, previousPrioritizedSpecialOfferId, lastSeenClubSeasonState,
        lastSeenClubId;
    int lastUserTimedGoalEntryIndex = -1;
    bool removePinsAfterHole = false, useMasteryPinsPreference = false;
    bool toggleGameplayUI = false, toggleExitUI = false;  // for test modes
    static void describe(Fields<GlobalSettings>& f);
};

struct TourEntry {  // the player's results on a head-to-head tour
    int tour = 0, trophies = 0, maxTrophies = 0, wins = 0, losses = 0;
    static void describe(Fields<TourEntry>& f);
};
struct ActiveMatchData {
    std::string matchConfigId, matchToken, consumedBallId;
    int escrow = 0;  // the entry fee that is held back for the match
    std::vector<std::string> consumedPinIds;
    static void describe(Fields<ActiveMatchData>& f);
};
struct H2HUserData {
    Map<int, TourEntry> entries;
    std::optional<ActiveMatchData> activeMatch;

    int getTotalTrophies() const { return sum(&TourEntry::trophies); }
    int getTotalMaxTrophies() const { return sum(&TourEntry::maxTrophies); }
    int getTotalWins() const { return sum(&TourEntry::wins); }
    int getTotalLosses() const { return sum(&TourEntry::losses); }
    TourEntry& getTourEntry(int tour);  // adds an empty one if there is none
    static void describe(Fields<H2HUserData>& f);

private:
    int sum(int TourEntry::*member) const;
};

// The player's membership of a club.
struct GuildUserData {
    struct PendingMembership {
        std::string guildId;
        Instant expiresAt{}, sendTime{};
        static void describe(Fields<PendingMembership>& f);
    };
    using PendingApplication = PendingMembership;  // an application that the player has sent
    struct PendingInvitation : PendingMembership {
        std::string invitingUserId;
        GuildRole invitingUserRole{};
        static void describe(Fields<PendingInvitation>& f);
    };
    struct SeasonRecord {
        std::string id;
        GuildSeasonStage stagesProcessedThrough{};
        std::vector<GuildSeasonTitle> titles;
        bool completedSeasonWithGuild = false;
        GuildSeasonDivision seasonDivision{}, playoffsDivision{};
        int rank = 0;
        static void describe(Fields<SeasonRecord>& f);
    };
    struct GuildRecord {
        Map<std::string, SeasonRecord> seasonRecords;
        static void describe(Fields<GuildRecord>& f);
    };
    std::string activeGuild;  // empty if the player is in no club
    std::vector<PendingInvitation> invitations;
    std::vector<std::shared_ptr<GuildMessageBase>> messages;
    std::vector<PendingApplication> applications;
    std::set<std::string> dismissedMessages;
    Map<std::string, GuildRecord> guildRecords;
    static void describe(Fields<GuildUserData>& f);
};

struct OfferState {
    enum class EligibilityState { READY, ACTIVE, WAITING_FOR_RESET };
    EligibilityState eligibilityState{};
    std::optional<Instant> timeBecameEligible, storeStartTime, timeBought;
    std::optional<Period> durationInStore;
    bool isActive() const { return eligibilityState == EligibilityState::ACTIVE; }
    bool isReady() const { return eligibilityState == EligibilityState::READY; }
    bool isWaitingForReset() const { return eligibilityState == EligibilityState::WAITING_FOR_RESET; }
    static void describe(Fields<OfferState>& f);
};
struct Store {
    Map<std::string, OfferState> offers;
    float totalSpentInUSD = 0, totalRefundedInUSD = 0, totalCharegebacksInUSD = 0, totalChargebackReversalsInUSD = 0;
    Map<std::string, int> itemsPurchased;
    Map<CardType, int> dailyClubsPurchased;
    std::vector<std::shared_ptr<StoreItemDefn>> timedStoreItems;
    bool eligibleForContextualOffer(const std::string& storeItemId) const;
    static void describe(Fields<Store>& f);
};

struct TargetedAdsConsentState {
    std::optional<bool> allow;  // none until the player has decided
    bool requiresCCPAPolicy = false, requiresGDPRPolicy = false, requiresGDPRModal = false;
    static void describe(Fields<TargetedAdsConsentState>& f);
};
struct UserMessageData {
    std::vector<UserMessageItem> messages;
    static void describe(Fields<UserMessageData>& f);
};
struct NetworkIdentity {
    SNID socialNetworkId{};
    std::string socialNetworkUserId;
    friend bool operator==(const NetworkIdentity&, const NetworkIdentity&) = default;
    static void describe(Fields<NetworkIdentity>& f);
};

// The signed-in player's document. It comes complete with the login. Later the services replace the parts that they
// own.
struct User {
    std::string id, username, profilePicURL, activeSessionId;
    std::shared_ptr<DebugSettings> debugSettings;
    std::optional<Instant> dateJoined, lastLoggedIn, suspendedDT, bannerAdsDisabled;
    std::shared_ptr<GlobalProgress> globalProgress;
    std::set<std::string> ftueStages;
    std::shared_ptr<GlobalSettings> clientSettings;
    std::set<UserPermission> permissions;
    Map<std::string, std::shared_ptr<MessagingUserState>> messagingUserStates;
    std::shared_ptr<PromoCodeUserData> promoCodes;
    std::shared_ptr<ReferralUserData> referralUserData;
    std::shared_ptr<Rewards> rewards;
    std::shared_ptr<Store> store;
    int numberOfPinsEarned = 0;
    std::shared_ptr<MysteryBoxUserData> mysteryBoxUserData;
    std::shared_ptr<Inventory> inventory;
    std::shared_ptr<H2HUserData> h2hUserData;
    std::shared_ptr<LeagueUserData> leagueUserData;
    std::shared_ptr<GiftUserData> giftUserData;
    std::shared_ptr<TournamentUserData> tournamentUserData;
    std::shared_ptr<BattleUserData> battleUserData;
    std::shared_ptr<MatchUserData> matchUserData;
    std::shared_ptr<LuckyShotUserData> luckyShotUserData;
    std::shared_ptr<MiniGamesUserData> miniGamesUserData;
    std::shared_ptr<FriendChallengeUserData> friendChallenge;
    std::shared_ptr<AchievementUserData> achievements;
    std::shared_ptr<RewardSeasonUserData> rewardSeason;
    std::shared_ptr<ExperimentUserData> experimentUserData;
    std::shared_ptr<CrestalCupUserData> crestalCupUserData;
    std::shared_ptr<TargetedAdsConsentState> targetedAdsConsentState;
    std::shared_ptr<GuildUserData> guildUserData;
    std::shared_ptr<CourseMasteryUserData> courseMastery;
    std::shared_ptr<UserMessageData> userMessageData;
    std::shared_ptr<WatchAndEarnUserData> watchAndEarnUserData;
    std::shared_ptr<ChallengeUserData> challenge;
    std::shared_ptr<QSchoolUserData> qSchool;
    bool isNewUser = false, forcingFtueMatchId = false;  // come with the login's reply

    bool hasPermission(UserPermission permission) const;
    static void describe(Fields<User>& f);
};

}
