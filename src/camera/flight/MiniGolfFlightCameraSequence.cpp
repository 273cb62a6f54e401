#include "camera/flight/MiniGolfFlightCameraSequence.h"

#include "camera/GolfCameraManager.h"

namespace Game {

static const ComponentClass<MiniGolfFlightCameraSequence> miniGolfFlightCameraSequence("MiniGolfFlightCameraSequence");

void MiniGolfFlightCameraSequence::created() {
    ShotPartsCameraSequence::created();
    follow = node().findBelow<MiniGameFollowCameraSequence>();
    top = node().findBelow<TopViewCameraSequence>();
}

Vec3 MiniGolfFlightCameraSequence::towardsHole() const {
    return normalized(ball->holePosition - Camera()->node().position());
}

ShotPartCameraSequence* MiniGolfFlightCameraSequence::partAfter(const ShotPartCameraSequence& part) {
    constexpr float radius = 2.5f;  // feet around the hole
    if (&part == top.get()) return nullptr;
    top->overrideMaxRadius = radius;
    top->overrideDirection = towardsHole();
    return top.get();
}

void MiniGolfFlightCameraSequence::resultIsKnown() {
    if (ball->shotResultsData->isBallInCup) {
        overrideShotResultRotation = towardsHole();
        endCamSequence();
    } else if (GolfCameraManager::instance()->CurrentSequence() != top.get()) {
        show(*partAfter(*follow));
    }
}

void MiniGolfFlightCameraSequence::setupTransparencyChecker() {
    if (transparencyChecker) return;
    transparencyChecker = Camera()->node().add<MiniGolfCameraTransparencyChecker>();
    transparencyChecker->ball = ball;
}

void MiniGolfFlightCameraSequence::Shutdown() {
    if (transparencyChecker) transparencyChecker->destroy();
    ShotPartsCameraSequence::Shutdown();
}

}
