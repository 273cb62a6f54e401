/*
 * Judges clubs by the ranks in their cohort data, where a missing stage or cohort means no rank
 * and no trophy.
 */
#include "features/clubs/service/ClubTrophies.h"

namespace Game {

std::optional<int> lastRank(const GuildInfo::CohortData& cohort) {
    for (const auto stage : {GuildSeasonStage::FINALS, GuildSeasonStage::PLAYOFFS})
        if (const int* rank = cohort.stageRanks.get(stage)) return *rank;
    return std::nullopt;
}

bool hasTrophy(const GuildInfo::CohortData& cohort) {
    const int* rank = cohort.stageRanks.get(GuildSeasonStage::FINALS);
    // With a maxTrophyRank of 3, rank 3 still wins and rank 4 does not.
    return rank && *rank <= cohort.maxTrophyRank;
}

int countTrophies(const Map<std::string, GuildInfo::GuildSeasonInstance>& seasons) {
    return int(std::ranges::count_if(seasons, [](auto& each) {
        const auto& cohort = each.second.cohortData;
        return cohort && hasTrophy(*cohort);
    }));
}

}
