#pragma once
#include <limits>

#include "engine/picture/Camera.h"
#include "engine/world/Layer.h"

namespace Game {

using namespace engine;

// Turns fingers and directions into places that may be aimed at: on the ground, within reach and within the hole's
// border. Screen points are pixels from the bottom left; all else is in feet.
struct GolfAimerPositionUtil {
    static LayerMask getLayerMask();  // what can be aimed at
    static Vec3 computePositionOnGround(const Vec3& targetPosition);

    // None if the finger is over nothing that can be aimed at.
    static std::optional<Vec3> getMouseHitPoint(const Vec2& mousePosition, const engine::Camera* currentCamera);
    // Whether the finger takes hold of the cursor. `mouse2Aimer` gets its distance from the cursor's middle.
    static bool isMouseInsideCursor(const Vec2& mousePosition, const engine::Camera* currentCamera, Vec3& mouse2Aimer);

    // Where the cursor goes when the finger that holds it is at `mousePosition`. Without a finger it
    // starts from where it is.
    static Vec3 getNewPositionForCursor(const std::optional<Vec2>& mousePosition, const Vec3& startMouse2Aimer,
                                        const engine::Camera* currentCamera, const Vec3& ballPosition,
                                        float minDistInFeet, float maxDistInFeet);
    static Vec3 getNewPositionForCursor(const Vec2& mousePosition, const engine::Camera* currentCamera,
                                        const Vec3& currentPos);
    // The point at that distance from the ball, towards the cursor.
    static Vec3 getFarthestPositionForCursor(const Vec3& ballPosition, float maxDistInFeet);
    // For a putt: a power of -1 aims at the least distance, one of 0 at the greatest.
    static Vec3 getNewPositionForCursorNormalized(const Vec3& ballPosition, float normalizedPower,
                                                  const Vec3& puttingDirection, float minDistInFeet,
                                                  float maxDistInFeet);
};

}
