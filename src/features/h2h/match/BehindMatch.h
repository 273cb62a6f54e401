#pragma once
#include "features/h2h/H2HMatchSession.h"

// Leads the player from the results of a match to the next one, or back to the menus. The mode ends with the first step
// to another screen, so what follows that step is bound to the FlowManager instead.
namespace Game {

void goToRematch(const H2HMatchSession& match, const std::string& rematchId);
void goToMenusBehind(const H2HMatchSession& match);

}
