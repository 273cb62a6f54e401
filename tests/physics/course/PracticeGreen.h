#pragma once
#include "Links.h"
#include "engine/math/Functions.h"
#include "physics/GreenWithCup.h"

namespace Game {

// A green of 120 ft with an open cup in the middle, rising towards z by `tilt` degrees, and fairway around it.
struct PracticeGreen : Links {
    explicit PracticeGreen(float tilt = 0, std::uint64_t seed = 1) : Links(seed) {
        auto& scene = world.part<PhysicsScene>();
        addGreenWithCup(scene, Vec3(0), tangent(tilt * degrees));
        scene.add("fairway", CollisionMesh::box({0, -10, 0}, {6000, 10, 6000}), "Fairway", layerNamed("Playable Area"));
        golfer->ball->holePosition = Vec3(0);
    }

    void putBall(float x, float z) {
        golfer->ball->placeBallAtPosition({x, 20, z});
        golfer->setUp(golfer->ball->holePosition);
    }
};

}
