/*
 * Gives the player the bag for signing in with Facebook. It leaves at once when the stage is
 * already reached or another network is active. Otherwise it prepares the window from the cached
 * game data and lets BagOpening fetch the grant.
 */
#include "features/social/service/SocialRewards.h"

#include "account/AuthServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/progression/FtueServiceApi.h"
#include "features/store/BagOpening.h"
#include "features/store/RewardIds.h"
#include "models/GameDataServiceApi.h"

namespace Game {

Promise<> processSocialRewards() {
    auto& ftue = getService<FtueServiceApi>();
    if (ftue.hasStage(FtueServiceApi::FB_INCENTIVE_GRANT) ||
        getService<AuthServiceApi>().getActiveNetworkId() != SNID::FACEBOOK)
        return Promise<>::resolved();
    OpenMysteryRewardsLoadData window{.locationOpened = "boot", .rewardSource = "fbIncentive"};
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* promised = gameData ? gameData->rewards.get(FtueServiceApi::fbIncentiveRewardId) : nullptr;
    // Without cached data, or a club pack in the reward, the window keeps its default bag type.
    if (promised && !promised->clubPackIds.empty())
        window.mysteryBagType = getBagTypeFromRewardId(promised->clubPackIds.front());
    const auto opening = std::make_shared<BagOpening>();
    return opening
        ->open("SOCIAL_REWARD_LOCK", window,
               [&ftue] {
                   return ftue.updateStageAndGetGrant(FtueServiceApi::FB_INCENTIVE_GRANT)
                       .then(detached([](const std::optional<RewardedItem>& grant) {
                           // The opening takes a list, so no grant becomes an empty one.
                           return grant ? std::vector{*grant} : std::vector<RewardedItem>();
                       }));
               })
        .then(detached([opening](bool) {}));
}

}
