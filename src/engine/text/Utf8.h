#pragma once
#include <string>
#include <string_view>

namespace engine {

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

}
