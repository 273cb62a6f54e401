#pragma once
#include "features/h2h/H2HMatchSession.h"

// Where players go from the results of a match. The mode ends with the first step to another screen: what follows hangs
// on the flow.
namespace Game {

void goToRematch(const H2HMatchSession& match, const std::string& rematchId);
void goToMenusBehind(const H2HMatchSession& match);

}
