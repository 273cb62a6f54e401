/*
 * Gives the pin a box collider on the cup layer at start, unless there is no pin or it has one.
 */
#include "debug/tuner/PhysicsTunerHole.h"

#include "engine/physics/ColliderComponents.h"
#include "physics/course/Hole.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

static const ComponentClass<PhysicsTunerHole> physicsTunerHoleClass("PhysicsTunerHole");

void PhysicsTunerHole::started() {
    constexpr float boxSize = 3;  // feet
    if (!pin || pin->get<BoxCollider>()) return;
    Node& box = Node::create("CupBox", pin.get());
    box.layer = layerNamed(GolfGameLayers::LAYER_CUP);
    box.setLocalPosition({0, Hole::CUP_COLLIDER_BOX_OFFSETY, 0});
    // The collider is added without a size, so the node's scale sets it.
    box.setLocalScale(Vec3(boxSize));
    box.add<BoxCollider>();
}

}
