#pragma once
#include "features/battles/windows/BattleWindows.h"

namespace Game {

// Opens the pages at the end of a battle, from wherever the player is in it. Both the mode and the button on the
// results call this: the first call does it, a second one changes nothing.
void openBattleEndFlow(const BattleEventEndFlowLoadData& data);

// Says that the battle was called off. `then` is called when the player has read it.
void showEventCancelled(std::function<void()> then);

}
