#pragma once
#include "features/leaderboards/CrestalCupUserData.h"
#include "models/RewardGrants.h"
#include "ui/views/AwaitedLoadData.h"

namespace Game {

// What BlueprintPaths::CrestalCupStandingsModal opens with, once a tournament or a battle that counts for the cup has
// paid.
struct CrestalCupStandingsLoadData : AwaitedLoadData {
    CrestalCupType crestalCupStandingType = CrestalCupType::NONE;
    std::shared_ptr<const CrestalCupUserData> crestalCupUserData;
    std::shared_ptr<const RewardGrant> rewardGranted;  // its `crestalCupStats` say what it has brought
};

// BlueprintPaths::CrestalCupEndingModal: one part of a cup that is over.
struct CrestalCupEndingLoadData : AwaitedLoadData {
    CrestalCupType crestalCupEndingType = CrestalCupType::NONE;
    std::shared_ptr<const RewardGrant> rewardGranted;  // of that part; its cup is shown
};

}
