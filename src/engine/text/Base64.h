#pragma once
#include <string>
#include <string_view>

namespace engine {

std::string toBase64(std::string_view bytes);
std::string fromBase64(std::string_view text);  // throws std::runtime_error if the text is no base64

}
