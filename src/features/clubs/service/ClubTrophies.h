#pragma once
#include "features/clubs/GuildInfo.h"

// How far clubs have come in the last stages of a season, in which trophies are won.
namespace Game {

std::optional<int> lastRank(const GuildInfo::CohortData& cohort);  // in the finals, or else in the playoffs
bool hasTrophy(const GuildInfo::CohortData& cohort);
int countTrophies(const Map<std::string, GuildInfo::GuildSeasonInstance>& seasons);

}
