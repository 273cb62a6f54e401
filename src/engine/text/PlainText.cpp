/*
 * Writes numbers and printf-style values as text, compares words without regard to the case of A
 * to Z, and converts between UTF-8 and single characters. Encoding goes letter by letter through
 * appendUtf8. Decoding does not fail on bad bytes: it puts U+FFFD in their place and reads on.
 */
#include "engine/text/PlainText.h"

#include <cstdarg>
#include <cstdio>

namespace engine {

namespace {

template <class N>
std::string shortest(N number) {
    // The longest text of a double has 24 characters, such as -2.2250738585072014e-308, so 40 are
    // enough. to_chars writes no closing zero; its ptr marks the end.
    char text[40];
    return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

}

std::string formatted(const char* format, ...) {
    std::va_list values, again;
    va_start(values, format);
    // Measuring uses up the first list, so writing needs a copy taken before it.
    va_copy(again, values);
    std::string text(std::size_t(std::vsnprintf(nullptr, 0, format, values)), '\0');
    std::vsnprintf(text.data(), text.size() + 1, format, again);
    va_end(again);
    va_end(values);
    return text;
}

std::string numberText(float number) { return shortest(number); }
std::string numberText(double number) { return shortest(number); }

std::string inLowerCase(std::string_view text) {
    std::string result(text);
    for (char& letter : result) letter = inLowerCase(letter);
    return result;
}

bool isSameWord(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, [](char x, char y) { return inLowerCase(x) == inLowerCase(y); });
}

void appendUtf8(std::string& out, char32_t letter) {
    if (letter < 0x80)
        out += char(letter);
    else if (letter < 0x800)
        out += {char(0xC0 | letter >> 6), char(0x80 | (letter & 0x3F))};
    else if (letter < 0x10000)
        out += {char(0xE0 | letter >> 12), char(0x80 | (letter >> 6 & 0x3F)), char(0x80 | (letter & 0x3F))};
    else
        out += {char(0xF0 | letter >> 18), char(0x80 | (letter >> 12 & 0x3F)), char(0x80 | (letter >> 6 & 0x3F)),
                char(0x80 | (letter & 0x3F))};
}

std::string encodeUtf8(std::u32string_view text) {
    std::string out;
    for (char32_t letter : text) appendUtf8(out, letter);
    return out;
}

std::u32string decodeUtf8(std::string_view text) {
    std::u32string out;
    out.reserve(text.size());
    for (std::size_t i = 0; i < text.size();) {
        auto first = std::uint8_t(text[i++]);
        // Says how many bytes should follow: 0xE2 asks for 2, while a stray 0x80 or a needlessly
        // long 0xC0 gives -1 and becomes U+FFFD at once.
        int more = first < 0x80 ? 0 : first < 0xC2 ? -1 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : first < 0xF5 ? 3 : -1;
        char32_t letter = more < 0 ? 0xFFFD : more == 0 ? first : first & (0x3F >> more);
        char32_t least = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0;
        for (; more > 0; --more) {
            // A byte that does not continue the character stays unread and starts the next one: E2
            // 82 41 gives U+FFFD and then A.
            if (i >= text.size() || (std::uint8_t(text[i]) & 0xC0) != 0x80) break;
            letter = letter << 6 | (std::uint8_t(text[i++]) & 0x3F);
        }
        bool isDamaged = more > 0 || letter < least || letter > 0x10FFFF || (letter >= 0xD800 && letter < 0xE000);
        out += isDamaged ? char32_t(0xFFFD) : letter;
    }
    return out;
}

}
