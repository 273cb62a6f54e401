#pragma once
#include <string_view>

namespace engine {

// Whether a line may end between two neighbouring characters: at spaces and hyphens, and between the characters of
// scripts without spaces, where punctuation stays with its word.
bool mayBreakBetween(char32_t before, char32_t after);
bool isLineSpace(char32_t character);  // takes no room at the end of a line

}
