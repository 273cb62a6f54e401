#pragma once
#include "debug/DebugButtons.h"

// What the testers' menu has beside the buttons that features bring.
namespace Game {

void addAccountButtons(DebugButtons& testers);  // and those for what several features keep of the player
void addWalletButtons(DebugButtons& testers);   // to give or set what he owns
void addRoundButtons(DebugButtons& testers);    // while one is played
void addHoleButtons(DebugButtons& testers);     // the ways to any hole

}
