#pragma once
#include <cstddef>
#include <string_view>

namespace Game {

// Of a picture that a player uploads, in bytes: 256 points in each direction, as badly compressed as can be.
constexpr std::size_t largestPicture = 4 * 256 * 256 + 4096;

// The most bytes that an honest client needs for the parameters of this command, or for this message.
std::size_t mostBytesOf(std::string_view name);

}
