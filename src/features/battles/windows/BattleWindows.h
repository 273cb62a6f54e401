#pragma once
#include "features/battles/BattleServiceApi.h"
#include "features/battles/BattleSpectatorResults.h"
#include "models/GuildSeasonConfig.h"

// What the screens and windows of battles open with.
namespace Game {

// At BlueprintPaths::BattleEnterModal: the window that takes the fee.
struct BattleEnterLoadData {
    struct Choice {
        CurrencyType currencyType{};  // that the fee is paid in
        bool usingMasteryPin = false;
    };
    BattleDivision division;
    Promise<Choice> onEnterPromise;  // rejected by "Cancelled"
};

// At BlueprintPaths::BattleStagingScreen: the lobby of a battle that the player has entered.
struct BattleStagingLoadData {
    BattleDivision division;
};

// At BlueprintPaths::LoadingVipRoyaleMatch: before the player watches somebody.
struct LoadingVipRoyaleMatchLoadData {
    std::string selectedBattleId{};  // empty for the next one
};

// At BlueprintPaths::BattleRoundResultsScreen, after each stage; the mode opens it.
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

// At BlueprintPaths::BattleEventEndFlow, when a battle is over for the player.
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

// At BlueprintPaths::BattleHomeScreen.
struct BattleHomeLoadData {
    std::optional<BattleEventEndFlowLoadData> roundResults{};  // shown over it first
};

// At BlueprintPaths::BattleEventResultsModal, and within the end flow.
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

// Within the end flow of a battle with featured players.
struct BattleVIPEventResultsLoadData {
    std::string battleId;
    BattleStageStats globalStats, divisionStats;
    std::shared_ptr<const BattleStageLeaderboard> leaderboard;
    std::optional<BattleStageLeaderboard::Row> userLBEntry;
    std::vector<BattleStageLeaderboard::Row> featuredUserLBEntries;  // without those who have no row
    DivisionType userDivision{};
};

// At BlueprintPaths::BattleWallOfFameModal. It can also open without this.
struct BattleWallOfFameLoadData {
    std::string battleId{};  // whose rows are marked
    std::function<void()> onContinueAction{};
};

}
