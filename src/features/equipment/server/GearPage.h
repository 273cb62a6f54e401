#pragma once
#include "features/equipment/PropPinResult.h"
#include "features/progression/Deeds.h"
#include "server/GameServer.h"

// What pages of matches, tournaments and battles ask of a player's equipment. Like RewardPage.h, each function changes
// the document of `call.player` and says so in the call's sideband.
//
//     const GearUsedUp gear = useUpGear(call, {.mode = PlayedIn::Match, .id = match.id}, match.tour);
//     if (wantsMasteryPins && takeMasteryPins(call, cost)) reward.boosts = masteryPinBoosts(call);
//
// The rest happens by itself when they tell HolePlayed and MatchPlayed: course mastery goes on, prop pins are judged,
// and the pins' places become empty for who wants it so.
namespace Game {

// With the first shot of a hole or match: takes one of the ball and of each pin in his bag. The result is what he plays
// with: a ball of which he had none left has been replaced by an unlimited one, such a pin left out.
GearUsedUp useUpGear(ServerCall& call, const Occasion& on, int tour = 0);

// False when he has too few; then he keeps them.
[[nodiscard]] bool takeMasteryPins(ServerCall& call, int count);
void giveMasteryPins(ServerCall& call, int count);
std::vector<RewardBoost> masteryPinBoosts(const ServerCall& call);  // of a reward, for a play that took some

// Of a hole or match that has been told: a result for each prop pin that he played it with. The latest ones are kept.
std::vector<PropPinResult> propPinResults(const ServerCall& call, const std::string& playId, int stage, int holeIndex);
std::vector<RewardBoost> boostsOf(const std::vector<PropPinResult>& results);

}
