#pragma once
#include <cstddef>
#include <string_view>

namespace Game {

// Bytes that an honest client needs at most for the parameters of this command, or for this message.
std::size_t mostBytesOf(std::string_view name);

}
