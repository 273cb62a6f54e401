#pragma once
#include <string>
#include <string_view>

// What players may call themselves. The field that is typed into and the server hold the same rules.
namespace Game::PlayerName {

inline constexpr int shortest = 3, longest = 20;  // UTF-16 units, without the blanks around it

// Letters of every script, digits, blanks, _ ' and -
bool hasOnlyAllowedCharacters(std::string_view name);
std::string trimmed(std::string_view name);

}
