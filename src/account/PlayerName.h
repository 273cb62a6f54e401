#pragma once
#include <string>
#include <string_view>

// The rules for players' names. The text field and the server use the same ones.
namespace Game::PlayerName {

inline constexpr int shortest = 3, longest = 20;  // in UTF-16 units, without blanks at the ends

// Letters of every script, digits, blanks, _ ' and -
bool hasOnlyAllowedCharacters(std::string_view name);

}
