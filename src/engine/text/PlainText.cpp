#include "engine/text/PlainText.h"

#include <cstdarg>
#include <cstdio>

namespace engine {

namespace {

template <class N>
std::string shortest(N number) {
    char text[40];
    return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

}

std::string formatted(const char* format, ...) {
    std::va_list values, again;
    va_start(values, format);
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
}
