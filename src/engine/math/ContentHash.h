#pragma once
#include <bit>

namespace engine {

// Contents as a number, part by part. It is the same in every build, and it is stored and sent: never change it.
class ContentHash {
public:
    constexpr ContentHash& add(std::string_view bytes) {
        for (char each : bytes) add(std::uint32_t(std::uint8_t(each)));
        return *this;
    }
    constexpr ContentHash& add(std::uint32_t number) {
        hash = (hash ^ number) * 1099511628211u;
        return *this;
    }
    constexpr ContentHash& add(float number) { return add(std::bit_cast<std::uint32_t>(number)); }

    constexpr std::uint64_t value() const { return hash; }
    std::string text() const {  // 16 digits
        std::string digits;
        for (int shift = 60; shift >= 0; shift -= 4) digits += "0123456789abcdef"[hash >> shift & 15];
        return digits;
    }

private:
    std::uint64_t hash = 14695981039346656037u;
};

// A name as a number, the same in every build.
constexpr std::uint32_t nameHash(std::string_view name) {
    std::uint32_t hash = 2166136261;
    for (char letter : name) hash = (hash ^ std::uint8_t(letter)) * 16777619;
    return hash;
}

}
