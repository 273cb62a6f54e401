/*
 * Tells whether the user holds a season pass, and answers false if the season or its active entry
 * is missing.
 */
#include "models/SeasonPass.h"

#include "models/FeatureRecords.h"

namespace Game {

bool hasSeasonPass(const User& user) {
    return user.rewardSeason && user.rewardSeason->activeEntry && user.rewardSeason->activeEntry->boughtSeasonPass;
}

}
