#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/world/World.h"

namespace Game {

// {name} in a text is replaced by the value under that name.
using Replacements = std::vector<std::pair<std::string, std::string>>;

// Where texts come from; the localization manager puts itself here. Without it a text is its own key, "file.key".
struct Translation {
    std::function<std::string(std::string_view file, std::string_view key, const Replacements&)> translate;
    std::string language = "en";
};

inline std::string translate(std::string_view file, std::string_view key, const Replacements& replacements = {}) {
    auto& translation = engine::World::current().part<Translation>().translate;
    return translation ? translation(file, key, replacements) : std::string(file) + "." + std::string(key);
}

// In capitals, as the player's language has them: Turkish keeps the dot of its i.
std::string inCapitals(std::string_view text);
std::string markedAsCapitals(const std::string& text);  // the same for a text with marks

// A text of the server in the player's language: it is either plain, or a JSON object of texts by language.
std::string localizedText(const std::string& text);

}
