/*
 * Holds one simulated hole and what has been played on it so far, until play moves the content out
 * to its caller.
 */
#pragma once
#include "ErringGolfer.h"
#include "Wanted.h"
#include "server/RecordedGolf.h"

namespace Game::shotmaker {

// Plays all that is wanted of one hole.
class Recorder {
public:
    Recorder(const WantedHole& hole, const Wanted& wanted, const GlobalGameData& data);
    RecordedGolf::Content play();

private:
    void playRounds(const WantedHole::Round& round);
    void playShots(const WantedHole::Place& from);
    void playTries(const MatchPlace& match, int attempts);

    void keep(const WantedHole::Round& round, float skill, const ErringGolfer::Shots& shots);
    ReplayShotData recordOf(const BallSimulationShotData& shot, int index, int pin, int tee) const;

    // References only: the hole, the wishes and the game data must outlive the Recorder.
    const WantedHole& hole;
    const Wanted& wanted;
    const GlobalGameData& data;
    HoleWorld place;
    // Must stand after place: members are built in this order, and it needs place's world.
    const World::Scope scope{place.world};
    ReplayCourseConfig course;
    RecordedGolf::Content content;
};

}
