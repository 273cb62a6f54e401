#pragma once
#include "engine/interface/Picture.h"
#include "engine/interface/PointerEvent.h"
#include "play/ui/PanelApis.h"

namespace Game {

using namespace engine;

// A ball on the interface, drawn as a model that turns: by itself, with a finger, and on after a flick. In the window
// of a shot, a finger chooses where the ball is struck instead.
class UIBall3D : public Picture, public SpinBallApi, public PressHandler, public DragHandler {
public:
    static constexpr float autoRotateSpeed = 25;  // degrees a second

    bool autoRotate = false;  // until it is touched
    bool allowManualRotation = true;
    bool applyTorque = false;    // it spins on after a flick
    Ref<Element> spinIndicator;  // where it is struck; with it, a drag chooses the place

    void setBall(const std::string& ballId) override;
    void spin(float forwardSpin, float sideSpin) override;

    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent& event) override;
    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;

    static void describe(Fields<UIBall3D>& f);

private:
    void update() override;
    void destroyed() override;
    void turn(float angle, const Vec3& axis);
    void draw();
    Vec3 placeOnBall(const PointerEvent& event) const;
    void moveStrike(Vec2 move);

    std::string shownId;
    Ref<Node> model;          // hidden but while it is drawn
    Quat turned{1, 0, 0, 0};  // as seen: z leads away from the eye
    bool isOld = false;
    Vec2 struckAt{0};  // from the middle, 1 being the rim
    // Axis times degrees: how far a finger has turned it in this frame; and how fast it spins on, in a second.
    Vec3 turnedByFinger{0}, torque{0};
    bool isDragged = false;
};

}
