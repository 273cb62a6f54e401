#pragma once
#include "models/RewardGrants.h"

namespace Game {

// What the modal at BlueprintPaths::OpenMysteryRewardsModal opens with: the one way in which bags are opened. It closes
// itself; who goes on afterwards listens for it to have left its layer.
struct OpenMysteryRewardsLoadData {
    std::optional<BagType> mysteryBagType;  // bronze without one
    std::string storeItemType;              // "pinPack" and "specialPinPack" show a bag of pins
    // Bags that are claimed one by one while he looks (MysteryBoxRewardGrant); in place of the next.
    std::vector<std::shared_ptr<RewardGrant>> rewardGrants;
    std::vector<RewardedItem> rewardedItems;                          // what the player has got already
    std::optional<std::set<std::string>> previousUserClubAndBallIds;  // all others are shown as new
    std::string locationOpened, rewardSource;                         // for analytics
    std::string bagImageUrl;                                          // empty for the built-in picture
};

}
