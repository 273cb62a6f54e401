#pragma once
#include <memory>

#include "features/matches/MatchEvents.h"
#include "physics/course/HolePlaces.h"

namespace Game {

// What a referee knows of a hole's ground: where its tee and its cup are, and where a ball lies.
class HoleInPlay {
public:
    // `made`: what tools make of the content. Throws std::runtime_error without the hole.
    HoleInPlay(const std::string& made, const std::string& course, int hole, int tee, int pin);

    Vec3 tee, cup;
    Vec3 north;  // from the first tee to the first pin: winds are told from there

    bool isOutOfPlay(const Vec3& place) const;  // out of bounds, or in a hazard
    // Whether a place is on the green, by squares of a foot. Near the green's edge that is not certain: the answer is
    // AtEdge. It is always AtEdge where the green's mesh is missing.
    enum class Green { Beside, AtEdge, On };
    Green greenAt(const Vec3& place) const;

private:
    struct Ground;
    static std::shared_ptr<const Ground> groundOf(const std::string& made, const std::string& name);

    std::shared_ptr<const Ground> ground;
};

// What has come of a shot, as its flight shows it. Whatever else its client says does not count: a manipulated client
// would say that every ball is in the cup.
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
