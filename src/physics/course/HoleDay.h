#pragma once
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// The light of a hole. It stands in a file of its own: how balls fly does not depend on it.
struct HoleDay {
    float light = 1;     // how much of the sun comes through; at 0.4 the day is dull
    float gold = 0;      // 1: all is in the light of the evening
    float plants = 1;    // brightness of all plants
    float stripes = 0;   // degrees by which those of the fairway are turned
    std::string shades;  // a picture below "clouds/": where the shades of clouds lie; empty: as they come

    bool isUsual() const { return light == 1 && gold == 0 && stripes == 0; }  // plants and shades aside

    static void describe(auto& f) {
        f("light", &HoleDay::light);
        f("gold", &HoleDay::gold);
        f("plants", &HoleDay::plants);
        f("stripes", &HoleDay::stripes);
        f("shades", &HoleDay::shades);
    }
};

}
