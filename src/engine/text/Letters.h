#pragma once
#include <cstddef>
#include <string_view>

// What a reader takes for one letter may be several characters: one with its accents, a flag, a family.
namespace engine {

bool isLetter(char32_t character);  // of any script, with the marks that belong to letters; no digit, no sign

bool letterBeginsAt(std::u32string_view text, std::size_t at);  // true at both ends of the text
std::size_t letterBefore(std::u32string_view text, std::size_t at);  // where that one begins; 0 at the start
std::size_t letterAfter(std::u32string_view text, std::size_t at);   // where it ends

}
