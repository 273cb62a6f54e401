#pragma once
#include <string>
#include <vector>

namespace Game {

struct GlobalGameData;

// The assets of the balls that do not come with the game, in the order in which players get to know them.
std::vector<std::string> ballAssets(const GlobalGameData& gameData);

}
