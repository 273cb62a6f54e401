#include "core/text/Guid.h"

#include <random>

namespace Game {

std::string newGuid() {
    thread_local std::random_device source;
    std::string text;
    unsigned word = 0;
    for (int digit = 0; digit < 32; ++digit) {
        static constexpr char digits[] = "0123456789abcdef";
        if (digit % 8 == 0) word = source();
        unsigned value = word >> digit % 8 * 4 & 15;
        if (digit == 12) value = 4;                // the version: random
        if (digit == 16) value = 8 + (value & 3);  // the variant
        if (digit == 8 || digit == 12 || digit == 16 || digit == 20) text += '-';
        text += digits[value];
    }
    return text;
}

}
