#pragma once
#include "engine/time/Time.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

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

// Writes "25%" in the way of the player's language. Some languages have a narrow space before the sign, at which the
// line must not break.
std::string inPercent(std::string number);

// Adds to "Missions, Leagues" what comes next, with the comma of the player's language.
inline void addToList(std::string& list, const std::string& next) {
    list = list.empty() ? next : translate("common", "name-and-next", {{"first", list}, {"next", next}});
}

// Writes a day in the way of the player's language: "3/7/2026", "7.3.2026", "2026/3/7". The day is taken in the
// player's time zone.
std::string shortDate(Instant when);
std::string shortDate(LocalDate date);

}
