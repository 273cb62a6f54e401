#pragma once
#include <string>

namespace Game {

// With which this build signs in where it tells what players do: `world.part<CollectorKeys>()`, changed before start-up
// if at all. Never logged.
struct CollectorKeys {
    std::string product = "5d0c1f7e92ab4a63b8e4c7f019d2a6be";  // 32 hexadecimal digits
};

}
