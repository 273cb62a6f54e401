#pragma once
#include "core/Failures.h"
#include "features/matches/MatchEvents.h"
#include "net/commands/ClientCommand.h"

// The events and actions that battles add to those of all matches, and the commands that subscribe to them.
namespace Game {

struct BattleTopic {
    static constexpr std::string_view id = "battle";
};
struct BattleSubscriptionCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string matchId;
        static void describe(auto& f) { f("matchId", &Params::matchId); }
    };
    struct Result {
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("exception", &Result::exception); }
    };
};
struct SubscribeBattleEventsCommand : BattleSubscriptionCommand {};  // first the events so far, then each new one
struct UnsubscribeBattleEventsCommand : BattleSubscriptionCommand {};

struct BattleStageLeaderboard {  // the table of one stage, for one group of players
    struct Row {
        std::string userId;
        std::optional<int> rank;
        int points = 0, shotCount = 0, holeOutCount = 0;
        float totalDistances = 0;
        std::vector<float> bestShotDistances;
        float aimSwingTimeTotal = 0;  // seconds
        std::vector<int> topScores;   // of the shots that count
        int baseScore = 0;            // from the stages before
        std::string ballId;
        static void describe(Fields<Row>& f);
    };
    std::vector<Row> rows;
    int maxAdvancingRank = 0;
    std::vector<std::string> additionalAdvancingUsers;  // who go on although their rank is too low

    const Row* find(const std::string& userId) const;  // or none
    // Whether this player plays the next stage, if there is one.
    bool isAdvancing(const std::string& userId) const;
    static void describe(Fields<BattleStageLeaderboard>& f);
};
struct BattleStageStats {
    Map<int, int> scorePercentiles;  // by percentile: the points that it takes
    static void describe(Fields<BattleStageStats>& f);
};

struct BattleStageEvent : MatchEvent {
    int stageIndex = 0;
    static void describe(Fields<BattleStageEvent>& f);
};
struct BattleMatchStartedEvent : MatchStartedEvent {
    std::vector<BattleStageLeaderboard> completedStageLeaderboards;  // for a player who comes back
    static void describe(Fields<BattleMatchStartedEvent>& f);
};
struct BattleMatchCompleteEvent : MatchCompleteEvent {
    bool cancelled = false;
    static void describe(Fields<BattleMatchCompleteEvent>& f);
};
struct BattleStageStartedEvent : BattleStageEvent {
    Instant inputReadyTime{};
    std::optional<BattleStageLeaderboard::Row> userLeaderboardRow;
    BattleStageLeaderboard leaderboard;
    static void describe(Fields<BattleStageStartedEvent>& f);
};
struct BattleStageInputStartedEvent : BattleStageEvent {
    Instant inputStartTime{}, inputEndTime{};
    static void describe(Fields<BattleStageInputStartedEvent>& f);
};
struct BattleStageResultsEvent : BattleStageEvent {
    BattleStageLeaderboard stageLeaderboard;
    BattleStageStats globalStats, divisionStats;
    static void describe(Fields<BattleStageResultsEvent>& f);
};
struct BattleStageCompleteEvent : BattleStageEvent {
    static void describe(Fields<BattleStageCompleteEvent>& f);
};
struct BattleStageRankingUpdatedEvent : BattleStageEvent {
    std::optional<int> rank;
    int points = 0, cutLinePoints = 0, maxPoints = 0;
    std::vector<int> topScores;
    static void describe(Fields<BattleStageRankingUpdatedEvent>& f);
};
struct BattleStageLeaderboardUpdatedEvent : BattleStageEvent {
    BattleStageLeaderboard leaderboard;
    static void describe(Fields<BattleStageLeaderboardUpdatedEvent>& f);
};

struct BattleUserShotTakenAction : UserShotTakenAction {
    BattleUserShotTakenAction() = default;
    BattleUserShotTakenAction(std::string userId, std::string matchId, int stageIndex, int shotIndex,
                              std::string ballId)
        : UserShotTakenAction(std::move(userId), std::move(matchId), stageIndex, 0, shotIndex),
          ballId(std::move(ballId)) {}
    int score = 0;
    std::string ballId;
    float aimSwingTime = 0;  // seconds
    std::vector<std::string> pinIds;
    static void describe(Fields<BattleUserShotTakenAction>& f);
};

}
