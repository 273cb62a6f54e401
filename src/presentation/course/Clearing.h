#pragma once
#include "engine/world/Component.h"
#include "engine/world/World.h"

namespace Game {

// A round place where no tufts of straw grow, so that something there can be read. It goes with its node.
class Clearing : public engine::Component {
public:
    float radius = 10;  // feet, before the node's scale

    struct Circle {
        engine::Vec3 middle;
        float radius;
    };
    static std::vector<Circle> all(engine::World& world);

    void created() override;
    void destroyed() override;
    static void describe(engine::Fields<Clearing>& f) { f("radius", &Clearing::radius); }
};

}
