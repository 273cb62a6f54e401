#pragma once
#include "features/battles/windows/BattleWindows.h"

namespace Game {

// The end of a battle for the player, from wherever he is in it. Both the mode and the button of the results lead
// there: the first one does, the other one changes nothing.
void openBattleEndFlow(const BattleEventEndFlowLoadData& data);

// The battle was called off. `then` follows when he has read it.
void showEventCancelled(std::function<void()> then);

}
