#pragma once
#include "models/Rewards.h"

// Records of features that the game data and the grants of rewards contain by value.
namespace Game {

struct FrameItem {  // a frame around a player's picture
    std::string frameId;
    std::string baseUrl;  // the end of its pictures' names: FRAME_VIP_GOLD.png, and ICON_VIP_GOLD.png for its sign
    static void describe(auto& f) { f("frameId", &FrameItem::frameId), f("baseUrl", &FrameItem::baseUrl); }
};

enum class QSchoolUnlock {  // what the qualifying school unlocks for a new player, in this order
    LuckyShot,
    ClubBag,
    StoreDailyClubs,
    StoreClubBags,
    Tournaments,
    BallCollection,
    Seasons,
    Battles,
    CountryClubs,
    PinBag,
    CourseMastery,
    FreeRewards,
    UserProfiles,
    Friends,
    Leaderboard,
    StoreSpecialOffers,
    StorePinsSection,
    CrestalCup,
    MOTDs,
    MiniGolf,
};
struct QSchoolItem {  // one step of the school; its texts are in features/leaderboards/qschool/QSchoolTexts.h
    struct Metadata {
        GameLink detailsLink;  // empty without one
        std::string locId;     // the key of its description
        static void describe(auto& f) { f("detailsLink", &Metadata::detailsLink), f("locId", &Metadata::locId); }
    };
    std::string id;
    int h2hRequired = 0;  // matches to play since the last step
    std::vector<QSchoolUnlock> unlocks;
    RewardName rewardId;
    Metadata metadata;
    static void describe(Fields<QSchoolItem>& f);
};

struct CourseMasteryPin {  // the pin of one tier
    int threshold = 0;     // upper limit of this tier, in per cent of all course points
    int guildPointsBoostPercent = 0, virtualBoostPercent = 0;
    static void describe(Fields<CourseMasteryPin>& f);
};

struct VIPCategorySort {
    std::string categoryName;
    int sortPriority = 0;
    static void describe(auto& f) {
        f("categoryName", &VIPCategorySort::categoryName), f("sortPriority", &VIPCategorySort::sortPriority);
    }
};
struct AntiSpamParams {  // the most chat messages that are allowed within this many seconds
    int maxAllowed = 0, durationInSecs = 0;
    static void describe(auto& f) {
        f("maxAllowed", &AntiSpamParams::maxAllowed), f("durationInSecs", &AntiSpamParams::durationInSecs);
    }
};
struct LeagueDivisionDefn : IDivisionConfig {  // id 1 is the lowest division; each promotion adds 1
    struct RewardDefn {
        int max = 0;  // how many ranks get this; the entries go from the top rank down
        BagType bagType{};
        static void describe(auto& f) { f("max", &RewardDefn::max), f("bagType", &RewardDefn::bagType); }
    };
    int id = 0, maxParticipants = 0, bonusCardPrct = 0;
    DivisionType divisionType{};
    float promotionPercent = 0, relegationPercent = 0;  // shares of a league's members, from 0 to 1
    std::optional<Empty> metadata;
    std::vector<RewardDefn> rewards;

    DivisionType getDivisionType() const override { return divisionType; }
    std::string getDivisionTypeName() const { return getName(); }
    std::string getDivisionName() const;  // "Veteran 2"
    static void describe(Fields<LeagueDivisionDefn>& f);
};

// What the target rings of the mini games pay. There is a row for each ring and kind of shot.
enum class MiniGameShotType { free, paid };
struct MiniGameReward {
    std::string id;
    int ringIndex = 0;  // 0: the innermost
    int difficultyLevel = 0;
    MiniGameShotType shotType{};
    BagRewardPreview::RewardDefn rewardDefn;
    static void describe(Fields<MiniGameReward>& f);
};
struct LuckyShotRewardItem : MiniGameReward {
    static void describe(Fields<LuckyShotRewardItem>& f);
};
struct MiniGamesRewardItem : MiniGameReward {
    int holeIndex = 0;  // counts from 0
    bool repeatable = false;
    static void describe(Fields<MiniGamesRewardItem>& f);
};

struct UserLevel {
    int level = 0, xpRequired = 0;
    std::string rewardId;
    static void describe(auto& f) {
        f("level", &UserLevel::level), f("xpRequired", &UserLevel::xpRequired), f("rewardId", &UserLevel::rewardId);
    }
};

enum class LeagueProgression { PROMOTE, NO_CHANGE, RELEGATE };
struct BattleTrophyStats {
    std::int64_t firstPlaceFinishes = 0, topTenFinishes = 0, finalRoundAppearances = 0, secondRoundAppearances = 0;
    double avgFinishPosition = 0, avgBattlesPerDay = 0, avgScore = 0;
    int totalBattles = 0;
    static void describe(Fields<BattleTrophyStats>& f);
};
struct TournamentTrophyStats {
    int totalTournaments = 0, cupPointsEarned = 0;
    std::int64_t firstPlaceFinishes = 0;
    double avgFinishPosition = 0, avgScore = 0;
    static void describe(Fields<TournamentTrophyStats>& f);
};

}
