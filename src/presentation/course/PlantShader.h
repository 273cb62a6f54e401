#pragma once
#include <string_view>

namespace Game {

// Trees and bushes, lit like painted shelves of leaves. CARD is for those far away, whose shelves turn to the eye, LEAVES
// for near ones, whose crowns end in single leaves, FADING for those that are in the way and partly drawn.
extern const std::string_view plantVertex, plantFragment;

}
