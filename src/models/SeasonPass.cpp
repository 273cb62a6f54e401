#include "models/SeasonPass.h"

#include "models/FeatureRecords.h"

namespace Game {

bool hasSeasonPass(const User& user) {
    return user.rewardSeason && std::as_const(*user.rewardSeason)["activeEntry"]["boughtSeasonPass"].asBool();
}

}
