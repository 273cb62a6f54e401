#pragma once
#include <initializer_list>

namespace engine {

// Layers have names, and a number from 0 to 31 that is given at the first use of the name. "Default" is 0.
int layerNamed(std::string_view name);  // throws std::length_error for the 33rd
std::string layerName(int layer);

using LayerMask = std::uint32_t;
constexpr LayerMask maskOf(int layer) { return LayerMask(1) << layer; }
LayerMask layerMask(std::initializer_list<std::string_view> names);
inline constexpr LayerMask allLayers = ~LayerMask(0);

}
