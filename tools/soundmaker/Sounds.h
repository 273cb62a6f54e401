#pragma once
#include "Synth.h"

namespace Game::soundmaker {

// Every sound of the game by its name below sounds/.
const std::vector<std::pair<std::string, Sound (*)()>>& allSounds();

}
