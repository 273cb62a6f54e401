#pragma once
#include "Survey.h"

namespace Game::coursemaker {

struct Plant {
    enum class Kind { Lime, Plume, Pine, Bush, Grove };  // a grove is 100 ft of wood, only ever seen from afar
    Kind kind;
    Vec3 foot;
    float turn;  // degrees
    float scale;
    float tint;  // -1 blue-green .. 1 yellow
    bool isGolden = false;
    float light = 1;  // its brightness
};
inline constexpr const char* plantNames[] = {"lime", "plume", "pine", "bush", "grove"};

// The plants that the text names, the golden tree, and the woods beside the play. Nothing stands in the line of play,
// in water, on paths or where it would shade the green.
std::vector<Plant> plant(const Survey& survey);

// Where the light comes from, from the ground towards the sun.
Vec3 sunDirection(const Design& hole);

}
