#pragma once
#include "core/collections/Pair.h"
#include "engine/tween/Tween.h"
#include "play/input/DraggedAim.h"
#include "play/input/ShotInputApis.h"
#include "play/input/ShotPreviewLineController.h"
#include "play/states/GolfGameState.h"

namespace Game {

class AimingCameraSequence;
class AimingInput;
class AimingStateUI;
class AimSwingState;

// The first half of a full shot: the player drags the ring to where the ball should come down. The right club is chosen
// automatically, and a row of dots shows the way. Other fingers move the view.
class AimState : public GolfGameState, public ITakeShot {
public:
    void setGolfer(Golfer& newGolfer) override;
    void takeShot() override;  // on to the swing
    bool isDragging() const;   // the aim is held
    // The view stands still while it is open.
    void onTogglingBallAdjustWindow(bool isOpen) { isBallAdjustWindowOpen = isOpen; }
    // The camera's place and direction; none without one.
    std::optional<Pair<Vec3, Vec3>> getAimingCameraInfo() const;

    // The finger that drags the ring: pixels from the bottom left; none if it is gone already.
    void onDragBegin(const std::optional<Vec2>& position);
    void onDragUpdate(const std::optional<Vec2>& position);
    void onDragEnd();
    void updateCameraZoom(float pinchDelta);
    void updateCameraRotation(float rotationDelta);
    void updateCameraPan(const Vec3& panPosition);

    void renderShotPreviewLine();  // if the set-up has changed

    void created() override;
    void destroyed() override;
    void onEnterState() override;

protected:
    void internal_load() override;
    void load() override;
    void shutDown(Leaving how) override;

    DraggedAim aim;

private:
    void enabled() override;
    void disabled() override;
    void update() override;
    void lateUpdate() override;
    void navigate();
    void followGear();
    bool takesHold();  // whether the finger does, where it is now

    std::optional<Vec2> handleAimingCursorPositionUpdated(const std::optional<Vec2>& position);
    void rePositionAim(const InventoryBall* inventoryBall = nullptr);
    void findShotToSinkBall();
    void tellAboutTheRing();

    Ref<AimSwingState> owner;
    Ref<Node> uiContainer;
    Ref<AimingStateUI> aimingStateUI;
    Ref<AimingInput> aimingInput;
    Ref<AimingCameraSequence> aimingCamera;
    bool gearChanged = false;  // the next entry must place the aim anew
    bool isBallAdjustWindowOpen = false;
    bool isReplay = false;
    Tween ringHint;
    Vec3 mouse2Aimer{0};  // from the grip to the finger that may take hold
    AimedShotLine shotLine;
};

}
