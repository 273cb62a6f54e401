#pragma once
#include "features/h2h/H2HMatchSession.h"
#include "ui/views/Window.h"

namespace Game {

// Whether the player gives up. The question says what that costs.
engine::Promise<bool> askToForfeit(const H2HMatchSession& match, LayerType layer);

// These lead from the results of a match to the next one, or back to the menus. The mode ends with the first step to
// another screen, so what follows that step is bound to the FlowManager instead.
void goToRematch(const H2HMatchSession& match, const std::string& rematchId);
void goToMenusBehind(const H2HMatchSession& match);

}
