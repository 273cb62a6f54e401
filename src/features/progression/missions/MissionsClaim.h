#pragma once
#include "features/progression/RewardSeasonUserData.h"
#include "features/store/BagOpening.h"

namespace Game {

struct MissionsItemData;
struct SeasonRewardsItemData;

// What a tap on the screen of missions claims. MissionsScreenController::claim carries it out.
struct MissionsClaim {
    std::string lockKey;                // blocks touches until the server has answered
    OpenMysteryRewardsLoadData window;  // that shows what it has brought
    std::function<Promise<BagOpening::Rewards>()> ask;
};

MissionsClaim claimOf(const MissionsItemData& row);  // a task, or the chest of pins
MissionsClaim claimOf(const SeasonRewardsItemData& row, SeasonReward which);
MissionsClaim claimOfAll(const RewardSeasonUserData::Entry& season);  // whatever this player can claim in it

}
