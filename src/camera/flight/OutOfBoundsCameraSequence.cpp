/*
 * Films a lost ball from where the last view was taken, cutting there and forcing the virtual
 * camera to the node's own pose.
 */
#include "camera/flight/OutOfBoundsCameraSequence.h"

namespace Game {

static const ComponentClass<OutOfBoundsCameraSequence> outOfBoundsCameraSequence("OutOfBoundsCameraSequence");

void OutOfBoundsCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    takeLastView();
    virtualCamera->lookAt = &ball->node();
}

void OutOfBoundsCameraSequence::Play() {
    goLive(Start::cut);
    virtualCamera->force(node().position(), node().rotation());
}

}
