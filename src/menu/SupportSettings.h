#pragma once
#include <string>

namespace Game {

// Where players find people behind the game: `world.part<SupportSettings>()`.
struct SupportSettings {
    std::string mailAddress = "help@firstlight.example";
    std::string sitePage = "https://firstlight.example/";  // unless the game data names another
};

}
