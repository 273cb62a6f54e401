#pragma once
#include "Synth.h"

namespace Game::soundmaker {

// By their names below sounds/.
using SoundList = std::vector<std::pair<std::string, Sound (*)()>>;
// Each is made three times: "ball/putt", "ball/putt-2", "ball/putt-3".
using TakeList = std::vector<std::pair<std::string, Sound (*)(Take&)>>;
inline constexpr int takes = 3;

const TakeList& ball();
const SoundList& sounds();  // the interface, nature, the menu's music
const SoundList& cues();    // play, results, clubhouse, shore
}
