#pragma once
#include "models/RewardGrants.h"
#include "ui/views/Window.h"

namespace Game {

// All bags are opened in this modal. It closes itself; to go on afterwards, listen for it to leave its layer.
struct OpenMysteryRewardsLoadData {
    std::optional<BagType> mysteryBagType;  // none: bronze
    std::string storeItemType;              // "pinPack" and "specialPinPack" show a bag of pins
    // Bags that are claimed one by one while the player looks (MysteryBoxRewardGrant). Used instead of `rewardedItems`.
    std::vector<std::shared_ptr<RewardGrant>> rewardGrants;
    std::vector<RewardedItem> rewardedItems;  // what the player has got already
    // Whatever is not among these is shown as new.
    std::optional<std::set<std::string>> previousUserClubAndBallIds;
    std::string locationOpened, rewardSource;  // for analytics
    std::string bagImageUrl;                   // empty for the built-in picture
    // Known once the bag is claimed, which is before the window opens. While the bag is closed, it says how many cards
    // are in it.
    std::shared_ptr<const BagReward> bagReward;
};
inline constexpr Window<OpenMysteryRewardsLoadData> openMysteryRewardsModal{
    "Blueprints/Modals/OpenRewards/OpenMysteryRewardsModal"};

}
