#pragma once
#include "ui/views/UIView.h"

namespace Game {

// Tells what the latest step of the school has opened, once in each run of the game until its reward is collected. It
// does so at home among the results, and between two matches, since some play on for hours without coming home. Whoever
// asks for a rematch hears it as they leave the results: see RematchOffer.
namespace SchoolNews {

std::vector<std::string> waiting();
Promise<> tell(UIView& screen);
void followMatches();  // from the start of the menus on

}

}
