#pragma once
#include "core/text/NameUtil.h"

namespace Game {

// What somebody has typed, as everybody reads it: one line, at most so many units long. Server and client both see to
// it: a line may come from elsewhere.
inline std::string oneLine(std::string text, int longest) {
    for (std::string_view separator : {"\u0085", "\u2028", "\u2029"})  // these break lines, too
        for (auto at = text.find(separator); at != text.npos; at = text.find(separator, at))
            text.replace(at, separator.size(), " ");
    for (char& letter : text)
        if (std::uint8_t(letter) < ' ' || letter == 0x7f) letter = ' ';
    return firstUnits(text, longest);
}
inline std::string withoutBlanksAround(const std::string& text) {
    const auto begin = text.find_first_not_of(' ');
    return begin == text.npos ? "" : text.substr(begin, text.find_last_not_of(' ') + 1 - begin);
}

}
