/*
 * Models unclaimed rewards as a family of records below RewardGrant. The base carries the id,
 * time, reason and item, and a derived grant adds a few values or a definition struct with the
 * details of the match, league, season or other event. Rewards keeps the pending grants as
 * pointers to the base, so code that needs the details must first find the concrete type. The
 * describe functions go from base to derived, so the common fields come first in each grant. A
 * claimed grant is a separate, smaller record that refers back by grantId.
 */
#pragma once
#include "models/GameDataRecords.h"
#include "models/TournamentConfig.h"

// The rewards that a player has earned and may claim. Each kind of grant has a definition that says how it was earned.
namespace Game {

// A value-initialized reason is levelUp, the first enumerator, because there is no entry for
// "unknown". Putting another one in front would change that default.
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

// The outcome of a head-to-head match and what it paid. Three of its enums start with a favourable
// value: a fresh object reads as WON, with a bag AWARDED and guild points ELIGIBLE. Only
// pinAwardType starts at NONE, so do not take the defaults for a real result.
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
    // Not optional, so it holds some type even if no bag was given. Look at mysteryBagAwardType
    // first: NONE_MAXED_OUT means that there is none.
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
    // Empty if the result brings no bag; hasMysteryBagToClaim tests just this. Check it before
    // reading the type.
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
    // As for tournaments, the presence of a type is what says that there is a bag. clubMulti and
    // stageCount play no part in that test.
    std::optional<BagType> clubBagType;
    bool hasMysteryBagToClaim() const { return clubBagType.has_value(); }
    static void describe(Fields<BattleRewardDefn>& f);
};
// The part that rewards of club seasons, challenges and the qualifying school share.
struct BundleRewardDefn {
    // Lives in the base, so the derived definitions must not declare an id of their own, which
    // would hide this one.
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
    // Cuts the id at the first "_***_": "spring_***_7" gives "spring". If the marker is missing,
    // find returns npos and substr keeps the whole id. This has to run again whenever
    // guildSeasonId changes, or localizedSeasonTitle uses the old base.
    void afterRead() { idBase = guildSeasonId.substr(0, guildSeasonId.find("_***_")); }
    static void describe(Fields<GuildSeasonRewardDefn>& f);
};
struct ChallengeRewardDefn : BundleRewardDefn {
    std::string challengeId, missionId;
    // Unlike the season's bag type this is not optional, so the definition cannot express that
    // there is no bag.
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
    // Empty when no earlier rank is given. Code that shows a change of rank has to handle that
    // case for each of the two separately.
    std::optional<int> prevRankMode, prevRankCrestalCup;
    static void describe(Fields<CrestalCupStats>& f);
};

// The common part of all grants. The virtual destructor lets a derived grant be destroyed through
// a base pointer and makes the type polymorphic, so dynamic_cast can find the concrete kind.
struct RewardGrant {
    std::int64_t grantId = 0;  // a claim names the grant by this id
    std::optional<Instant> grantTime;
    GrantReason reason{};
    RewardItem rewardItem;
    virtual ~RewardGrant() = default;
    // Takes any kind of f, so that derived grants can pass on their own and have these four fields
    // listed in it.
    static void describe(auto& f) {
        f("grantId", &RewardGrant::grantId), f("grantTime", &RewardGrant::grantTime), f("reason", &RewardGrant::reason),
            f("rewardItem", &RewardGrant::rewardItem);
    }
};
struct LevelUpRewardGrant : RewardGrant {
    int newLevel = 0;
    static void describe(auto& f) { RewardGrant::describe(f), f("newLevel", &LevelUpRewardGrant::newLevel); }
};
// Adds no data, yet it is a type of its own so that it can be listed among the concrete grants. It
// uses the describe function of the base.
struct DefaultRewardGrant : RewardGrant {};
struct ReferralRewardGrant : RewardGrant {
    std::string userId;
    static void describe(auto& f) { RewardGrant::describe(f), f("userId", &ReferralRewardGrant::userId); }
};
struct SentReferralRewardGrant : RewardGrant {
    std::string userId;
    static void describe(auto& f) { RewardGrant::describe(f), f("userId", &SentReferralRewardGrant::userId); }
};
struct VipRewardGrant : RewardGrant {
    std::string gameMode, rewardId;
    // Borrows the enum of the head-to-head definition, so a change to its values affects these
    // grants too. The default is WON.
    h2HRewardsDefn::PlacementType placementType{};
    static void describe(auto& f) {
        RewardGrant::describe(f), f("gameMode", &VipRewardGrant::gameMode),
            f("placementType", &VipRewardGrant::placementType), f("rewardId", &VipRewardGrant::rewardId);
    }
};
struct AcceptedReferralRewardGrant : RewardGrant {
    std::string referrerUserId;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("referrerUserId", &AcceptedReferralRewardGrant::referrerUserId);
    }
};
struct ExtraLifeCreditsMetRewardGrant : RewardGrant {};
struct MysteryBoxRewardGrant : RewardGrant {
    int numberOfRewards = 0;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("numberOfRewards", &MysteryBoxRewardGrant::numberOfRewards);
    }
};
struct H2HMatchRewardGrant : RewardGrant {
    // The member has the same name as its type. Game:: keeps the two apart: without it, the name
    // would change its meaning within the class, which C++ does not allow.
    Game::h2HRewardsDefn h2HRewardsDefn;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("h2HRewardsDefn", &H2HMatchRewardGrant::h2HRewardsDefn);
    }
};
struct LeagueRewardGrant : RewardGrant {
    LeagueRewardDefn leagueRewardDefn;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("leagueRewardDefn", &LeagueRewardGrant::leagueRewardDefn);
    }
};
struct TournamentRewardGrant : RewardGrant {
    TournamentRewardDefn tournamentRewardDefn;
    // Present only if cup points belong to the result, so test it before use. Battles and
    // tournament stages have the same optional part.
    std::optional<CrestalCupStats> crestalCupStats;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("tournamentRewardDefn", &TournamentRewardGrant::tournamentRewardDefn),
            f("crestalCupStats", &TournamentRewardGrant::crestalCupStats);
    }
};
// Holds its few values directly instead of in a definition struct. Its describe function is
// defined in the source file, unlike those of the other grants.
struct TournamentStageRewardGrant : RewardGrant {
    std::string tournamentId;
    int stageIndex = 0;
    std::optional<CrestalCupStats> crestalCupStats;
    static void describe(Fields<TournamentStageRewardGrant>& f);
};
struct BattleRewardGrant : RewardGrant {
    BattleRewardDefn battleRewardDefn;
    std::optional<CrestalCupStats> crestalCupStats;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("battleRewardDefn", &BattleRewardGrant::battleRewardDefn),
            f("crestalCupStats", &BattleRewardGrant::crestalCupStats);
    }
};
struct AdminRewardGrant : RewardGrant {
    std::string messageBody;
    static void describe(auto& f) { RewardGrant::describe(f), f("messageBody", &AdminRewardGrant::messageBody); }
};
// A concrete grant and also the base of the two below, which add trophy statistics. A dynamic_cast
// to this type therefore succeeds for all three; test for the derived types first if the
// difference matters.
struct CrestalCupRewardGrant : RewardGrant {
    CrestalCupRewardDefn crestalCupRewardDefn;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("crestalCupRewardDefn", &CrestalCupRewardGrant::crestalCupRewardDefn);
    }
};
struct CrestalCupTournamentRewardGrant : CrestalCupRewardGrant {
    TournamentTrophyStats tournamentTrophyStats;
    static void describe(auto& f) {
        // This call already includes the fields of RewardGrant. Calling RewardGrant::describe here
        // as well would list them twice.
        CrestalCupRewardGrant::describe(f),
            f("tournamentTrophyStats", &CrestalCupTournamentRewardGrant::tournamentTrophyStats);
    }
};
struct CrestalCupBattleRewardGrant : CrestalCupRewardGrant {
    BattleTrophyStats battleTrophyStats;
    static void describe(auto& f) {
        CrestalCupRewardGrant::describe(f), f("battleTrophyStats", &CrestalCupBattleRewardGrant::battleTrophyStats);
    }
};
struct GuildSeasonRewardGrant : RewardGrant {
    GuildSeasonRewardDefn guildSeasonRewardDefn;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("guildSeasonRewardDefn", &GuildSeasonRewardGrant::guildSeasonRewardDefn);
    }
};
struct ChallengeRewardGrant : RewardGrant {
    ChallengeRewardDefn challengeRewardDefn;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("challengeRewardDefn", &ChallengeRewardGrant::challengeRewardDefn);
    }
};
struct QSchoolRewardGrant : RewardGrant {
    QSchoolRewardDefn qSchoolRewardDefn;
    static void describe(auto& f) {
        RewardGrant::describe(f), f("qSchoolRewardDefn", &QSchoolRewardGrant::qSchoolRewardDefn);
    }
};

// Not derived from RewardGrant: it keeps only the id of the grant and what came out of it, a
// RewardedItem in place of the RewardItem. The reason and the definition must be taken from the
// original grant.
struct ClaimedRewardGrant {
    std::int64_t grantId = 0;
    RewardedItem rewardedItem;
    static void describe(auto& f) {
        f("grantId", &ClaimedRewardGrant::grantId), f("rewardedItem", &ClaimedRewardGrant::rewardedItem);
    }
};

struct PassiveBonus {
    enum class BonusType { PREMIUM };
    BonusType bonusType{};
    int bonusPercent = 0;
    // Nothing here drops a bonus whose time is over, so code that applies bonusPercent has to
    // compare this instant itself.
    Instant expiresAt{};
    static void describe(auto& f) {
        f("bonusType", &PassiveBonus::bonusType), f("bonusPercent", &PassiveBonus::bonusPercent),
            f("expiresAt", &PassiveBonus::expiresAt);
    }
};

// The part of the player's document that contains unclaimed rewards.
struct Rewards {
    // Pointers, because the elements have different derived types: a vector of RewardGrant values
    // would cut off everything but the base. Copying Rewards copies the pointers, so both copies
    // share the same grants.
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;
    std::vector<PassiveBonus> passiveBonuses;
    static void describe(auto& f) {
        f("rewardsToClaim", &Rewards::rewardsToClaim), f("passiveBonuses", &Rewards::passiveBonuses);
    }
};

}
