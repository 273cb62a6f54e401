#pragma once
#include <charconv>
#include <optional>
#include <string>
#include <string_view>

// Texts for files, peers and logs: numbers and words look the same in whatever language the player reads.
namespace engine {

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

}
