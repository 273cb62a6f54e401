#pragma once
#include "features/matches/MatchInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "features/tournaments/TournamentUserData.h"

// What a round showed or decided outside of its shots. The names are those that streams use. As with the steps of a
// shot, an action never changes once it is recorded, and a reader leaves out actions that it does not know.
namespace Game {

struct ReplayGameAction {
    virtual ~ReplayGameAction() = default;
    float time = 0;  // seconds on the clock of the round

    static void describe(auto& f) { f("time", &ReplayGameAction::time); }
};
using ReplayGameActions = std::vector<std::shared_ptr<ReplayGameAction>>;

namespace GameActions {

struct GameModeStarted final : ReplayGameAction {};  // the clock begins
struct GameModeEnded final : ReplayGameAction {};

struct PlacementMeterUpdate final : ReplayGameAction {
    int numPlayers = 0, currentRank = 0, previousRank = 0, minPlacementRank = 0;
    static void describe(Fields<PlacementMeterUpdate>& f);
};
struct RoundResultStatsUpdate final : ReplayGameAction {
    int score = 0, shots = 0, holeOuts = 0;
    float totalFeetFromPin = 0, averageShotTime = 0;  // seconds
    Map<int, int> scorePercentiles;
    static void describe(Fields<RoundResultStatsUpdate>& f);
};

// --- tournaments. Holes, attempts and shots count from 0.
struct TournamentReadyGo final : ReplayGameAction {};
struct TournamentLoadHole final : ReplayGameAction {
    int holeIndex = 0, startingPin = 0, stageIndex = 0;
    DivisionType division{};
    static void describe(Fields<TournamentLoadHole>& f);
};
struct TournamentHoleComplete final : ReplayGameAction {
    int holeIndex = 0, holeAttempt = 0, finalShotIndex = 0;
    std::string matchId;
    std::shared_ptr<MatchScorecard> matchScorecard;
    std::optional<CourseMasteryTier> masteryPinTier;
    DivisionType division{};
    static void describe(Fields<TournamentHoleComplete>& f);
};
struct TournamentHoleCompleteContinue final : ReplayGameAction {
    std::shared_ptr<TournamentLeaderboard> leaderboard;
    std::shared_ptr<TournamentUserData::TournamentEntry> entry;
    static void describe(Fields<TournamentHoleCompleteContinue>& f);
};
struct TournamentPracticeHoleComplete final : ReplayGameAction {
    int holeIndex = 0, finalShotIndex = 0, holeAttempt = 0;
    static void describe(Fields<TournamentPracticeHoleComplete>& f);
};
struct TournamentRestartHole final : ReplayGameAction {
    int holeIndex = 0, finalShotIndex = 0, holeAttempt = 0;
    static void describe(Fields<TournamentRestartHole>& f);
};

// --- battles. For each stage in this order, from the moment in which its hole is there:
//
//     BattleStageIntroSetData, once: a watcher loads the hole of that stage of the battle's configuration, in the
//         division with which the round began
//     BattleTimerGetReady
//     BattleTimerReadyGo      after the beginning of the first shot, whose message is `readySetGo`
//     BattleShowTimer         the window is open, until an instant on the server's clock
//     BattlePointsUpdate      as the points change, after the ball that has brought them
//     BattleTimerTimesUp
//     RoundResultStatsUpdate  how the player has done in the stage; after their last one, GameModeEnded follows
//
// The shots of a stage have its number, from 0, as their hole.
struct BattlePointsUpdate final : ReplayGameAction {
    int targetStagePoints = 0, stagePoints = 0;
    static void describe(Fields<BattlePointsUpdate>& f);
};
struct BattleTimerEmpty final : ReplayGameAction {};
struct BattleTimerGetReady final : ReplayGameAction {};
struct BattleTimerReadyGo final : ReplayGameAction {};
struct BattleTimerTimesUp final : ReplayGameAction {};
struct BattleShowTimer final : ReplayGameAction {
    Instant stageEndTime{};
    Duration stageDuration{};
    static void describe(Fields<BattleShowTimer>& f);
};
struct BattleStageIntroSetData final : ReplayGameAction {
    int stage = 0, secondsPerRound = 0, cutLine = 0;  // stages from 1
    bool finalStage = false;
    static void describe(Fields<BattleStageIntroSetData>& f);
};

}
}
