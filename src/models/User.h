#pragma once
#include "models/GuildSeasonConfig.h"
#include "models/Inventory.h"
#include "models/Messages.h"
#include "models/PromoCodes.h"

namespace Game {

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
    static void describe(auto& f) { f("entries", &H2HUserData::entries), f("activeMatch", &H2HUserData::activeMatch); }

private:
    int sum(int TourEntry::*member) const;
};

// The player's membership of a club.
struct GuildUserData {
    struct PendingMembership {
        std::string guildId;
        Instant expiresAt{}, sendTime{};
        static void describe(auto& f) {
            f("guildId", &PendingMembership::guildId), f("expiresAt", &PendingMembership::expiresAt),
                f("sendTime", &PendingMembership::sendTime);
        }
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
        static void describe(auto& f) { f("seasonRecords", &GuildRecord::seasonRecords); }
    };
    std::string activeGuild;  // empty if the player is in no club
    std::vector<PendingInvitation> invitations;
    std::vector<std::shared_ptr<struct GuildMessageBase>> messages;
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
    static void describe(auto& f) { f("messages", &UserMessageData::messages); }
};
struct NetworkIdentity {
    SNID socialNetworkId{};
    std::string socialNetworkUserId;
    friend bool operator==(const NetworkIdentity&, const NetworkIdentity&) = default;
    static void describe(auto& f) {
        f("socialNetworkId", &NetworkIdentity::socialNetworkId),
            f("socialNetworkUserId", &NetworkIdentity::socialNetworkUserId);
    }
};

// The records that the server sends anew when they change. Most belong to features: FeatureRecords.h says how to add one.
struct PlayerRecords {
    std::shared_ptr<GlobalProgress> globalProgress;
    std::shared_ptr<Store> store;
    std::shared_ptr<TargetedAdsConsentState> targetedAdsConsentState;
    std::shared_ptr<H2HUserData> h2hUserData;
    std::shared_ptr<GuildUserData> guildUserData;
    std::shared_ptr<UserMessageData> userMessageData;
    std::shared_ptr<struct ReferralUserData> referralUserData;
    std::shared_ptr<struct MysteryBoxUserData> mysteryBoxUserData;
    std::shared_ptr<struct LeagueUserData> leagueUserData;
    std::shared_ptr<struct GiftUserData> giftUserData;
    std::shared_ptr<struct TournamentUserData> tournamentUserData;
    std::shared_ptr<struct BattleUserData> battleUserData;
    std::shared_ptr<struct MatchUserData> matchUserData;
    std::shared_ptr<struct LuckyShotUserData> luckyShotUserData;
    std::shared_ptr<struct MiniGamesUserData> miniGamesUserData;
    std::shared_ptr<struct AchievementUserData> achievements;
    std::shared_ptr<struct RewardSeasonUserData> rewardSeason;
    std::shared_ptr<struct CrestalCupUserData> crestalCupUserData;
    std::shared_ptr<struct CourseMasteryUserData> courseMastery;
    std::shared_ptr<struct WatchAndEarnUserData> watchAndEarnUserData;
    std::shared_ptr<struct ChallengeUserData> challenge;
    std::shared_ptr<struct QSchoolUserData> qSchool;
};

// Settings that the server's developers have made for a player. The client stores them with the player's document and
// never reads them.
struct DebugSettings {
    Map<std::string, std::string> settings;
    static void describe(auto& f) { f("settings", &DebugSettings::settings); }
};

// The player's document. The server stores and sends a record only after it has begun it for the player. In the game
// all are there: the login makes those that are missing, and later the services replace the ones that they own.
struct User : PlayerRecords {
    std::string id, username, profilePicURL, activeSessionId;
    std::shared_ptr<DebugSettings> debugSettings;
    std::optional<Instant> dateJoined, lastLoggedIn, suspendedDT, bannerAdsDisabled;
    std::set<std::string> ftueStages;
    std::shared_ptr<GlobalSettings> clientSettings;
    std::set<UserPermission> permissions;
    Map<std::string, std::shared_ptr<struct MessagingUserState>> messagingUserStates;
    std::shared_ptr<PromoCodeUserData> promoCodes;
    std::shared_ptr<Rewards> rewards;
    int numberOfPinsEarned = 0;
    std::shared_ptr<Inventory> inventory;
    std::shared_ptr<struct FriendChallengeUserData> friendChallenge;
    std::shared_ptr<struct ExperimentUserData> experimentUserData;
    bool isNewUser = false, forcingFtueMatchId = false;  // come with the login's reply

    bool hasPermission(UserPermission permission) const;
    void makeMissingRecords();
    static void describe(Fields<User>& f);
};

}
