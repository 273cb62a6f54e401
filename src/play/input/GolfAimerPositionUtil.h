#pragma once
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

// Turns fingers and directions into places that may be aimed at: on the ground, within reach and within the hole's
// border. The cursor is the grip that the player drags (FDCAimer). Fingers are in pixels from the bottom left; all else
// is in feet.
struct GolfAimerPositionUtil {
    // None if the finger is over nothing that can be aimed at.
    static std::optional<Vec3> getMouseHitPoint(const Vec2& finger, const engine::Camera* camera);
    // Whether the finger takes hold of the cursor. `mouse2Aimer` gets the way from the cursor's middle to the finger.
    static bool isMouseInsideCursor(const Vec2& finger, const engine::Camera* camera, Vec3& mouse2Aimer);

    // Where the finger takes a cursor that it holds at `mouse2Aimer`. Without a finger, or with one in the sky, the
    // cursor stays where it is, as far as it is within reach.
    static Vec3 getNewPositionForCursor(const std::optional<Vec2>& finger, const Vec3& mouse2Aimer,
                                        const engine::Camera* camera, const Vec3& ball, float reach);
    // As far as `reach` from the ball towards the cursor.
    static Vec3 getFarthestPositionForCursor(const Vec3& ball, float reach);
    // For a putt: the further `power` is from -1 to 0, the further it aims, from `least` to `reach`. At -1 the aim lies
    // at the ball.
    static Vec3 getNewPositionForCursorNormalized(const Vec3& ball, float power, const Vec3& direction, float least,
                                                  float reach);
};

}
