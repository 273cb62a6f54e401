#pragma once
#include "core/Failures.h"
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/battles/BattleMatchEvents.h"
#include "features/battles/BattleUserData.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/matches/MatchSession.h"
#include "models/BattleConfig.h"
#include "models/DivisionOf.h"
#include "models/RewardGrants.h"
#include "models/StoreItemDefn.h"

namespace Game {

using BattleDivision = DivisionOf<BattleConfig>;

class Golfer;

// --- the schedule

// One battle of the schedule. Its `config` has the id, the state and the chat as well.
struct BattleInfo {
    std::string id;
    std::shared_ptr<BattleConfig> config;
    BattleState state{};
    std::string chatChannelId;
    int playerCount = 0;  // how many have entered so far
    static void describe(auto& f) {
        f("id", &BattleInfo::id), f("config", &BattleInfo::config), f("state", &BattleInfo::state);
        f("chatChannelId", &BattleInfo::chatChannelId), f("playerCount", &BattleInfo::playerCount);
    }
};
using BattleInfoPointer = std::shared_ptr<const BattleInfo>;

// A new subscriber may hear this before any schedule has come: then `scheduledBattles` is null.
struct BattleScheduleUpdatedEvent : EventHubEvent {
    using Schedule = std::vector<BattleInfoPointer>;
    std::shared_ptr<const Schedule> scheduledBattles;
};

struct BattlePlayerCountUpdatedEvent : EventBase {
    std::string battleId;
    int playerCount = 0;
};
struct BattleCancelledEvent : EventBase {
    std::string battleId;
};

// Somebody who waits in a battle's lobby, in the player's division.
struct BattleLobbyLeader {
    std::string userId;
    std::int64_t coins = 0;
    int finalRounds = 0;
    static void describe(auto& f) {
        f("userId", &BattleLobbyLeader::userId), f("coins", &BattleLobbyLeader::coins);
        f("finalRounds", &BattleLobbyLeader::finalRounds);
    }
};
struct BattleUpdateLobbyEvent : EventBase {
    std::string battleId;
    std::vector<BattleLobbyLeader> coinLeaders, finalRoundsLeaders;
    Map<std::string, int> topBalls;  // by ball: how many play with it
    int divisionPlayerCount = 0;
};

// --- boards

struct BattleLeaderboardEntry {  // of all battles
    std::string userId;
    int rank = 0;
    std::int64_t coinsEarned = 0;
    std::optional<SocialUserInfo> socialInfo;
    static void describe(auto& f) {
        f("userId", &BattleLeaderboardEntry::userId), f("rank", &BattleLeaderboardEntry::rank);
        f("coinsEarned", &BattleLeaderboardEntry::coinsEarned), f("socialInfo", &BattleLeaderboardEntry::socialInfo);
    }
};
struct BattleLeaderboardResult {
    std::vector<BattleLeaderboardEntry> topEntries, userLocalEntries;  // the best, and those around the player
};
struct BattleGuildLeaderboardEntry {  // of one stage
    std::string guildId;
    int rank = 0, participatingMemberCount = 0, totalScore = 0;
    static void describe(auto& f) {
        using E = BattleGuildLeaderboardEntry;
        f("guildId", &E::guildId), f("rank", &E::rank);
        f("participatingMemberCount", &E::participatingMemberCount), f("totalScore", &E::totalScore);
    }
};
struct BattleGuildLeaderboardResult {
    std::vector<BattleGuildLeaderboardEntry> topEntries, userLocalEntries;
};
struct BattleWallOfFameEntry {
    std::string battleId, userId, ballId;
    DivisionType division{};
    int globalPercentile = 0, holeOuts = 0, playersDefeated = 0, totalPlayers = 0, points = 0;  // points: in the final
    Instant battleStartTime{};
    static void describe(auto& f) {
        using E = BattleWallOfFameEntry;
        f("battleId", &E::battleId), f("userId", &E::userId), f("ballId", &E::ballId), f("division", &E::division);
        f("globalPercentile", &E::globalPercentile), f("holeOuts", &E::holeOuts);
        f("playersDefeated", &E::playersDefeated), f("totalPlayers", &E::totalPlayers);
        f("battleStartTime", &E::battleStartTime), f("points", &E::points);
    }
};

// --- the battle that is being played here

struct BattleMatchSession : MatchSession {
    using Row = BattleStageLeaderboard::Row;

    BattleDivision division;
    // Of the running stage; null before the first such event.
    std::shared_ptr<const BattleStageRankingUpdatedEvent> lastBattleStageRankingUpdatedEvent;
    // This and the next two belong to the last finished stage that the player was in.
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

// Something has happened in the battle; the session has it already. A new subscriber hears everything so far.
struct BattleMatchSessionUpdatedEvent : EventHubEvent {
    BattleMatchSessionPointer matchSession;
    std::vector<MatchEventPointer> matchEvents;
};
// The player's place in the running stage has changed.
struct BattleUserStageRankingUpdatedEvent : EventHubEvent {
    std::shared_ptr<const BattleStageRankingUpdatedEvent> battleStageRankingUpdatedEvent;  // or none yet
};

// --- the service

struct PlayBattleResult {
    std::string battleId;
    std::shared_ptr<const MatchInfo> matchInfo;
};

// The server did not let the player into a battle. `cause` is the server's own reason.
struct BattleException : std::runtime_error {
    enum class ErrorCode { BATTLE_ALREADY_STARTED, CANT_CANCEL, UNKOWN };
    explicit BattleException(ErrorCode errorCode, Failure cause = {})
        : runtime_error(std::string(enumText(errorCode))), errorCode(errorCode), cause(std::move(cause)) {}
    ErrorCode errorCode;
    Failure cause;
};

// Battles: their schedule, the player's entries, and the battle that the player is in. A call that is not allowed, or
// that asks for something unknown, is rejected with the reason, and the server is not asked.
class BattleServiceApi {
public:
    virtual ~BattleServiceApi() = default;

    // --- the schedule
    virtual Promise<> initialBattleProcessingCompletedPromise() const = 0;  // the player's past wins are known
    virtual std::vector<BattleDivision> getEligibleDivisions() const = 0;   // of the first battle; none without one
    virtual Promise<BattleInfoPointer> getBattleInfo(const std::string& battleId) = 0;  // asks; knows past ones too
    // The schedule leaves the rewards out. This resolves with the scheduled battle once it has them.
    virtual Promise<std::shared_ptr<const BattleConfig>> getBattleRewardsAndUpdateConfigIfNeeded(
        const std::string& battleId) = 0;
    // The rewards as far as they are known by now; none before they have come.
    virtual std::optional<std::vector<BagRewardPreview::RewardDefn>> getCachedBattleRewards(
        const BattleConfig& config, DivisionType division) const = 0;

    // --- the player
    virtual DivisionType getMaxEligibleDivision() const = 0;  // the highest that the leagues have opened
    virtual std::optional<LeagueDivisionDefn> getLeagueDivision(DivisionType type) const = 0;
    virtual std::optional<BattleEntry> getCurrentActiveUserBattleEntry() const = 0;  // of the battle under way
    virtual std::optional<BattleEntry> getActiveUserBattleEntry(const std::string& battleId) const = 0;
    virtual std::optional<BattleEntry> getCompletedUserBattleEntry(const std::string& battleId) const = 0;
    // The active one, else the completed one.
    virtual std::optional<BattleEntry> getUserBattleEntry(const std::string& battleId) const = 0;
    virtual std::optional<std::string> getBattleMatchId(const std::string& battleId) const = 0;
    virtual bool isUserEliminated(const std::string& battleId,
                                  const std::optional<BattleUserData::ActiveMatchData>& activeMatch) const = 0;
    virtual std::shared_ptr<StoreItemDefn> getStoreItem(float price) const = 0;  // the entry for real money, or none
    virtual bool isFreeForUser(const CurrencyPrice& price) const = 0;            // also when it is bought already

    // --- into a battle and out of it
    // Rejects with a BattleException. Name the price that the player has seen, 0 for a free entry: then nothing else is
    // taken, though the host may have changed it.
    virtual Promise<BattleEntry> joinEvent(const std::string& battleId, DivisionType division,
                                           CurrencyType currencyType, bool usingMasteryPin,
                                           std::optional<float> expectedPrice = {}) = 0;
    virtual Promise<bool> cancelEvent(const std::string& battleId) = 0;  // false: it was too late
    // Once this has resolved there is a session, and battleGameMode can be loaded.
    virtual Promise<PlayBattleResult> playJoinedEvent(const std::string& battleId) = 0;
    virtual void exitMatch(const std::string& matchId) = 0;  // its events end; the session can still be read

    // --- in the battle
    virtual BattleMatchSessionPointer getCurrentMatchSession() const = 0;  // the last one that was played, or none
    virtual Promise<> debugSendScore(const Golfer& player, int stageIndex, int shotIndex, int score) = 0;
    // For those who only watch. When a match gets its first subscriber, the server tells all that has happened so far.
    virtual void addBattleMatchEventsSubscriber(const std::string& matchId, Object* subscriber,
                                                std::function<void(const std::vector<MatchEventPointer>&)> handler) = 0;
    virtual void removeBattleMatchEventsSubscriber(const std::string& matchId, const Object* subscriber) = 0;

    // --- rewards that wait to be claimed
    virtual Promise<std::shared_ptr<BattleRewardGrant>> generateBattleRewardGrant(const std::string& battleId) = 0;
    virtual std::shared_ptr<BattleRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                     bool checkForBagType) const = 0;
    virtual std::optional<BattleEntry> getNextBattleStandingsToDisplay() const = 0;

    // --- boards; asked for each time
    virtual Promise<BattleLeaderboardResult> getLeaderboard(LeaderboardSpan span) = 0;
    virtual Promise<BattleGuildLeaderboardResult> getGuildLeaderboard(const std::string& battleId, int stageIndex) = 0;
    virtual Promise<std::vector<BattleWallOfFameEntry>> getBattleWallOfFameEntries() = 0;
};

}
