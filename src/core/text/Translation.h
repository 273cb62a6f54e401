#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/world/World.h"

namespace Game {

// Values for a text: {name} is replaced by the value under that name.
using Replacements = std::vector<std::pair<std::string, std::string>>;

// Gives the game its texts. The localization manager puts its function here. Without it a text is shown as its key,
// "file.key".
struct Translation {
    std::function<std::string(std::string_view file, std::string_view key, const Replacements&)> translate;
    std::string language = "en";
};

std::string translate(std::string_view file, std::string_view key, const Replacements& replacements = {});

// Writes a text in capitals by the rules of the player's language: Turkish keeps the dot on its i.
std::string inCapitals(std::string_view text);
std::string markedAsCapitals(const std::string& text);  // the same for a text that contains marks

// Gives a text from the server in the player's language. It is either plain, or a JSON object with a text for each
// language.
std::string localizedText(const std::string& text);

}
