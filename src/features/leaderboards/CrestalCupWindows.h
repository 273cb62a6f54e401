#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/store/OpenMysteryRewards.h"
#include "models/GameDataVocabulary.h"
#include "models/RewardGrants.h"
#include "ui/views/ViewData.h"
#include "ui/views/Window.h"

namespace Game {

struct CrestalCupScreenLoadData {
    std::string userId;  // whose cups are shown
    CrestalCupType startOnView = CrestalCupType::OVERALL;
};
inline constexpr Window<CrestalCupScreenLoadData> crestalCupTrophyScreen{
    "Blueprints/Screens/CrestalCup/ZCTrophyRoomScreen", LayerType::Screen};

// Once a tournament or a battle that counts for the cup has paid.
struct CrestalCupStandingsLoadData : AwaitedLoadData {
    CrestalCupType crestalCupStandingType = CrestalCupType::NONE;
    std::shared_ptr<const CrestalCupUserData> crestalCupUserData;
    std::shared_ptr<const RewardGrant> rewardGranted;  // its `crestalCupStats` say what it has brought
    LeaderboardTrackingInfo addedInLeague{};
};
inline constexpr Window<CrestalCupStandingsLoadData> crestalCupStandingsModal{
    "Blueprints/Screens/CrestalCup/ZCPostEventScreen"};

// Whether a grant has brought something in the running cup.
bool hasCupResult(const std::shared_ptr<const RewardGrant>& grant);
// Opens that window for what a grant has brought in the running cup, over whatever is there. It also tells what the
// same result has changed in the player's league. Resolves when it has closed, or at once when the grant has brought
// nothing in the cup.
Promise<> showCupResult(const std::shared_ptr<const RewardGrant>& grant,
                        const LeaderboardTrackingInfo& addedInLeague = {});

// When the cup is over.
struct CrestalCupEndingLoadData : AwaitedLoadData {
    std::vector<std::shared_ptr<CrestalCupRewardGrant>> grants;      // one for each part of the cup that has paid
    std::function<Promise<OpenMysteryRewardsLoadData>()> collect{};  // what they have won, once the page shows
};
inline constexpr Window<CrestalCupEndingLoadData> crestalCupEndingModal{
    "Blueprints/Screens/CrestalCup/ZCEndEventScreen"};

}
