#pragma once
#include <vector>

#include "physics/course/HolePlaces.h"

namespace Game {

// Landmarks as plain shapes, made by code: walls of cream, roofs of pine and stone in level bands, never red. Feet;
// their front looks along -z, and they reach some way into the ground.
struct LandmarkVertex {
    Vec3 place, normal;
    Vec3 color;    // linear
    float isRock;  // 1: in bands
};

struct LandmarkMesh {
    std::vector<LandmarkVertex> points;
    std::vector<std::uint16_t> corners;  // clockwise as seen from the front
    std::vector<std::uint32_t> parts;    // where each thing begins that stands by itself
};

LandmarkMesh landmarkMesh(Landmark::Kind kind);
LandmarkMesh teeStoneMesh();                // between two of them one tees up
float landmarkRadius(Landmark::Kind kind);  // that nothing else stands in

// What stops a ball: upright boxes.
struct LandmarkBody {
    Vec3 middle, size;
};
std::vector<LandmarkBody> landmarkBodies(Landmark::Kind kind);

}
