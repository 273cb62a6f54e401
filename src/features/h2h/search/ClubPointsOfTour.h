#pragma once
#include "engine/async/Promise.h"
#include "models/GuildSeasonConfig.h"

namespace Game {

// The points that a match on a tour brings to a player's club this season. None without a club, or when the player has
// come too far beyond that tour. The promise is never rejected.
using ClubPointsOfTour = std::optional<GuildSeasonConfig::H2HPointMap>;
engine::Promise<ClubPointsOfTour> clubPointsOfTour(int tour);  // for the player's own club
// For the club of somebody else.
engine::Promise<ClubPointsOfTour> clubPointsOfTour(int tour, int othersHighestTour);

}
