#pragma once
#include "features/battles/BattleMatchEvents.h"
#include "features/matches/server/MatchPlayer.h"
#include "models/BattleConfig.h"

// What the server keeps of a battle that is being played.
namespace Game {

struct BattleBall {  // one shot
    int points = 0;
    float feet = 0;  // from the cup
    bool isHoled = false;
    Instant restsAt{};       // from then on it counts
    float aimSwingTime = 0;  // seconds
    static void describe(Fields<BattleBall>& f);
};

struct BattlePlayer : MatchPlayer {
    std::vector<BattleBall> balls;  // of the running stage
    std::optional<int> place;       // at the end; none while still in the battle
    std::string ballId;
    static void describe(Fields<BattlePlayer>& f);
};

// One division of a battle, kept by the match's id. What is due, and when, follows from its instants.
struct BattleMatch {
    std::string battleId;
    DivisionType division{};
    std::vector<BattlePlayer> players;
    std::vector<std::string> residents;
    std::vector<float> skills;  // how well each of them plays here; empty: as well as ever
    std::string star;           // a resident who stays in it to the end; or none
    int stage = 0;
    Instant stageStart{};
    bool isInputTold = false;
    std::optional<Instant> resultsAt;
    bool isStageCompleteTold = false;
    std::vector<BattleStageLeaderboard> complete;  // of each stage that is over
    bool isOver = false;

    BattlePlayer* find(const std::string& userId);
    bool isRunning() const { return !isOver && !resultsAt; }
    static void describe(Fields<BattleMatch>& f);
};

// When the parts of a stage begin and end, worked out from its start.
struct BattleClock {
    Instant inputTold, windowOpens, windowCloses, results, latestResults;
    BattleClock(const BattleMatch& match, const BattleConfig& config);
};

}
