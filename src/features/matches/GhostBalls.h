#pragma once
#include "features/matches/MatchActions.h"

// The balls of others who play the same hole at this moment: ghosts, each of whom comes with his first shot. A mode that
// shows them says when its hole comes and goes.
namespace Game::GhostBalls {

inline constexpr int stayUntilTheyFlyAgain = 0;
void begin(int mostAtOnce, int secondsOfRest);  // after those a ball that has come to rest is gone
void holeGoes();                                // nothing is shown until the next one is there
void holeIsThere();
void end();

enum class Names { Hidden, Shown };
bool show(const UserShotTakenAction& shot, Names names);  // whether it can be seen

}
