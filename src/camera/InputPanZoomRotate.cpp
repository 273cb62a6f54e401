/*
 * Turns touches and mouse input into amounts that a camera can read once a frame. Mouse events
 * arrive through `take`, which merely notes them; `update` then clears the last results, sorts out
 * pointers that belong to the interface, and hands the rest to the finger or the mouse reader.
 * Both readers share `panTo`, which keeps a hold on a point of a level ground until `endPan` lets
 * go. Places are measured from the bottom of the screen, as the camera's rays need them.
 */
#include "camera/InputPanZoomRotate.h"

#include "engine/interface/PointerInput.h"
#include "engine/math/Functions.h"
#include "engine/world/World.h"
#include "presentation/PlayParts.h"

namespace Game {

static const ComponentClass<InputPanZoomRotate> inputPanZoomRotate("InputPanZoomRotate");

// All amounts are those of a frame of 1/60 s.
static constexpr float frameTime = 1 / 60.0f;
static constexpr float turnRatio = pi / 6;  // degrees of the view for each one that the fingers turn
static constexpr int rightButton = 1;

static float angleOf(const Vec2& way) { return arcTangent2(way.y, way.x) * toDegrees; }

void InputPanZoomRotate::created() {
    world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) { take(event); });
}

void InputPanZoomRotate::take(const InputEvent& event) {
    const bool isMouse = event.pointer == InputEvent::mouse;
    const bool isControl = event.text == "Left Ctrl" || event.text == "Left GUI";
    switch (event.kind) {
        case InputKind::Wheel:
            // Turns of the wheel add up here, and readMouse spends them over the following frames.
            if (!sparesInterface || !world().part<PointerInput>().nodeAt(event.position)) wheel += event.wheel.y;
            break;
        case InputKind::KeyDown:
        case InputKind::KeyUp:
            if (isControl) isControlHeld = event.kind == InputKind::KeyDown;
            break;
        case InputKind::PointerMove:
            if (isMouse) mouse = upwards(event.position);
            break;
        case InputKind::PointerDown:
        case InputKind::PointerUp:
            if (isMouse && event.button == rightButton) isRightHeld = event.kind == InputKind::PointerDown;
            break;
        default: break;
    }
}

// What the mouse did before, such as a turn of the wheel while the ball flew, asks for nothing now.
void InputPanZoomRotate::enabled() {
    wheel = 0;
    mouseBefore = mouse;
    endPan();
}

// A frame of 1/30 s counts as 2. The floor of a millisecond keeps the result above zero.
float InputPanZoomRotate::frames() const { return std::max(world().time.realDelta, 0.001f) / frameTime; }

Vec2 InputPanZoomRotate::upwards(const Vec2& position) const {
    return {position.x, world().part<Scenery>().screenSize().y - position.y};
}

bool InputPanZoomRotate::isOverInterface(const Input::Pointer& pointer) const {
    return sparesInterface && world().part<PointerInput>().isOverInterface(pointer.id);
}

void InputPanZoomRotate::update() {
    if (!cameraContext) return;
    panPosition.reset();
    zoomDelta = wheelDelta = twoFingerZoomDelta = twoFingerPinchDelta = rotationDelta = 0;

    std::vector<Input::Pointer> fingers;
    const Input::Pointer* held = nullptr;  // the mouse, with its left button
    auto& input = world().part<Input>();
    for (const auto& pointer : input.pointers()) {
        if (pointer.upFrame >= 0) continue;
        if (input.wentDown(pointer)) {
            // An earlier touch may have had the same id, so its owner is decided anew whenever a
            // pointer goes down.
            interfaceFingers.erase(pointer.id);
            if (isOverInterface(pointer)) interfaceFingers.insert(pointer.id);
        }
        if (interfaceFingers.contains(pointer.id)) continue;
        if (pointer.id == InputEvent::mouse)
            held = &pointer;
        else
            fingers.push_back(pointer);
    }
    // After two fingers, the first frame without any still goes to readFingers, which clears the
    // flag. After a single one, readMouse gets no pointer and so ends the pan.
    if (!fingers.empty() || twoFingersWereOnScreen)
        readFingers(fingers);
    else
        readMouse(held);
    mouseBefore = mouse;

    constexpr float nothing = 1e-5f;
    // Begins with a pan, pinch or turn, so that neither a resting finger nor the wheel starts it.
    // Then it lasts while anything is held, moving or not.
    if (isBeingUsed)
        isBeingUsed = !fingers.empty() || held || isRightHeld;
    else
        isBeingUsed = panPosition || std::abs(twoFingerPinchDelta) > nothing || std::abs(rotationDelta) > nothing;
}

void InputPanZoomRotate::readFingers(const std::vector<Input::Pointer>& fingers) {
    if (fingers.size() == 2) {
        // Stays set until no finger is left; otherwise the one that is lifted last would drag the
        // ground.
        twoFingersWereOnScreen = true;
        endPan();
        if (fingers[0].moved != Vec2(0) || fingers[1].moved != Vec2(0)) readTwo(fingers[0], fingers[1]);
    } else if (fingers.size() == 1 && !twoFingersWereOnScreen) {
        const auto& finger = fingers.front();
        const bool isNew = world().part<Input>().wentDown(finger);
        if (isNew) panFinger = finger.id;
        if (finger.id != panFinger) return;
        // A finger that passes over a button takes hold of the ground anew behind it, so that nothing jumps.
        if (isOverInterface(finger))
            endPan();
        else if (isNew || finger.moved != Vec2(0))
            panTo(upwards(finger.position));
    } else if (fingers.empty()) {
        twoFingersWereOnScreen = false;
        endPan();
    }
}

void InputPanZoomRotate::readTwo(const Input::Pointer& first, const Input::Pointer& second) {
    constexpr float leastPinch = 2, tiltSpeed = 10, zoomSpeed = 40;  // pixels
    const Vec2 a = upwards(first.position), b = upwards(second.position);
    const Vec2 moveA(first.moved.x, -first.moved.y), moveB(second.moved.x, -second.moved.y);
    // Each finger's move is taken off its place, which gives the line between them in the frame
    // before.
    const Vec2 way = b - a, wayBefore = (b - moveB) - (a - moveA);
    const float apart = glm::length(way) - glm::length(wayBefore);
    twoFingerPinchDelta = apart * frameTime;
    // Zoom and tilt exclude each other. In a frame of 1/60 s, fingers that part by 3 pixels ask
    // for 3 * 40 / 60 = 2 feet; two that go down 6 pixels together give a tilt of 1.
    if (std::abs(apart) >= leastPinch * frames())
        zoomDelta = apart * zoomSpeed * frameTime;
    else if (moveA != Vec2(0) && moveB != Vec2(0))
        twoFingerZoomDelta = -(moveA.y + moveB.y) / 2 * tiltSpeed * frameTime;
    // The angle jumps at half a turn: from 179 to -179 degrees is a difference of -358, which the
    // remainder makes 2.
    rotationDelta = turned(std::remainder(angleOf(way) - angleOf(wayBefore), 360.0f));
}

float InputPanZoomRotate::turned(float angle) const {
    constexpr float least = 0.5f;  // degrees: fingers are never quite steady
    // The limit grows with the frame's length, to 1 degree at 1/30 s, so a steady turn passes or
    // fails alike at each frame rate.
    return std::abs(angle) > least * frames() ? angle * turnRatio : 0;
}

void InputPanZoomRotate::readMouse(const Input::Pointer* held) {
    // The wheel goes in notches, and the view must not: each frame takes a part of what is left of a turn.
    constexpr float wheelSpeed = 100, ofWheel = 0.2f, hardly = 0.01f;
    const Vec2 moved = mouse - mouseBefore;
    if (held && !isControlHeld && !isOverInterface(*held))
        panTo(mouse);
    else
        endPan();
    // In the frame of the press, the move still belongs to the time before it, so it is left out.
    if (held && isControlHeld && !world().part<Input>().wentDown(*held)) twoFingerPinchDelta = -moved.y * frameTime;
    if (isRightHeld) rotationDelta = turned(360 * moved.x / world().part<Scenery>().screenSize().x);
    // One frame takes 20 percent of the rest and a frame twice as long 36, just as two short ones
    // would. The last hundredth goes at once, or the rest would never reach zero.
    const float now = std::abs(wheel) < hardly ? wheel : wheel * (1 - std::pow(1 - ofWheel, frames()));
    wheel -= now;
    zoomDelta = wheelDelta = now * wheelSpeed * frameTime;
}

void InputPanZoomRotate::endPan() {
    pan.reset();
    lowGround.reset();
}

void InputPanZoomRotate::panTo(const Vec2& finger) {
    constexpr float farthest = 800, behind = 100, below = 10;  // feet
    const Ray ray = cameraContext->ray(finger);
    const Vec3 eye = cameraContext->node().position();
    auto distanceTo = [&](float height) {
        return std::abs(ray.direction.y) > 1e-6f ? (height - ray.origin.y) / ray.direction.y : 0;
    };
    // The ray meets a level plane, not the real terrain. A ray that is almost level gives 0, which
    // ends the pan below.
    float ground = lowGround.value_or(origin.y - 1), distance = distanceTo(ground);
    // An eye under the plane that looks down has it behind itself. It gets a plane 10 feet below
    // the eye, kept for the whole drag so that the hold doesn't slip.
    if (distance < 0 && distance >= -behind && ray.origin.y <= ground) {
        lowGround = ground = ray.origin.y - below;
        distance = distanceTo(ground);
    }
    if (distance <= 0) return endPan();
    if (!pan) {
        // The first call notes what is held and asks for no move.
        pan = {ray.at(distance), eye};
        return;
    }
    // Goes back along the finger's ray from the held point, so the eye keeps its height while the
    // plane is the same.
    const Vec3 wanted = pan->ground - ray.direction * distance + (eye - ray.origin);
    // Near the horizon a few pixels mean huge distances. From 100 feet above the plane, places
    // over 900 feet from where the drag began are not asked for.
    if (glm::distance(wanted, pan->camera) <= eye.y - ground + farthest) panPosition = wanted;
}

bool isCourseTouched(World& world) {
    const auto& modes = PlayParts::current().modes;
    if (modes && modes->isReplay()) return false;
    auto& input = world.part<Input>();
    return std::ranges::any_of(input.pointers(), [&](const auto& pointer) {
        return input.wentDown(pointer) && !world.part<PointerInput>().isOverInterface(pointer.id);
    });
}

}
