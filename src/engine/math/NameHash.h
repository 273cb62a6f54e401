#pragma once
#include <cstdint>
#include <string_view>

namespace engine {

// A name as a number, the same in every build.
constexpr std::uint32_t nameHash(std::string_view name) {
    std::uint32_t hash = 2166136261;
    for (char letter : name) hash = (hash ^ std::uint8_t(letter)) * 16777619;
    return hash;
}

}
