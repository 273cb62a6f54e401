#pragma once
#include "engine/async/Promise.h"
#include "models/GuildSeasonConfig.h"

namespace Game {

// What a match on a tour brings to a club this season: none to who has come too far beyond that tour, and none without
// a club. Never rejected.
using ClubPointsOfTour = std::optional<GuildSeasonConfig::H2HPointMap>;
engine::Promise<ClubPointsOfTour> clubPointsOfTour(int tour);                         // to the player's
engine::Promise<ClubPointsOfTour> clubPointsOfTour(int tour, int othersHighestTour);  // to that of somebody else

}
