#pragma once
#include <string>

namespace Game {

class WebImage;

// The sign and the name of a league's division, by its id from 1. Both are empty when the game data does not list it.
void showDivision(WebImage& picture, int divisionId);
std::string divisionNameOf(int divisionId);

}
