/*
 * Finds what a match on a tour is worth to a club from the configuration of the club season. The
 * two public functions differ in where they get that configuration and the highest tour; worthOf
 * does the rest. A failure on the way ends as an empty value, like a tour without points.
 */
#include "features/h2h/search/ClubPointsOfTour.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/h2h/H2HServiceApi.h"
#include "models/User.h"

namespace Game {

static Promise<ClubPointsOfTour> worthOf(const Promise<GuildServiceApi::SeasonConfig>& season, int tour,
                                         int highestTour) {
    return season
        .then(detached([tour, highestTour](const GuildServiceApi::SeasonConfig& config) -> ClubPointsOfTour {
            const auto* worth = config->pointsConfig.h2hPoints.get(tour);
            // With maxH2HToursOver at 2, a highest tour of 5 still brings points on tour 3 (5 - 3
            // = 2), but none on tour 2.
            return worth && highestTour - tour <= config->maxH2HToursOver ? ClubPointsOfTour(*worth) : std::nullopt;
        }))
        .catchError([](const Failure&) { return ClubPointsOfTour(); });
}

Promise<ClubPointsOfTour> clubPointsOfTour(int tour) {
    auto& clubs = getService<GuildServiceApi>();
    if (!clubs.isUserInGuild()) return Promise<ClubPointsOfTour>::resolved(std::nullopt);
    return worthOf(clubs.getGuildSeasonConfigWithGuildId(player().guildUserData->activeGuild), tour,
                   getService<H2HServiceApi>().getMaxTourUnlocked());
}

Promise<ClubPointsOfTour> clubPointsOfTour(int tour, int othersHighestTour) {
    auto* clubs = &getService<GuildServiceApi>();
    const auto season = clubs->getGuildSeasonId().then(
        detached([clubs](const std::string& id) { return clubs->getGuildSeasonConfigWithGuildSeasonId(id); }));
    return worthOf(season, tour, othersHighestTour);
}

}
