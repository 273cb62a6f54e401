#pragma once
#include "models/Rewards.h"

namespace Game {

// Whether the head of the screens counts all of it, so that no window need show it: coins, gems and points.
bool isForWallet(const RewardedItem& won);

// Such things, which the player has got already, fly from the middle of the screen to where they are counted: at once,
// or on the next screen that counts them. Points, which have no place there, are told in a line.
void flyToWallet(const RewardedItem& won);

}
