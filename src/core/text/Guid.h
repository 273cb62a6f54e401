#pragma once
#include <string>

namespace Game {

// Random and never seen before: 32 lowercase hexadecimal digits as 8-4-4-4-12. From the system's source of randomness,
// so that two runs of the game never share one.
std::string newGuid();

// 128 random bits as 32 hexadecimal digits, from the same source: what proves who somebody is.
std::string newSecret();
}
