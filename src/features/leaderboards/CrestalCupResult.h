#pragma once
#include "engine/async/Promise.h"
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

// Whether a grant has brought something in the running cup.
bool hasCupResult(const std::shared_ptr<const RewardGrant>& grant);
// Opens that window for what a grant has brought in the running cup, over whatever is there. Resolves when it has
// closed, or at once when the grant has brought nothing there.
Promise<> showCupResult(const std::shared_ptr<const RewardGrant>& grant);

// What BlueprintPaths::CrestalCupEndingModal opens with: one part of a cup that is over.
struct CrestalCupEndingLoadData : AwaitedLoadData {
    CrestalCupType crestalCupEndingType = CrestalCupType::NONE;
    std::shared_ptr<const RewardGrant> rewardGranted;  // of that part; its cup is shown
};

}
