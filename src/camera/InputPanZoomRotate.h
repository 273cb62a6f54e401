#pragma once
#include <set>

#include "engine/input/Input.h"
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

// What the player's fingers ask of a camera that looks at the ground, anew in each frame: one finger draws the ground
// along, two of them pinch, turn and tilt. With a mouse: drag; turn with the right button; come nearer with the wheel;
// pinch with Control. It moves nothing itself. The same gesture has the same result at any frame rate. A finger that came
// down on a button belongs to that button, wherever it goes.
class InputPanZoomRotate : public Component {
public:
    Ref<engine::Camera> cameraContext;  // that the fingers are on; without it nothing is asked
    Vec3 origin{0, 1, 0};               // the ground is taken to be level and one foot below it
    bool sparesInterface = true;        // false: also fingers on the interface count

    std::optional<Vec3> panPosition;  // where the camera has to be for the ground to stay under the finger
    float zoomDelta = 0;              // feet nearer
    float wheelDelta = 0;             // the part of it that the mouse's wheel asks for
    float twoFingerZoomDelta = 0;     // both fingers went down
    float twoFingerPinchDelta = 0;    // they went apart
    float rotationDelta = 0;          // degrees
    bool isBeingUsed = false;         // from the first move until all fingers are up

    void created() override;
    void enabled() override;
    void update() override;

private:
    void take(const InputEvent& event);
    void readFingers(const std::vector<Input::Pointer>& fingers);
    void readTwo(const Input::Pointer& first, const Input::Pointer& second);
    void readMouse(const Input::Pointer* held);
    bool isOverInterface(const Input::Pointer& pointer) const;
    void panTo(const Vec2& finger);
    void endPan();
    float turned(float angle) const;
    float frames() const;  // of 1/60 s that this one took
    Vec2 upwards(const Vec2& position) const;

    struct Pan {
        Vec3 ground, camera;
    };
    std::optional<Pan> pan;          // where it began
    std::optional<float> lowGround;  // instead of the usual one, for a camera that is below that
    int panFinger = 0;
    std::set<int> interfaceFingers;       // that came down on it
    bool twoFingersWereOnScreen = false;  // a single one that stays does not pan
    bool isRightHeld = false, isControlHeld = false;
    Vec2 mouse, mouseBefore;
    float wheel = 0;  // what is still to come of its turns
};

// Whether the player wants to go on: a finger has come down in this frame, away from all buttons. Never in a replay.
bool isCourseTouched(World& world);

}
