#pragma once
#include "physics/course/ArtData.h"

namespace Game {

using namespace engine;

// The light of a hole. It stands in a file of its own: how balls fly does not depend on it.
struct HoleDay {
    float light = 1;               // how much of the sun comes through; at 0.4 the day is dull
    float gold = 0;                // 1: all is in the light of the evening
    float plants = 1;              // brightness of all plants
    float stripes = 0;             // degrees by which those of the fairway are turned
    std::string shades;            // a picture below "clouds/": where the shades of clouds lie; empty: as they come
    std::string sky;               // a material below "skies/" with its colours; empty: a morning's
    std::optional<CourseFog> fog;  // none: the haze of the course

    bool isUsual() const {  // plants and shades aside
        return light == 1 && gold == 0 && stripes == 0 && sky.empty() && !fog;
    }

    static void describe(auto& f) {
        f("light", &HoleDay::light);
        f("gold", &HoleDay::gold);
        f("plants", &HoleDay::plants);
        f("stripes", &HoleDay::stripes);
        f("shades", &HoleDay::shades);
        f("sky", &HoleDay::sky);
        f("fog", &HoleDay::fog);
    }
};

}
