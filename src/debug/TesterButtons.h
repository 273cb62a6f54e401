#pragma once
#include "debug/DebugButtons.h"

// The groups of buttons that the testers' menu has itself, beside those of features.
namespace Game {

void addAccountButtons(DebugButtons& testers);  // also for data that several features share
void addWalletButtons(DebugButtons& testers);   // to give or set what the player owns
void addRoundButtons(DebugButtons& testers);    // shown while a round is played
// Under the heading of the round: what films it, and what is drawn.
void addPictureButtons(DebugButtons& testers, const std::string& heading, const std::function<bool()>& isWanted);
void addHoleButtons(DebugButtons& testers);  // for going to any hole

}
