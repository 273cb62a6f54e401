#pragma once
#include <string>

namespace Game {

// What a new player is called from the start, in place of a name that the server has made up:
// `world.part<FirstName>()`. The program takes it from its command line.
struct FirstName {
    std::string name;
};

}
