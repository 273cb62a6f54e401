#pragma once
#include "features/progression/Deeds.h"
#include "features/tournaments/Challenge.h"

namespace Game {

// What a player has reached so far in a round, for the missions of the challenge. A round counts once it is finished.
struct ChallengeFigures {
    int score = 0;  // against par
    int birdies = 0, eagles = 0;
    float yardsDriven = 0, longestDrive = 0;  // of drives that stayed on short grass
    float feetPutted = 0, longestPutt = 0;    // feet; the longest one that went in

    void add(const HolePlayed& hole);
    float of(ChallengeMission::ChallengeMissionType mission) const;
    static void describe(auto& f) {
        using F = ChallengeFigures;
        f("score", &F::score), f("birdies", &F::birdies), f("eagles", &F::eagles), f("yardsDriven", &F::yardsDriven);
        f("longestDrive", &F::longestDrive), f("feetPutted", &F::feetPutted), f("longestPutt", &F::longestPutt);
    }
};

// Whether a value is better than another one. For some missions, less is better.
bool isBetterFor(ChallengeMission::ChallengeMissionType mission, float value, float other);
bool fulfils(const ChallengeMission& mission, float value);

}
