#pragma once
#include "features/battles/server/BattleGround.h"
#include "features/battles/server/BattleMatch.h"
#include "features/battles/server/BattlePlans.h"
#include "features/social/server/Residents.h"

namespace Game {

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
