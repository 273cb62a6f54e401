#include "core/text/Guid.h"

#include "engine/random/Random.h"
#include "engine/text/PlainText.h"

namespace Game {

static std::array<std::uint32_t, 4> randomWords() {
    std::array<std::uint32_t, 4> words;
    engine::fillWithSystemRandom(words);
    return words;
}

std::string newSecret() {
    std::string text;
    for (std::uint32_t word : randomWords()) text += engine::formatted("%08x", word);
    return text;
}

// Drawn in advance, since a call of the system takes longer than all else that an id needs.
static std::span<const std::uint32_t> wordsOfId() {
    constexpr std::size_t each = 4;
    thread_local std::array<std::uint32_t, 16 * each> drawn;
    thread_local std::size_t left = 0;
    if (left == 0) engine::fillWithSystemRandom(drawn), left = drawn.size();
    return std::span(drawn).subspan(left -= each, each);
}

std::string newGuid() {
    const auto words = wordsOfId();
    std::string text;
    text.reserve(36);
    for (int digit = 0; digit < 32; ++digit) {
        static constexpr char digits[] = "0123456789abcdef";
        unsigned value = words[digit / 8] >> digit % 8 * 4 & 15;
        if (digit == 12) value = 4;                // version 4: random
        if (digit == 16) value = 8 + (value & 3);  // the variant of the format
        if (digit == 8 || digit == 12 || digit == 16 || digit == 20) text += '-';
        text += digits[value];
    }
    return text;
}
}
