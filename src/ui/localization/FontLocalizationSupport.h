#pragma once
#include <string>

namespace Game {

// Japanese and Chinese share characters that each of them draws in a way of its own. This puts the language's typeface
// first where the game's typefaces lack a character.
class FontLocalizationSupport {
public:
    // `cleanupScene`: texts that stand on the screen are set anew.
    void setFontFallbacksToLanguage(const std::string& language, bool cleanupScene);
    void resetDefaultFontFallbacks() { setFontFallbacksToLanguage({}, false); }
};

}
