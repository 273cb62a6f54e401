#pragma once
#include <charconv>

namespace engine {

// Texts for files, peers and logs: numbers and words look the same in whatever language the player reads.
std::string formatted(const char* format, ...) __attribute__((format(printf, 1, 2)));

// The shortest text that reads back as this very number.
std::string numberText(float number);
std::string numberText(double number);

// The number that the whole text says; none for "", "12px" or " 3". A base is for whole numbers only.
template <class N>
std::optional<N> readNumber(std::string_view text, auto... base) {
    N number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// Letters beyond A to Z stay as they are.
constexpr char inLowerCase(char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + ('a' - 'A')) : letter; }
std::string inLowerCase(std::string_view text);
bool isSameWord(std::string_view a, std::string_view b);  // "Green" and "green"

// The length of the UTF-8 character that begins here, or 0 when it is none. Surrogates and longer forms than needed are
// none.
inline int characterLength(const char* at, const char* end) {
    auto byte = [at](int i) { return static_cast<unsigned char>(at[i]); };
    auto follows = [&](int count) {
        if (end - at <= count) return false;
        for (int i = 1; i <= count; ++i)
            if ((byte(i) & 0xc0) != 0x80) return false;
        return true;
    };
    unsigned char first = byte(0);
    if (first < 0x80) return 1;
    if (first >= 0xc2 && first < 0xe0) return follows(1) ? 2 : 0;
    if (first >= 0xe0 && first < 0xf0)
        return follows(2) && (first != 0xe0 || byte(1) >= 0xa0) && (first != 0xed || byte(1) < 0xa0) ? 3 : 0;
    if (first >= 0xf0 && first < 0xf5)
        return follows(3) && (first != 0xf0 || byte(1) >= 0x90) && (first != 0xf4 || byte(1) < 0x90) ? 4 : 0;
    return 0;
}

void appendUtf8(std::string& out, char32_t letter);
std::string encodeUtf8(std::u32string_view text);
std::u32string decodeUtf8(std::string_view text);  // damaged bytes become U+FFFD

std::string toBase64(std::string_view bytes);
std::string fromBase64(std::string_view text);  // throws std::runtime_error if the text is no base64

}
