#pragma once
#include "models/Rewards.h"

namespace Game {

// Whether everything in it is counted in the head of the screens (coins, gems and points), so that no
// window has to show it.
bool isForWallet(const RewardedItem& won);

// For such things, which the player has already got: coins and gems fly from the middle of the screen to where they are
// counted, at once or on the next screen that counts them. Points have no place there; a short notice tells them.
void flyToWallet(const RewardedItem& won);

}
