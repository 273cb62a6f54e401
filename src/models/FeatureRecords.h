#pragma once
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"

// Records of features that the player's document and the game data carry. A record that still is plain Json is carried
// whole; the feature that owns it gives it its members here.
namespace Game {

struct TourEntry {  // the standing on a head-to-head tour
    int tour = 0, trophies = 0, maxTrophies = 0, wins = 0, losses = 0;
    static void describe(Fields<TourEntry>& f);
};

struct DebugSettings : Json { using Json::Json; };
struct MessagingUserState : Json { using Json::Json; };
struct ReferralUserData : Json { using Json::Json; };
struct GiftUserData : Json { using Json::Json; };
struct FriendChallengeUserData : Json { using Json::Json; };
struct MysteryBoxUserData : Json { using Json::Json; };
struct LeagueUserData : Json { using Json::Json; };
struct TournamentUserData : Json { using Json::Json; };
struct BattleUserData : Json { using Json::Json; };
struct MatchUserData : Json { using Json::Json; };
struct LuckyShotUserData : Json { using Json::Json; };
struct MiniGamesUserData : Json { using Json::Json; };
struct AchievementUserData : Json { using Json::Json; };
struct RewardSeasonUserData : Json { using Json::Json; };
struct ExperimentUserData : Json { using Json::Json; };
struct CrestalCupUserData : Json { using Json::Json; };
struct CrestalCupEntry : Json { using Json::Json; };
struct CourseMasteryUserData : Json { using Json::Json; };
struct WatchAndEarnUserData : Json { using Json::Json; };
struct ChallengeUserData : Json { using Json::Json; };
struct QSchoolUserData : Json { using Json::Json; };
struct GuildMessageBase : Json { using Json::Json; };
struct LeaderboardEntry : Json { using Json::Json; };

struct FrameItem : Json { using Json::Json; };
struct LuckyShotRewardItem : Json { using Json::Json; };
struct MiniGamesRewardItem : Json { using Json::Json; };
struct CourseMasteryPin : Json { using Json::Json; };
struct Challenge : Json { using Json::Json; };
struct QSchoolItem : Json { using Json::Json; };

struct VIPCategorySort {
    std::string categoryName;
    int sortPriority = 0;
    static void describe(Fields<VIPCategorySort>& f);
};
struct AntiSpamParams {  // at most so many chat messages in so many seconds
    int maxAllowed = 0, durationInSecs = 0;
    static void describe(Fields<AntiSpamParams>& f);
};
struct LeagueDivisionDefn {  // id 1 is the lowest division, each promotion adds 1
    struct RewardDefn {
        int max = 0;  // for so many ranks in a row, from the top down
        BagType bagType{};
        static void describe(Fields<RewardDefn>& f);
    };
    int id = 0, maxParticipants = 0, bonusCardPrct = 0;
    DivisionType divisionType{};
    float promotionPercent = 0, relegationPercent = 0;
    std::vector<RewardDefn> rewards;
    static void describe(Fields<LeagueDivisionDefn>& f);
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
