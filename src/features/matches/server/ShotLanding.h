#pragma once
#include "features/matches/MatchActions.h"
#include "features/matches/server/HoleInPlay.h"

// What has come of a shot, as its flight shows it. Whatever else its client says does not count: a manipulated client
// would say that every ball is in the cup.
namespace Game {

struct ShotLanding {
    Vec3 from, rest;
    bool isHoled = false;
    bool isLost = false;  // in water or out of bounds: it is played again from where it began
    // Whether the shot came from beside the green and reached it, or the cup. None at the green's edge, where the
    // client has seen it better.
    std::optional<bool> reachesGreen;
    float feet = 0;        // from the cup to where it rests; 0 in it
    float feetAcross = 0;  // likewise, as seen from above
    float seconds = 0;     // from the launch until it lies still

    // `flight` has to be a whole record.
    ShotLanding(const ShotReplayDataModel& flight, const HoleInPlay& hole);
    // Corrects what the shot and its record say by what the flight shows.
    void correct(UserShotTakenAction& shot) const;
};

}
