#pragma once
#include <cstddef>
#include <string_view>

namespace Game {

// The most bytes that an honest client needs for the parameters of this command, or for this message.
std::size_t mostBytesOf(std::string_view name);

}
