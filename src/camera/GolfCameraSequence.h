#pragma once
#include "engine/async/Promise.h"
#include "engine/picture/Camera.h"
#include "physics/finders/GolferBase.h"
#include "physics/ground/BoundaryManager.h"

namespace Game {

class CameraTransitions;

// Feet, degrees, seconds.
enum class CamTransitionType { NONE, EASE, FADEIN };

// One moment of play as the camera films it. A game state makes it through the camera manager, says whom it is about, and
// cuts to it; it tells once when its moment is over, and never after it was cancelled.
class GolfCameraSequence : public Component {
public:
    // --- set before the cut
    Ref<GolferBase> golfer;
    Ref<Ball> ball;
    CamTransitionType transitionType = CamTransitionType::NONE;
    bool enableQuickTransition = false;
    bool forceFade = false;      // a fade-in begins in black
    bool allowShutdown = true;   // by the manager, when it cuts away
    bool allowDestroy = true;

    Event<> doneEvent;
    void RaiseDoneEvent();

    virtual void Setup();     // takes its place
    virtual void Play() = 0;  // begins
    virtual void Shutdown() {}
    virtual void cancelSequence() { sequenceCancelled = true; }

    // What draws: its own camera, or the one that virtual cameras share.
    virtual engine::Camera* Camera() const { return ownCamera.get(); }
    virtual Node* CameraTransform() const;
    virtual float CameraFOV() const;

    void created() override;

protected:
    bool sequenceCancelled = false;
    Ref<engine::Camera> ownCamera;
    Ref<CameraTransitions> cameraAnimations;
    Ref<BoundaryManager> boundaryManager;  // of the present hole
};

}
