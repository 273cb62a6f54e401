#pragma once
#include <string>

namespace Game {

// Puts the typeface of the player's language first for characters that the game's own typefaces lack. Japanese and
// Chinese share characters, but each draws them in its own way.
class FontLocalizationSupport {
public:
    // `cleanupScene`: also sets the texts anew that are on the screen.
    void setFontFallbacksToLanguage(const std::string& language, bool cleanupScene);
    void resetDefaultFontFallbacks() { setFontFallbacksToLanguage({}, false); }
};

}
