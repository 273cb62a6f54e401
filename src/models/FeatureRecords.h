#pragma once
#include "engine/describe/Json.h"

// What features keep in the player's document, carried whole as long as nobody reads it. The feature that does takes
// its record into its own folder, and User.cpp and SidebandData.cpp include it there; User.h and SidebandData.h hold
// pointers to all of them and need no change.
namespace Game {

struct DebugSettings : Json { using Json::Json; };
struct MessagingUserState : Json { using Json::Json; };
struct ReferralUserData : Json { using Json::Json; };
struct GiftUserData : Json { using Json::Json; };
struct FriendChallengeUserData : Json { using Json::Json; };
struct MysteryBoxUserData : Json { using Json::Json; };
struct LeagueUserData : Json { using Json::Json; };
struct TournamentUserData : Json { using Json::Json; };
struct BattleUserData : Json { using Json::Json; };
struct MatchUserData : Json {
    using Json::Json;
};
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
}
