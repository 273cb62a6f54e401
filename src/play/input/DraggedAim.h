#pragma once
#include <functional>

#include "engine/object/Object.h"
#include "engine/picture/Camera.h"
#include "play/input/Golfer.h"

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

// Where the player wants the ball to come down, and the club for it. The player drags a grip (FDCAimer), and a ring as
// wide as the shot may stray (TargetAimer) follows it as far as a club carries. Beyond that the grip shakes, and a red
// line marks how far the longest club goes. Functions that return a bool say whether the shot has changed.
class DraggedAim : public Object {
public:
    void setGolfer(Golfer& player) { golfer = player; }
    void show();  // where the ring is
    void hide();

    static bool isHeld();
    static void hold();
    // Moves the aim with the finger that holds the grip. `finger`: pixels from the bottom left; `offset`: feet from the
    // grip to the finger.
    bool follow(const Vec2& finger, const Vec3& offset);
    bool letGo();  // an aim that is out of reach comes back to where the club carries
    // The same for replays, which have recorded both places.
    bool place(const Vec3& ring, const Vec3& grip);
    void rest();

    bool rePositionAim(const InventoryBall* inventoryBall = nullptr);  // after a change of ball, club or pin
    void updateTargetRedLinePosition(float carryDistance);             // yards

private:
    float ballPower(const InventoryBall* inventoryBall = nullptr) const;
    std::shared_ptr<Club> clubFor(float yards, const std::vector<std::shared_ptr<Club>>& clubs) const;
    bool moveGrip(const Vec3& to, const std::function<Vec3(float reach)>& ringWithin);
    Vec3 placeWithin(float reach, const std::optional<Vec2>& finger) const;
    void bringToCarry(const std::optional<Vec2>& finger, const InventoryBall* inventoryBall = nullptr);
    Vec2 steadied(const Vec2& finger);
    void setRedZone(bool isBeyond, bool isLongestClub);
    float computeTargetRadius(const InventoryBall* inventoryBall) const;
    void updateRadius(const InventoryBall* inventoryBall = nullptr);

    Ref<Golfer> golfer;
    bool inRedZone = false;          // aimed beyond the club's carry
    std::optional<Vec3> gripOffset;  // in the last drag; none before the first one
    Vec2 lastFinger{0};              // steadied
    std::optional<Vec2> heldAt;      // the finger itself, while it holds the grip
    float behind = 0;                // pixels by which the grip lies below the finger that holds it
};

}
