#include "account/PlayerName.h"

#include "engine/text/Letters.h"
#include "engine/text/PlainText.h"

namespace Game::PlayerName {

static bool isBlank(char32_t c) { return c == ' ' || c == 0xA0 || c == 0x3000; }

// For one letter: Vietnamese has up to two accents, and scripts that stack their marks have up to four.
static constexpr int mostAccents = 2, mostMarks = 4;

bool hasOnlyAllowedCharacters(std::string_view name) {
    int accents = 0, marks = mostMarks;  // a name cannot begin with a mark
    for (char32_t c : engine::decodeUtf8(name)) {
        const bool isLetter = engine::isLetter(c) && !engine::isInvisible(c);
        if (!isLetter && !(c >= '0' && c <= '9') && !isBlank(c) && c != '_' && c != '\'' && c != '-') return false;
        accents = engine::isAccent(c) ? accents + 1 : 0;
        marks = engine::isMark(c) ? marks + 1 : isLetter ? 0 : mostMarks;  // marks may only follow letters
        if (accents > mostAccents || (engine::isMark(c) && marks > mostMarks)) return false;
    }
    return true;
}

}
