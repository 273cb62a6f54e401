#pragma once

namespace Game {

// A new random id: 32 lowercase hexadecimal digits, grouped as 8-4-4-4-12. It comes from the system's source of
// randomness, so that two runs of the game never get the same one.
std::string newGuid();

// 128 random bits as 32 hexadecimal digits, from the same source. It serves as a proof of identity.
std::string newSecret();
}
