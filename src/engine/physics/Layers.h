#pragma once
#include <cstdint>
#include <initializer_list>
#include <string_view>

// Everything in a world stands on one of 32 layers. Queries and cameras name those that they see by a mask of bits.
namespace engine {

using LayerMask = std::uint32_t;

inline constexpr LayerMask noLayers = 0, allLayers = ~0u;
inline constexpr LayerMask layerBit(int layer) { return 1u << layer; }

}
