#pragma once
#include "features/matches/MatchEvents.h"
#include "features/tournaments/Challenge.h"
#include "server/GameServer.h"

namespace Game {

// The shots of a challenge's featured players with this number on this hole, by player. They come from a recorded round
// with as many strokes as the player took there. Whoever had already holed out has none.
Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>> featuredShots(GameServer& server,
                                                                               const Challenge& challenge,
                                                                               const std::string& made, int holeIndex,
                                                                               int shotIndex);

}
