#pragma once
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// Each course has its own place in the morning. The sun's height lies in its direction.
struct Morning {
    float haze = 1;       // how soon the distance pales, and how much mist lies over the ground
    float clouds = 0.5f;  // 0: a few streaks; 1: half of the sky
    float mountains = 1;  // how high the ridges behind the woods are
    float turn = 0;       // 0 to 1: which part of clouds and ridges is seen

    static void describe(auto& f) {
        f("haze", &Morning::haze);
        f("clouds", &Morning::clouds);
        f("mountains", &Morning::mountains);
        f("turn", &Morning::turn);
    }
};

// What makes a hole known from afar.
struct Landmark {
    enum class Kind { Mill, Lighthouse, Pavilion, Arch, Boathouse, Balloon, Bridge, Clubhouse, Needles, Gate };
    Kind kind = Kind::Mill;
    Vec3 place;
    float turn = 0;  // degrees
    float scale = 1;

    static void describe(auto& f) {
        f("kind", &Landmark::kind);
        f("place", &Landmark::place);
        f("turn", &Landmark::turn);
        f("scale", &Landmark::scale);
    }
};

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
    Morning morning;
    std::vector<Landmark> landmarks;

    static void describe(auto& f) {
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
        f("morning", &HolePlaces::morning);
        f("landmarks", &HolePlaces::landmarks);
    }
};

}
