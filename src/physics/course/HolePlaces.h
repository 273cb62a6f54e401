#pragma once
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// Where things stand on a hole: what the course maker found, from which the scene of the hole is built. Feet.
struct HolePlaces {
    using Outline = std::vector<Vec2>;

    int par = 4;
    Vec3 sun;                      // from the ground towards it, of length 1
    float direction = 0;           // degrees: the line of play at the tee
    std::vector<Vec3> tees, pins;  // front, middle, back; the first pin is pin1
    std::vector<Vec3> aimerLocators, fairwayCameras, greenCameras;
    std::vector<int> aimerCurves{0};  // see Hole::AimerCurveStartIndex
    Outline outerBoundary, cameraBoundary;
    std::vector<Outline> hazards;

    static void describe(Fields<HolePlaces>& f) {
        f("par", &HolePlaces::par);
        f("sun", &HolePlaces::sun);
        f("direction", &HolePlaces::direction);
        f("tees", &HolePlaces::tees);
        f("pins", &HolePlaces::pins);
        f("aimerLocators", &HolePlaces::aimerLocators);
        f("aimerCurves", &HolePlaces::aimerCurves);
        f("fairwayCameras", &HolePlaces::fairwayCameras);
        f("greenCameras", &HolePlaces::greenCameras);
        f("outerBoundary", &HolePlaces::outerBoundary);
        f("cameraBoundary", &HolePlaces::cameraBoundary);
        f("hazards", &HolePlaces::hazards);
    }
};

}
