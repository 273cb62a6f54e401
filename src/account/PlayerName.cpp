#include "account/PlayerName.h"

#include <algorithm>

#include "engine/text/Letters.h"
#include "engine/text/Utf8.h"

namespace Game::PlayerName {

static bool isBlank(char32_t c) { return c == ' ' || c == 0xA0 || c == 0x3000; }

bool hasOnlyAllowedCharacters(std::string_view name) {
    return std::ranges::all_of(engine::decodeUtf8(name), [](char32_t c) {
        return engine::isLetter(c) || (c >= '0' && c <= '9') || isBlank(c) || c == '_' || c == '\'' || c == '-';
    });
}

std::string trimmed(std::string_view name) {
    std::u32string text = engine::decodeUtf8(name);
    text.erase(std::ranges::find_if_not(text.rbegin(), text.rend(), isBlank).base(), text.end());
    text.erase(text.begin(), std::ranges::find_if_not(text, isBlank));
    return engine::encodeUtf8(text);
}

}
