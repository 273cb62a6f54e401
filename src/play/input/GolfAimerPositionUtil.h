#pragma once
#include <limits>

#include "engine/picture/Camera.h"
#include "engine/world/Layer.h"

namespace Game {

using namespace engine;

// From fingers and directions to places that may be aimed at: on the ground, within reach and within the hole's border.
// Screen points are pixels from the bottom left; all else is feet.
struct GolfAimerPositionUtil {
    static LayerMask getLayerMask();  // what can be aimed at
    static Vec3 computePositionOnGround(const Vec3& targetPosition);

    // None where the finger is over nothing that can be aimed at.
    static std::optional<Vec3> getMouseHitPoint(const Vec2& mousePosition, const engine::Camera* currentCamera);
    // Whether the finger takes hold of the cursor, and how far from its middle.
    static bool isMouseInsideCursor(const Vec2& mousePosition, const engine::Camera* currentCamera, Vec3& mouse2Aimer);

    // Where the cursor goes when the finger that holds it is there; without a finger, from where it is now.
    static Vec3 getNewPositionForCursor(const std::optional<Vec2>& mousePosition, const Vec3& startMouse2Aimer,
                                        const engine::Camera* currentCamera, const Vec3& ballPosition,
                                        float minDistInFeet, float maxDistInFeet);
    static Vec3 getNewPositionForCursor(const Vec2& mousePosition, const engine::Camera* currentCamera,
                                        const Vec3& currentPos);
    // As far from the ball as that, towards the cursor.
    static Vec3 getFarthestPositionForCursor(const Vec3& ballPosition, float maxDistInFeet);
    // Of a putt: a power of -1 aims at the least distance, one of 0 at the greatest.
    static Vec3 getNewPositionForCursorNormalized(const Vec3& ballPosition, float normalizedPower,
                                                  const Vec3& puttingDirection, float minDistInFeet,
                                                  float maxDistInFeet);
};

}
