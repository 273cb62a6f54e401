#pragma once
#include "features/tournaments/TournamentUserData.h"
#include "models/DivisionOf.h"
#include "models/TournamentConfig.h"

namespace Game {

// The division that somebody plays in. Without an entry, or in a division that the tournament lacks, it is the first
// one; none when there are no divisions.
inline DivisionOf<TournamentConfigItem> playersDivision(const std::shared_ptr<const TournamentConfigItem>& config,
                                                        const std::optional<DivisionType>& type) {
    if (!config || config->divisions.empty()) return {};
    if (type)
        if (const DivisionOf<TournamentConfigItem> own{config, *type}) return own;
    return {config, config->divisions.front().divisionType};
}
inline DivisionOf<TournamentConfigItem> playersDivision(const std::shared_ptr<const TournamentConfigItem>& config,
                                                        const std::optional<TournamentEntry>& entry) {
    return playersDivision(config, entry ? std::optional(entry->division) : std::nullopt);
}

}
