#pragma once
#include "features/matches/MatchActions.h"
#include "features/matches/server/HoleInPlay.h"

// What a shot has come to, as its flight shows it. Whatever else its client says does not count: a changed one says that
// every ball is in the cup.
namespace Game {

struct ShotLanding {
    Vec3 from, rest;
    bool isHoled = false;
    bool isLost = false;  // in water or out of bounds: it is played again from where it began
    // From beside it, or the cup. None at its edge, where the client has seen it better.
    std::optional<bool> reachesGreen;
    float feet = 0;        // from the cup to where it rests; 0 in it
    float feetAcross = 0;  // likewise, as seen from above
    float seconds = 0;     // from the launch until it lies still

    // The record has to be whole.
    ShotLanding(const ShotReplayDataModel& flight, const HoleInPlay& hole);
    // Changes what the shot and its record say to what its flight shows.
    void correct(UserShotTakenAction& shot) const;
};

}
