#pragma once
#include "features/battles/BattleMatchEvents.h"
#include "features/battles/server/BattleGround.h"
#include "features/battles/server/BattlePlans.h"
#include "features/battles/service/BattleRules.h"
#include "features/matches/server/MatchPlayer.h"
#include "features/social/server/Residents.h"

namespace Game {

// --- what the server keeps of a battle that is being played

struct BattleBall {  // one shot
    int points = 0;
    float feet = 0;  // from the cup
    bool isHoled = false;
    Instant restsAt{};       // from then on it counts
    float aimSwingTime = 0;  // seconds
    static void describe(auto& f) {
        f("points", &BattleBall::points), f("feet", &BattleBall::feet), f("isHoled", &BattleBall::isHoled);
        f("restsAt", &BattleBall::restsAt), f("aimSwingTime", &BattleBall::aimSwingTime);
    }
};

struct BattlePlayer : MatchPlayer {
    std::vector<BattleBall> balls;  // of the running stage
    std::optional<int> place;       // at the end; none while still in the battle
    std::string ballId;
    static void describe(auto& f) {
        MatchPlayer::describe(f);
        f("balls", &BattlePlayer::balls), f("place", &BattlePlayer::place), f("ballId", &BattlePlayer::ballId);
    }
};

// One division of a battle, kept by the match's id. What is due, and when, follows from its instants.
struct BattleMatch {
    std::string battleId;
    DivisionType division{};
    Instant planned{};  // in the calendar; it may have begun earlier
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

    BattlePlayer* find(const std::string& userId) {
        const auto found = std::ranges::find(players, userId, &BattlePlayer::userId);
        return found == players.end() ? nullptr : &*found;
    }
    BattleClock clock(const BattleConfig& config) const { return {config, stage, stageStart}; }  // of the running stage
    bool isRunning() const { return !isOver && !resultsAt; }
    static void describe(auto& f) {
        using M = BattleMatch;
        f("battle", &M::battleId), f("division", &M::division), f("planned", &M::planned);
        f("players", &M::players), f("residents", &M::residents), f("skills", &M::skills);
        f("star", &M::star), f("stage", &M::stage);
        f("stageStart", &M::stageStart), f("isInputTold", &M::isInputTold), f("resultsAt", &M::resultsAt);
        f("isStageCompleteTold", &M::isStageCompleteTold), f("complete", &M::complete), f("isOver", &M::isOver);
    }
};

// --- the field

// Who plays one stage of a battle in one division, and how they stand at any instant.
class BattleField {
public:
    struct ResidentBall : BattleBall {
        Instant letGoAt{};
        const BattleGround::Shot* shot = nullptr;
        int shotIndex = 0;
    };
    struct PlayingResident {
        const Resident* golfer;
        std::string ballId;
        std::vector<ResidentBall> balls;
    };

    explicit BattleField(GameServer& server) : server(server) {}

    // Always the same ones, however many there are. In a battle with stars, the star comes first.
    static std::vector<const Resident*> residentsOf(GameServer& server, const Battle& battle, DivisionType division,
                                                    std::size_t howMany);
    static const Resident* starOf(GameServer& server, const Battle& battle, DivisionType division);  // or none
    const BattleGround& ground(const Battle& battle, const BattleMatch& match) const;
    // The flight of a resident's ball, in the wind that everybody has with this shot.
    ReplayShotData recordOf(const Battle& battle, const BattleMatch& match, const ResidentBall& ball) const;
    // The residents who are still in the battle, with their shots in the running stage. Worked out once.
    const std::vector<PlayingResident>& playingResidents(const Battle& battle, const std::string& matchId,
                                                         const BattleMatch& match);
    void forgetShots(const std::string& matchId);  // the stage's clock has changed, and they follow it
    // The best first. Everybody has a place of their own, except players without a shot.
    BattleStageLeaderboard table(const Battle& battle, const std::string& matchId, const BattleMatch& match,
                                 Instant when);

    // A battle that only residents play, and the whole of its next stage.
    BattleMatch matchOfResidents(const Battle& battle, DivisionType division) const;
    void playStage(const Battle& battle, BattleMatch& match);

    // The points of everybody who plays this stage, in all divisions. Where only residents play, somebody has to work
    // out how they do: `prepareStats` does one division at each call, as long as one is missing.
    BattleStageStats statsOfAll(const Battle& battle, int stage);
    void prepareStats(const Battle& battle, int stage);

private:
    const BattleMatch* playedIn(const Battle& battle, DivisionType division) const;  // by players, or none
    BattleMatch& residentsIn(const Battle& battle, DivisionType division);
    std::vector<ResidentBall> play(const Battle& battle, const BattleMatch& match, const Resident& golfer,
                                   float skill) const;

    static constexpr std::size_t mostStages = 16;  // that `known` keeps
    GameServer& server;
    std::map<std::string, std::vector<PlayingResident>> known;
    std::map<std::string, BattleMatch> amongResidents;  // by battle and division
};

BattleStageStats statsOf(std::vector<int> points);

}
