#pragma once
#include <string>

namespace Game {

class WebImage;

// The sign of a league's division, from 1, and its name; empty for one that is not in the game data.
void showDivision(WebImage& picture, int divisionId);
std::string divisionNameOf(int divisionId);

}
