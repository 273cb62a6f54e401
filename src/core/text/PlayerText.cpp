#include "core/text/PlayerText.h"

#include "engine/text/Letters.h"
#include "engine/text/Utf8.h"

namespace Game {

static constexpr int mostAccents = 2;  // on one letter; more would cover the lines above and below

static bool breaksLines(char32_t c) { return c < ' ' || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029; }

std::string oneLine(std::string_view text, int longest) {
    std::u32string line;
    int accents = 0;
    bool isAnythingSeen = false;
    for (char32_t c : engine::decodeUtf8(text)) {
        if (breaksLines(c)) c = ' ';
        accents = engine::isAccent(c) ? accents + 1 : 0;
        if (engine::turnsDirection(c) || accents > mostAccents) continue;
        isAnythingSeen |= !engine::isInvisible(c);
        line += c;
    }
    return isAnythingSeen ? firstUnits(engine::encodeUtf8(line), longest) : "";
}

std::string withoutBlanksAround(const std::string& text) {
    const auto begin = text.find_first_not_of(' ');
    return begin == text.npos ? "" : text.substr(begin, text.find_last_not_of(' ') + 1 - begin);
}

}
