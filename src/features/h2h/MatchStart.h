#pragma once
#include "engine/async/Promise.h"
#include "models/CourseConfig.h"
#include "models/GuildSeasonConfig.h"

// What players are asked and told before a match of two.
namespace Game {

// The points that a match on a tour brings to a player's club this season. None without a club, or when the player has
// come too far beyond that tour. The promise is never rejected.
using ClubPointsOfTour = std::optional<GuildSeasonConfig::H2HPointMap>;
engine::Promise<ClubPointsOfTour> clubPointsOfTour(int tour);  // for the player's own club
// For the club of somebody else.
engine::Promise<ClubPointsOfTour> clubPointsOfTour(int tour, int othersHighestTour);

// Asks whether the player spends mastery pins on the match that is about to begin. Players who would gain nothing by
// it, or never had any pins, are not asked; those who have none left hear once a day how to get more. Beside coins, the
// pins bring more points to the player's club: those of the `tour`, which is left out for a match between friends.
engine::Promise<bool> askForMasteryPin(const std::string& title, std::optional<int> tour = {});

// For a screen on the way to a match, when the player leaves it without the match: it is no longer looked for, and one
// that was found already is given up. Otherwise it would be played without the player, who could begin no other.
void leaveWayToMatch();

// Tells analytics that a match of two begins on this tour, and how the player stood before it.
void tellMatchStart(const H2HConfigItem& tour);

}
