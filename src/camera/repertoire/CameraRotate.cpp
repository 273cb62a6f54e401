/*
 * Turns a node's position and view by the same angle each frame around an upright axis through the
 * target.
 */
#include "camera/repertoire/CameraRotate.h"

#include "engine/world/World.h"

namespace Game {

static const ComponentClass<CameraRotate> cameraRotate("CameraRotate");

void CameraRotate::started() {
    // Read once: a target that moves later isn't followed.
    middle = Target->position();
    if (ShouldSetLookAt) node().setRotation(lookRotation(middle - node().position()));
}

void CameraRotate::update() {
    const Quat turn = rotation(DegreesPerSecond * world().time.delta, up);
    node().setPosition(middle + turn * (node().position() - middle));
    node().setRotation(turn * node().rotation());
}

}
