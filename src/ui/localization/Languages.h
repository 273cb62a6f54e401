#pragma once
#include <string>
#include <vector>

#include "core/text/NumberExtensions.h"

namespace Game {

// The languages of the game, under the names that devices give them.
enum class SystemLanguage {
    English,
    French,
    Italian,
    German,
    Spanish,
    Portuguese,
    ChineseSimplified,
    ChineseTraditional,
    Japanese,
    Turkish,
    Unknown
};

struct Language {
    SystemLanguage system;
    std::string code;  // of its files: "br" for Portuguese, as Brazil writes it
    NumberStyle numbers;
    NumberHabits habits{};
};
const std::vector<Language>& allLanguages();

// The one that the device is set to, by the code of its files; English if the game does not have it.
std::string languageOfDevice();

}
