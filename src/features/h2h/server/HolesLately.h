#pragma once
#include "features/h2h/server/H2HReferee.h"

// On which of a tour's holes two players meet, so that they see new ones soon, and none twice in a row.
namespace Game {

using TourHoles = std::vector<H2HConfigItem::MatchConfig::CourseDefn>;

// One of `holes`, which are not empty: first those that a player has never played, never the one that was played last,
// and of the others the flag that was not seen for the longest time.
const TourHoles::value_type& nextHole(GameServer& server, const TourHoles& holes,
                                      const std::array<H2HEntrant, 2>& entrants);
void keepHole(GameServer& server, const MatchHoleInfo& hole, const std::string& userId);  // it is played now

}
