#pragma once
#include <string>

namespace Game {

// Where players reach the people behind the game: `world.part<SupportSettings>()`.
struct SupportSettings {
    std::string mailAddress = "help@firstlight.example";
    std::string sitePage = "https://firstlight.example/";  // used unless the game data names another one
};

}
