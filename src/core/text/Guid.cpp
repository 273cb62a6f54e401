#include "core/text/Guid.h"

#include <random>

#include "engine/text/PlainText.h"

namespace Game {

static unsigned randomWord() {
    thread_local std::random_device source;
    return source();
}

std::string newSecret() {
    std::string text;
    for (int word = 0; word < 4; ++word) text += engine::formatted("%08x", randomWord());
    return text;
}

std::string newGuid() {
    std::string text;
    unsigned word = 0;
    for (int digit = 0; digit < 32; ++digit) {
        static constexpr char digits[] = "0123456789abcdef";
        if (digit % 8 == 0) word = randomWord();
        unsigned value = word >> digit % 8 * 4 & 15;
        if (digit == 12) value = 4;                // the version: random
        if (digit == 16) value = 8 + (value & 3);  // the variant
        if (digit == 8 || digit == 12 || digit == 16 || digit == 20) text += '-';
        text += digits[value];
    }
    return text;
}
}
