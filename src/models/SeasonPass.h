#pragma once
#include "models/FeatureRecords.h"
#include "models/User.h"

namespace Game {

// Whether the player has bought the pass of the season that runs.
inline bool hasSeasonPass(const User& user) {
    return user.rewardSeason && std::as_const(*user.rewardSeason)["activeEntry"]["boughtSeasonPass"].asBool();
}

}
