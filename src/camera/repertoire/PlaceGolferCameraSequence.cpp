/*
 * Keeps an offset from the aim to the eye and lets update ease the node to the place it gives. A
 * new aim moves that place; the player's fingers change the offset instead.
 */
#include "camera/repertoire/PlaceGolferCameraSequence.h"

#include "camera/GolfCameraManager.h"

namespace Game {

void PlaceGolferCameraSequence::Setup() {
    constexpr float distance = 800;  // feet, 45 degrees above the aim
    GolfCameraSequence::Setup();
    setFov(float(GolfCameraManager::tuning().PUTTING_CAMERA_FOV));
    const Vec3 aim = golfer->shotSetupData->aimPosition;
    // At 45 degrees the 800 feet split into about 566 up and 566 to the side.
    aimerToCameraDirection = rotation(45, right) * up * distance;
    node().setPosition(targetCameraPosition = aim + aimerToCameraDirection);
    node().setRotation(lookRotation(-aimerToCameraDirection));
}

void PlaceGolferCameraSequence::UpdateCameraPositionBasedOnAimer(const Vec3& newPosition) {
    targetCameraPosition = newPosition + aimerToCameraDirection;
}

// A thirtieth of the way in each sixtieth of a second.
void PlaceGolferCameraSequence::update() {
    constexpr float perSecond = 2.03f;
    const Vec3 eye = node().position();
    // The exponential makes the pace independent of the frame rate: two short frames cover as much
    // as one long one.
    if (eye != targetCameraPosition)
        node().setPosition(lerp(eye, targetCameraPosition, 1 - std::exp(-perSecond * world().time.delta)));
}

void PlaceGolferCameraSequence::stayHere() {
    // Without a new target, update would pull the view back to where it was before the fingers
    // moved it.
    targetCameraPosition = node().position();
    aimerToCameraDirection = targetCameraPosition - golfer->shotSetupData->aimPosition;
}

}
