#pragma once
#include "features/clubs/GuildServiceApi.h"

// What places and results bring a club. The server counts by the same rules.
namespace Game::GuildSeasonRules {

int clubPoints(const GuildSeasonConfig& config, int rank, DivisionType division, GameType gameType,
               std::optional<int> multiplier, const std::vector<RewardBoost>& boosts);
int withBoosts(int points, const std::vector<RewardBoost>& boosts);  // rounded up
bool hasAnyClubPoints(const GuildSeasonConfig& config, DivisionType division, GameType gameType,
                      std::optional<int> multiplier);
// Whether the division lies too far below the highest one that the player may enter.
bool isOutsideDivisions(const GuildSeasonConfig& config, DivisionType division, GameType gameType,
                        DivisionType highestEligible);
int measuresOf(int holes);  // a tournament brings its points once for each nine holes, or a part of them

}
