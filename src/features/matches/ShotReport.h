#pragma once
#include "features/matches/MatchEvents.h"

namespace Game {

class Golfer;
class BallSimulation;

// Fills in what the golfer's last shot was like, from its flight and the ball. There has to be such a shot.
void reportShot(UserShotTakenAction& report, const Golfer& golfer);

// Fills in where a flight ended, measured from this cup.
void reportFlight(UserShotTakenAction& report, const BallSimulation& flight, const Vec3& holePosition);

}
