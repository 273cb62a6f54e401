#pragma once
#include "features/battles/BattleScreens.h"
#include "features/battles/BattleServiceApi.h"
#include "models/GuildSeasonConfig.h"
#include "ui/views/Window.h"

// What the screens and windows of battles open with.
namespace Game {

// The window that takes the fee.
struct BattleEnterLoadData {
    struct Choice {
        CurrencyType currencyType{};  // that the fee is paid in
        bool usingMasteryPin = false;
    };
    BattleDivision division;
    Promise<Choice> onEnterPromise;  // rejected by "Cancelled"
};
inline constexpr Window<BattleEnterLoadData> battleEnterModal{"Blueprints/Modals/BattleRoyale/BattleEnterModal"};

// The lobby of a battle that the player has entered.
struct BattleStagingLoadData {
    BattleDivision division;
};
inline constexpr Window<BattleStagingLoadData> battleStagingScreen{
    "Blueprints/Screens/BattleRoyale/BattleStagingScreen", LayerType::Screen};
Promise<> goToLobby(const BattleDivision& division);  // from anywhere; leads into the battle if that has begun

// Before the player watches somebody.
struct LoadingVipRoyaleMatchLoadData {
    std::string selectedBattleId{};  // empty for the next one
};
inline constexpr Window<LoadingVipRoyaleMatchLoadData> loadingVipRoyaleMatch{
    "Blueprints/Screens/BattleRoyale/LoadingVipRoyaleMatch", LayerType::Screen};

// After each stage; the mode opens it.
struct BattleRoundResultsLoadData {
    enum class AdvancingState { NONE, ELIMINATED, ADVANCING, ROUND_OVER };  // the last one after the last stage
    std::string battleId;
    BattleConfig::StageSettings stageSettings;
    std::shared_ptr<const BattleStageLeaderboard> leaderboard;  // or none
    std::optional<BattleStageLeaderboard::Row> userLBEntry;
    bool isLastStage = false;
    AdvancingState advancingState{};
    int numStages = 0;
    std::optional<BagRewardPreview::RewardDefn> rewardToClaim;  // what the player's place wins
    std::string battleName;
    bool isCrestalCupEnabled = false;
    std::vector<std::string> featuredUserIds;
    bool guildBonusEnabled = false;  // the clubs have a table as well
    BattleMatchSessionPointer matchSession;
};
inline constexpr Window<BattleRoundResultsLoadData> battleRoundResultsScreen{
    "Blueprints/Screens/BattleRoyale/BattleRoundResultsScreen", LayerType::Screen};

// When a battle is over for the player.
struct BattleEventEndFlowLoadData {
    std::string battleId;
    std::shared_ptr<const BattleStageLeaderboard> leaderboard{};  // of the player's last stage
    std::optional<BattleStageLeaderboard::Row> userLBEntry{};
    std::optional<BagType> bagTypeToClaim{};
    int stageCount = 0;
    bool isCrestalCupEnabled = false, isLastStage = false;
    bool gotoStandingScreen = false;  // and nowhere else: the player has seen the rest
    std::vector<std::string> featuredUserIds{};
};
inline constexpr Window<BattleEventEndFlowLoadData> battleEventEndFlow{
    "Blueprints/Screens/BattleRoyale/BattleEventEndFlow", LayerType::Screen};

// The bag of a reward that a place wins, if it has one.
inline std::optional<BagType> bagOf(const std::optional<BagRewardPreview::RewardDefn>& reward) {
    return reward && reward->clubDefn ? std::optional(reward->clubDefn->bagType) : std::nullopt;
}

// Makes the data for the end of the battle from the results of a stage.
inline BattleEventEndFlowLoadData endFlowAfter(const BattleRoundResultsLoadData& stage) {
    return {.battleId = stage.battleId,
            .leaderboard = stage.leaderboard,
            .userLBEntry = stage.userLBEntry,
            .bagTypeToClaim = bagOf(stage.rewardToClaim),
            .stageCount = stage.numStages,
            .isCrestalCupEnabled = stage.isCrestalCupEnabled,
            .isLastStage = stage.isLastStage,
            .featuredUserIds = stage.featuredUserIds};
}

// For battleHomeScreen (BattleScreens.h).
struct BattleHomeLoadData {
    std::optional<BattleEventEndFlowLoadData> roundResults{};  // shown over it first
};

// Also within the end flow.
struct EventResultsLoadData {
    std::string winnerUserId;  // empty before the last stage
    std::optional<int> usersRank;
    bool isLastStage = false;
    int stageCount = 0;
    std::string battleId;
    std::optional<BagType> bagTypeToClaim;
    int coinsToClaim = 0;
    std::optional<float> bestShot;            // feet from the hole; for a player who wins nothing
    std::optional<Promise<>> dismissPromise;  // resolved when it has closed
    std::optional<BattleGuildLeaderboardResult> battleGuildLeaderboard;  // fetched when it is missing, as the next one
    std::optional<GuildSeasonConfig::PointsConfig> activeGuildSeasonPointsConfig;
    bool triggerClubSfx = false;
};
inline constexpr Window<EventResultsLoadData> battleEventResultsModal{
    "Blueprints/Modals/BattleRoyale/BattleEventResultsModal", LayerType::Screen};

// Within the end flow of a battle with featured players.
struct BattleVIPEventResultsLoadData {
    std::string battleId;
    BattleStageStats globalStats, divisionStats;
    std::shared_ptr<const BattleStageLeaderboard> leaderboard;
    std::optional<BattleStageLeaderboard::Row> userLBEntry;
    std::vector<BattleStageLeaderboard::Row> featuredUserLBEntries;  // without those who have no row
    DivisionType userDivision{};
};

struct BattleWallOfFameLoadData {
    std::string battleId{};  // whose rows are marked
    std::function<void()> onContinueAction{};
};
inline constexpr Window<OrNone<BattleWallOfFameLoadData>> battleWallOfFameModal{
    "Blueprints/Modals/BattleRoyale/BattleVIPWallOfFame"};

inline constexpr Window<> battleLeadersModal{"Blueprints/Modals/BattleRoyale/BattleLeadersModal"};

// Opens the pages at the end of a battle, from wherever the player is in it. Both the mode and the button on the
// results call this: the first call does it, a second one changes nothing.
void openBattleEndFlow(const BattleEventEndFlowLoadData& data);

// Says that the battle was called off. `then` is called when the player has read it.
void showEventCancelled(std::function<void()> then);

}
