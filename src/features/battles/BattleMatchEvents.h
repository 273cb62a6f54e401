/*
 * Holds the data that a battle match exchanges: its events, its shot action, the table of a stage,
 * and the commands around them. Each `describe` hands names and members to a visitor, and a
 * derived type calls that of its base first, so the inherited fields are visited too. Events of a
 * stage get their index from `BattleStageEvent`, by which a session finds them in its log. A new
 * member has to be added to `describe` as well, or the visitor never learns of it.
 */
#pragma once
#include "core/Failures.h"
#include "features/matches/MatchEvents.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// The events and actions that battles add to those of all matches, and the commands that subscribe to them.
struct BattleTopic {
    static constexpr std::string_view id = "battle";
};
// Both commands below inherit these parameters and this result. They add nothing, but stay
// distinct types, so they can be told apart.
struct BattleSubscriptionCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string matchId;
        // A template, so it works with whatever can be called with a name and a pointer to a
        // member.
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
        // Unset for a player without a place yet. `isAdvancing` treats that like rank 0, so such a
        // player goes on only if listed by id.
        std::optional<int> rank;
        int points = 0, shotCount = 0, holeOutCount = 0;
        float totalDistances = 0;
        std::vector<float> bestShotDistances;
        float aimSwingTimeTotal = 0;  // seconds
        std::vector<int> topScores;   // of the shots that count
        int baseScore = 0;            // from the stages before
        std::string ballId;
        static void describe(auto& f) {
            f("userId", &Row::userId), f("rank", &Row::rank), f("points", &Row::points);
            f("shotCount", &Row::shotCount);
            f("holeOutCount", &Row::holeOutCount), f("totalDistances", &Row::totalDistances);
            f("bestShotDistances", &Row::bestShotDistances), f("aimSwingTimeTotal", &Row::aimSwingTimeTotal);
            f("topScores", &Row::topScores), f("baseScore", &Row::baseScore), f("ballId", &Row::ballId);
        }
    };
    std::vector<Row> rows;
    // The last rank that goes on, itself included. Ranks count from 1, so with the default of 0
    // nobody goes on by rank alone.
    int maxAdvancingRank = 0;
    std::vector<std::string> additionalAdvancingUsers;  // who go on although their rank is too low

    // The pointer leads into `rows`: it is good only while this table lives and its rows are
    // neither added to nor removed. Copy the row to keep it longer.
    const Row* find(const std::string& userId) const;  // or none
    // Whether this player plays the next stage, if there is one.
    bool isAdvancing(const std::string& userId) const;
    static void describe(auto& f) {
        f("rows", &BattleStageLeaderboard::rows), f("maxAdvancingRank", &BattleStageLeaderboard::maxAdvancingRank);
        f("additionalAdvancingUsers", &BattleStageLeaderboard::additionalAdvancingUsers);
    }
};
struct BattleStageStats {
    // An entry of 1200 under 90 says that percentile 90 takes 1200 points.
    Map<int, int> scorePercentiles;  // by percentile: the points that it takes
    static void describe(auto& f) { f("scorePercentiles", &BattleStageStats::scorePercentiles); }
};

struct BattleStageEvent : MatchEvent {
    // Counts from 0, unlike the `stage` of `BattleStageIntro`, which counts from 1: of three
    // stages the last has index 2 here and 3 there.
    int stageIndex = 0;
    static void describe(auto& f) { MatchEvent::describe(f), f("stageIndex", &BattleStageEvent::stageIndex); }
};
struct BattleMatchStartedEvent : MatchStartedEvent {
    // One table for each finished stage, so a player who comes back can be shown results whose own
    // events they missed.
    std::vector<BattleStageLeaderboard> completedStageLeaderboards;  // for a player who comes back
    static void describe(auto& f) {
        MatchStartedEvent::describe(f),
            f("completedStageLeaderboards", &BattleMatchStartedEvent::completedStageLeaderboards);
    }
};
struct BattleMatchCompleteEvent : MatchCompleteEvent {
    bool cancelled = false;
    static void describe(auto& f) {
        MatchCompleteEvent::describe(f), f("cancelled", &BattleMatchCompleteEvent::cancelled);
    }
};
struct BattleStageStartedEvent : BattleStageEvent {
    Instant inputReadyTime{};
    // Held apart from the table and optional, so check it before use; the table can be searched
    // with `find` instead.
    std::optional<BattleStageLeaderboard::Row> userLeaderboardRow;
    BattleStageLeaderboard leaderboard;
    static void describe(auto& f) {
        BattleStageEvent::describe(f), f("inputReadyTime", &BattleStageStartedEvent::inputReadyTime);
        f("userLeaderboardRow", &BattleStageStartedEvent::userLeaderboardRow);
        f("leaderboard", &BattleStageStartedEvent::leaderboard);
    }
};
struct BattleStageInputStartedEvent : BattleStageEvent {
    // The window is given by its two ends. The clock of the stage wants an end and a duration, and
    // the duration is the difference of these two, which is zero until they are filled.
    Instant inputStartTime{}, inputEndTime{};
    static void describe(auto& f) {
        BattleStageEvent::describe(f), f("inputStartTime", &BattleStageInputStartedEvent::inputStartTime);
        f("inputEndTime", &BattleStageInputStartedEvent::inputEndTime);
    }
};
// Brings together the three things that `BattleMatchSession` keeps of the last finished stage: the
// table, and the statistics of all players and of the division.
struct BattleStageResultsEvent : BattleStageEvent {
    BattleStageLeaderboard stageLeaderboard;
    BattleStageStats globalStats, divisionStats;
    static void describe(auto& f) {
        BattleStageEvent::describe(f), f("stageLeaderboard", &BattleStageResultsEvent::stageLeaderboard);
        f("globalStats", &BattleStageResultsEvent::globalStats);
        f("divisionStats", &BattleStageResultsEvent::divisionStats);
    }
};
// Has nothing beyond the index, but has to be a type of its own: the session searches its log by
// type, so a plain `BattleStageEvent` couldn't be told from the others.
struct BattleStageCompleteEvent : BattleStageEvent {
    static void describe(auto& f) { BattleStageEvent::describe(f); }
};
// One player's standing and the points to compare it with, without the rows of others. The session
// holds on to the latest one for the running stage.
struct BattleStageRankingUpdatedEvent : BattleStageEvent {
    // Can be unset while the points are already there, so the numbers below don't prove that there
    // is a place.
    std::optional<int> rank;
    int points = 0, cutLinePoints = 0, maxPoints = 0;
    std::vector<int> topScores;
    static void describe(auto& f) {
        BattleStageEvent::describe(f);
        using Ranking = BattleStageRankingUpdatedEvent;
        f("rank", &Ranking::rank), f("points", &Ranking::points), f("cutLinePoints", &Ranking::cutLinePoints);
        f("maxPoints", &Ranking::maxPoints), f("topScores", &Ranking::topScores);
    }
};
// Carries a table complete with its advancing rank and its list of ids, so `find` and
// `isAdvancing` can be asked of it directly.
struct BattleStageLeaderboardUpdatedEvent : BattleStageEvent {
    BattleStageLeaderboard leaderboard;
    static void describe(auto& f) {
        BattleStageEvent::describe(f), f("leaderboard", &BattleStageLeaderboardUpdatedEvent::leaderboard);
    }
};

struct BattleUserShotTakenAction : UserShotTakenAction {
    // Has to be spelled out, since the constructor below suppresses the implicit one, and an empty
    // action is needed to be filled in field by field.
    BattleUserShotTakenAction() = default;
    // The base takes one more number, between the stage and the shot, and a battle passes 0 for
    // it: shot 2 of stage 1 goes on as 1, 0, 2.
    BattleUserShotTakenAction(std::string userId, std::string matchId, int stageIndex, int shotIndex,
                              std::string ballId)
        : UserShotTakenAction(std::move(userId), std::move(matchId), stageIndex, 0, shotIndex),
          ballId(std::move(ballId)) {}
    // Not set by the constructor, and neither are the swing time and the pins: they stay 0 and
    // empty until the caller fills them in.
    int score = 0;
    std::string ballId;
    float aimSwingTime = 0;  // seconds
    std::vector<std::string> pinIds;
    static void describe(auto& f) {
        UserShotTakenAction::describe(f);
        f("score", &BattleUserShotTakenAction::score), f("ballId", &BattleUserShotTakenAction::ballId);
        f("aimSwingTime", &BattleUserShotTakenAction::aimSwingTime), f("pinIds", &BattleUserShotTakenAction::pinIds);
    }
};

// For testers: the next battle begins after this many seconds. For other players the command does nothing.
struct ScheduleBattleCommand : ClientCommand {
    static constexpr Kind kind = Report;
    // The delay is all that is sent. Unlike the subscription commands, this one declares no
    // `Result` of its own.
    struct Params {
        int secsUntilStart = 0;
        static void describe(auto& f) { f("secsUntilStart", &Params::secsUntilStart); }
    };
};

}
