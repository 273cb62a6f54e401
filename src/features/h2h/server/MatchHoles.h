#pragma once
#include "features/h2h/server/H2HMatch.h"
#include "models/CourseConfig.h"

// On which of a tour's holes two players meet, so that they see new ones soon, and none twice in a row.
namespace Game {

// The match's own hole, and those that follow while there is a tie. A new player's first match is on the hole of the
// tutorial, so that nothing has to be downloaded for it.
MatchCourseInfo chooseHoles(GameServer& server, const H2HConfigItem::MatchConfig& tour,
                            const std::array<H2HEntrant, 2>& entrants, bool isFirstMatch);
void keepHole(GameServer& server, const MatchHoleInfo& hole, const std::string& userId);  // it is played now

}
