#pragma once
#include "features/matches/MatchEvents.h"

namespace Game {
struct User;
}

// Shows the balls of others who are playing the same hole at this moment, as ghosts. Each ghost appears with its
// player's first shot. A mode that shows them says when its hole comes and goes.
namespace Game::GhostBalls {

inline constexpr int stayUntilTheyFlyAgain = 0, goSoon = 1;
void begin(int secondsOfRest);  // after these seconds, a ball at rest disappears
void holeGoes();                // nothing is shown until the next one is there
void holeIsThere();
void end();

// Whether it can be seen. Its player's name is there for viewers who have chosen to see the lines of others' balls.
bool show(const UserShotTakenAction& shot, const User* viewer);

}
