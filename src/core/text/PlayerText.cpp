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

std::string withoutBlanksAround(std::string_view text) {
    constexpr std::u32string_view blanks = U" \t\r\n\u00A0\u3000";
    const std::u32string all = engine::decodeUtf8(text);
    const auto begin = all.find_first_not_of(blanks);
    if (begin == all.npos) return "";
    return engine::encodeUtf8(all.substr(begin, all.find_last_not_of(blanks) + 1 - begin));
}

}
