#pragma once
#include "features/battles/BattleMatchEvents.h"
#include "features/matches/MatchSession.h"
#include "models/BattleConfig.h"
#include "models/DivisionOf.h"
#include "models/StoreItemDefn.h"

namespace Game {

using BattleDivision = DivisionOf<BattleConfig>;

// The battle that is being played here.
struct BattleMatchSession : MatchSession {
    using Row = BattleStageLeaderboard::Row;

    BattleDivision division;
    // Of the running stage; null before the first such event.
    std::shared_ptr<const BattleStageRankingUpdatedEvent> lastBattleStageRankingUpdatedEvent;
    // This and the next two belong to the last finished stage.
    std::shared_ptr<const BattleStageLeaderboard> lastBattleStageLeaderboard;
    BattleStageStats lastBattleGlobalStats, lastBattleDivisionStats;
    bool isEliminated = false;
    std::optional<BagRewardPreview::RewardDefn> rewardToClaim;  // what the player's place there wins

    // The latest event of this kind, of one stage or of any; null when none has come.
    template <class E>
    std::shared_ptr<const E> getBattleStageEvent(int stageIndex) const {
        for (auto event = log.events().rbegin(); event != log.events().rend(); ++event)
            if (auto found = std::dynamic_pointer_cast<const E>(*event); found && found->stageIndex == stageIndex)
                return found;
        return nullptr;
    }
    template <class E>
    std::shared_ptr<const E> getLastBattleStageEvent() const {
        return log.last<E>();
    }
    std::shared_ptr<const BattleMatchStartedEvent> getBattleMatchStartedEvent() const {
        return log.last<BattleMatchStartedEvent>();
    }
    std::shared_ptr<const BattleMatchCompleteEvent> getBattleMatchCompletedEvent() const {
        return log.last<BattleMatchCompleteEvent>();
    }

    int numStages() const { return int(division.config->stages.size()); }
    bool isLastStage(int stageIndex) const { return stageIndex + 1 >= numStages(); }
    const BattleConfig::StageSettings& getStageSettings(int stageIndex) const {
        return division.config->stages.at(std::size_t(stageIndex));
    }
    const BattleConfig::StageConfig& getStageConfig(int stageIndex) const {
        return division->stages.at(std::size_t(stageIndex));
    }
    int maxPlayersForStage(int stageIndex) const {
        return stageIndex == 0 ? division->maxParticipants : getStageConfig(stageIndex - 1).cutLine;
    }
    // Rows in the table of the last finished stage, the player's own or somebody's; none for a player who is not in it.
    std::optional<Row> getCurrentStageLBEntry() const { return getAnyCurrentStageLBEntry(localUserId); }
    std::optional<Row> getAnyCurrentStageLBEntry(const std::string& userId) const {
        const Row* row = lastBattleStageLeaderboard ? lastBattleStageLeaderboard->find(userId) : nullptr;
        return row ? std::optional(*row) : std::nullopt;
    }
};
using BattleMatchSessionPointer = std::shared_ptr<const BattleMatchSession>;

}
