#pragma once
#include "models/GameDataRecords.h"
#include "models/TournamentConfig.h"

// The rewards that a player has earned and may claim. Each kind of grant has a definition that says how it was earned.
namespace Game {

enum class GrantReason {
    levelUp,
    legacyLevelUp,
    unlockAchieved,
    referralBonus,
    sentReferralBonus,
    acceptedReferralBonus,
    extraLifeCreditExceeded,
    mysteryBox,
    h2hMatch,
    vipMatchResult,
    leagueComplete,
    tournamentComplete,
    tournamentStageComplete,
    battleComplete,
    adminGrant,
    crestalCupComplete,
    guildSeasonComplete,
    guildSeasonPlayoffsComplete,
    guildSeasonFinalsComplete,
    challengeComplete,
    qSchoolTierComplete,
};
enum class MysteryBoxType { PINS_EARNED, SLOT, BRONZE_BAG, LEAGUE_COMPLETE };

struct h2HRewardsDefn {
    enum class PlacementType { WON, LOST, TIED };
    enum class MysteryBagAwardType { AWARDED, NONE_MAXED_OUT };
    enum class PinAwardType { NONE, AWARDED, NONE_MAXED_OUT };
    enum class GuildPointEligibility { ELIGIBLE, USER_INELIGIBLE, EVENT_INELIGIBLE };
    std::int64_t id = 0;
    std::string matchId;
    std::vector<std::string> rewardIds;
    PlacementType placementType{};
    int place = 0, purse = 0, pins = 0, possibleTrophiesEarned = 0;
    MysteryBagAwardType mysteryBagAwardType{};
    BagType mysteryBagType{};
    PinAwardType pinAwardType{};
    GuildPointEligibility guildPointEligibility{};
    static void describe(Fields<h2HRewardsDefn>& f);
};
struct LeagueRewardDefn {
    std::int64_t id = 0;
    std::string leagueId;
    std::vector<std::string> rewardIds;
    LeagueProgression progression{};
    static void describe(Fields<LeagueRewardDefn>& f);
};
struct TournamentRewardDefn {
    std::int64_t id = 0;
    std::string tournamentId, imageURL;
    int place = 0, clubMulti = 0;
    std::optional<BagType> clubBagType;
    std::optional<TournamentConfigItem::RewardTierConfig> rewardTier;
    std::vector<RewardBoost> rewardBoosts;
    bool hasMysteryBagToClaim() const { return clubBagType.has_value(); }
    static void describe(Fields<TournamentRewardDefn>& f);
};
struct BattleRewardDefn {
    std::int64_t id = 0;
    std::string battleId, winnerUserId;
    int place = 0, stageCount = 0, clubMulti = 0;
    bool isFinalStage = false;
    std::optional<BagType> clubBagType;
    bool hasMysteryBagToClaim() const { return clubBagType.has_value(); }
    static void describe(Fields<BattleRewardDefn>& f);
};
// The part that rewards of club seasons, challenges and the qualifying school share.
struct BundleRewardDefn {
    std::int64_t id = 0;
    int virtualCurrency = 0, clubTier = 0;
    std::vector<BagRewardPreview::Amount> balls, pins;
    std::vector<std::string> ballPackIds, pinPackIds;
    static void describe(Fields<BundleRewardDefn>& f);
};
struct GuildSeasonRewardDefn : BundleRewardDefn {
    std::string guildId, guildSeasonId;
    int place = 0;
    std::optional<BagType> clubBagType;
    std::optional<TournamentConfigItem::RewardTierConfig> rewardTier;
    std::string idBase;  // the season's id without its running number
    std::string localizedSeasonTitle() const;
    void afterRead() { idBase = guildSeasonId.substr(0, guildSeasonId.find("_***_")); }
    static void describe(Fields<GuildSeasonRewardDefn>& f);
};
struct ChallengeRewardDefn : BundleRewardDefn {
    std::string challengeId, missionId;
    BagType clubBagType{};
    std::optional<TournamentConfigItem::RewardTierConfig> rewardTier;
    std::vector<RewardBoost> rewardBoosts;
    static void describe(Fields<ChallengeRewardDefn>& f);
};
struct QSchoolRewardDefn : BundleRewardDefn {
    std::string itemId;
    BagType clubBagType{};
    std::vector<RewardBoost> rewardBoosts;
    static void describe(Fields<QSchoolRewardDefn>& f);
};
struct CrestalCupRewardDefn {
    std::int64_t id = 0;
    std::string crestalCupId;
    int place = 0;
    std::optional<BagType> clubBagType;
    bool hasMysteryBagToClaim() const { return clubBagType.has_value(); }
    static void describe(Fields<CrestalCupRewardDefn>& f);
};
struct CrestalCupStats {  // cup points that a result has earned
    int score = 0;
    std::optional<int> prevRankMode, prevRankCrestalCup;
    static void describe(Fields<CrestalCupStats>& f);
};

struct RewardGrant {
    std::int64_t grantId = 0;  // a claim names the grant by this id
    std::optional<Instant> grantTime;
    GrantReason reason{};
    RewardItem rewardItem;
    virtual ~RewardGrant() = default;
    static void describe(Fields<RewardGrant>& f);
};
struct LevelUpRewardGrant : RewardGrant {
    int newLevel = 0;
    static void describe(Fields<LevelUpRewardGrant>& f);
};
struct DefaultRewardGrant : RewardGrant {
    static void describe(Fields<DefaultRewardGrant>& f);
};
struct ReferralRewardGrant : RewardGrant {
    std::string userId;
    static void describe(Fields<ReferralRewardGrant>& f);
};
struct SentReferralRewardGrant : RewardGrant {
    std::string userId;
    static void describe(Fields<SentReferralRewardGrant>& f);
};
struct VipRewardGrant : RewardGrant {
    std::string gameMode, rewardId;
    h2HRewardsDefn::PlacementType placementType{};
    static void describe(Fields<VipRewardGrant>& f);
};
struct AcceptedReferralRewardGrant : RewardGrant {
    std::string referrerUserId;
    static void describe(Fields<AcceptedReferralRewardGrant>& f);
};
struct ExtraLifeCreditsMetRewardGrant : RewardGrant {
    static void describe(Fields<ExtraLifeCreditsMetRewardGrant>& f);
};
struct MysteryBoxRewardGrant : RewardGrant {
    int numberOfRewards = 0;
    static void describe(Fields<MysteryBoxRewardGrant>& f);
};
struct H2HMatchRewardGrant : RewardGrant {
    Game::h2HRewardsDefn h2HRewardsDefn;
    static void describe(Fields<H2HMatchRewardGrant>& f);
};
struct LeagueRewardGrant : RewardGrant {
    LeagueRewardDefn leagueRewardDefn;
    static void describe(Fields<LeagueRewardGrant>& f);
};
struct TournamentRewardGrant : RewardGrant {
    TournamentRewardDefn tournamentRewardDefn;
    std::optional<CrestalCupStats> crestalCupStats;
    static void describe(Fields<TournamentRewardGrant>& f);
};
struct TournamentStageRewardGrant : RewardGrant {
    std::string tournamentId;
    int stageIndex = 0;
    std::optional<CrestalCupStats> crestalCupStats;
    static void describe(Fields<TournamentStageRewardGrant>& f);
};
struct BattleRewardGrant : RewardGrant {
    BattleRewardDefn battleRewardDefn;
    std::optional<CrestalCupStats> crestalCupStats;
    static void describe(Fields<BattleRewardGrant>& f);
};
struct AdminRewardGrant : RewardGrant {
    std::string messageBody;
    static void describe(Fields<AdminRewardGrant>& f);
};
struct CrestalCupRewardGrant : RewardGrant {
    CrestalCupRewardDefn crestalCupRewardDefn;
    static void describe(Fields<CrestalCupRewardGrant>& f);
};
struct CrestalCupTournamentRewardGrant : CrestalCupRewardGrant {
    TournamentTrophyStats tournamentTrophyStats;
    static void describe(Fields<CrestalCupTournamentRewardGrant>& f);
};
struct CrestalCupBattleRewardGrant : CrestalCupRewardGrant {
    BattleTrophyStats battleTrophyStats;
    static void describe(Fields<CrestalCupBattleRewardGrant>& f);
};
struct GuildSeasonRewardGrant : RewardGrant {
    GuildSeasonRewardDefn guildSeasonRewardDefn;
    static void describe(Fields<GuildSeasonRewardGrant>& f);
};
struct ChallengeRewardGrant : RewardGrant {
    ChallengeRewardDefn challengeRewardDefn;
    static void describe(Fields<ChallengeRewardGrant>& f);
};
struct QSchoolRewardGrant : RewardGrant {
    QSchoolRewardDefn qSchoolRewardDefn;
    static void describe(Fields<QSchoolRewardGrant>& f);
};

struct ClaimedRewardGrant {
    std::int64_t grantId = 0;
    RewardedItem rewardedItem;
    static void describe(Fields<ClaimedRewardGrant>& f);
};

struct PassiveBonus {
    enum class BonusType { PREMIUM };
    BonusType bonusType{};
    int bonusPercent = 0;
    Instant expiresAt{};
    static void describe(Fields<PassiveBonus>& f);
};

// The part of the player's document that contains unclaimed rewards.
struct Rewards {
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
    std::vector<PassiveBonus> passiveBonuses;
    static void describe(Fields<Rewards>& f);
};

}
