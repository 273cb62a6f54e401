#pragma once
#include "features/progression/Deeds.h"
#include "server/GameServer.h"

// What the pages of matches, tournaments and battles do with a player's equipment. As in store/server/Rewards.h, each
// function changes the document of `call.player` and says so in the call's sideband.
//
//     const GearUsedUp gear = useUpGear(call, {.mode = PlayedIn::Match, .id = match.id}, match.tour);
//     if (wantsMasteryPins && takeMasteryPins(call, cost)) reward.boosts = masteryPinBoosts(call);
//
// The rest happens by itself when these pages tell HolePlayed: course mastery goes on, and the places of the pins are
// emptied if the player has chosen that. PropPins.h has what pins with a task pay.
namespace Game {

// Called with the first shot of a hole or match: takes one of the ball and one of each pin in the player's bag. The
// result is what the player plays with. A ball that was used up is replaced by an unlimited one; a pin that was used up
// is left out, and so is one with a task that cannot pay there. `tour` is the one whose trophies are played for.
GearUsedUp useUpGear(ServerCall& call, const Occasion& on, int tour = 0);

// False when the player has too few; then none are taken.
[[nodiscard]] bool takeMasteryPins(ServerCall& call, int count);
void giveMasteryPins(ServerCall& call, int count);
std::vector<RewardBoost> masteryPinBoosts(const ServerCall& call);  // of a reward, for a play that took some

}
