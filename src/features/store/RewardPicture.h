#pragma once
#include "features/store/RewardUtil.h"

namespace Game {

class WebImage;

// Shows one kind of thing in a reward, and returns how many of it there are. A bag of cards counts as one.
std::int64_t showRewardPicture(WebImage& picture, const IReward& reward);

}
