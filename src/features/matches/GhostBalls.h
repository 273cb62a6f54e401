#pragma once
#include "features/matches/MatchActions.h"

// Shows the balls of others who are playing the same hole at this moment, as ghosts. Each ghost appears with its
// player's first shot. A mode that shows them says when its hole comes and goes.
namespace Game::GhostBalls {

inline constexpr int stayUntilTheyFlyAgain = 0;
void begin(int mostAtOnce, int secondsOfRest);  // after these seconds, a ball at rest disappears
void holeGoes();                                // nothing is shown until the next one is there
void holeIsThere();
void end();

enum class Names { Hidden, Shown };
bool show(const UserShotTakenAction& shot, Names names);  // whether it can be seen

}
