#pragma once
#include "Synth.h"

namespace Game::soundmaker {

// By their names below sounds/.
using SoundList = std::vector<std::pair<std::string, Sound (*)()>>;

const SoundList& sounds();  // the ball, the interface, the menu's music
const SoundList& cues();    // play, results, clubhouse, shore
}
