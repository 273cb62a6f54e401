/*
 * Measures three costs of the engine, each in a world of its own: a frame with 10,000 updating
 * components, 50,000 promises made, chained and resolved, and a frame with 10,000 tweens. What is
 * needed beforehand is built outside the timed call, except for the promises, whose making is part
 * of the measurement.
 */
#include "Bench.h"
#include "engine/async/Promise.h"
#include "engine/tween/Tween.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

constexpr double micro = 1e6;

struct Walker : Component {
    void update() override { node().setLocalPosition(node().localPosition() + Vec3(0, 0, world().time.delta)); }
};

struct Owner : Object {};

Bench frames("engine", [] {
    World world({.clock = std::make_shared<ManualClock>()});
    World::Scope scope(world);
    for (int i = 0; i < 10'000; ++i) Node::create("walker").add<Walker>();
    report("engine.frame_of_10000_updates", secondsPerCall([&] { world.frame(); }) * micro, "us");
});

Bench promises("engine", [] {
    World world;
    World::Scope scope(world);
    Owner owner;
    int sum = 0;
    double each = secondsPerCall([&] {
        for (int i = 0; i < 50'000; ++i) {
            Promise<int> promise;
            promise.then(&owner, [&sum](int value) { sum += value; });
            promise.resolve(i);
        }
    });
    report("engine.100000_promises_settled", each * micro, "us");  // each `then` makes the second one
});

Bench tweens("engine", [] {
    World world({.clock = std::make_shared<ManualClock>()});
    World::Scope scope(world);
    Owner owner;
    // Each tween keeps a reference to its element, so the vector has its full size from the start.
    // Growing it later could move the elements and leave those references dangling.
    std::vector<float> values(10'000);
    for (float& value : values) tween(&owner, 0.0f, 1.0f, 1s, [&value](float now) { value = now; }).loops(-1);
    report("engine.frame_of_10000_tweens", secondsPerCall([&] { world.frame(); }) * micro, "us");
});

}
