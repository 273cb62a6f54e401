#pragma once
#include <algorithm>

#include "camera/CameraTransitions.h"
#include "core/collections/Pair.h"
#include "core/events/EventBus.h"
#include "engine/picture/Camera.h"
#include "physics/finders/GolferBase.h"
#include "physics/ground/BoundaryManager.h"

namespace Game {

class GolfCameraSequence;

// A sequence has become the current one and begins now; none when the cameras were reset.
struct CameraCutToSequenceEvent : EventBase {
    explicit CameraCutToSequenceEvent(GolfCameraSequence* sequence) : cutCameraSequence(sequence) {}
    GolfCameraSequence* const cutCameraSequence;
};

enum class CamTransitionType {
    NONE,     // keeps the view that the last camera had
    FADEIN,   // from black, at its own place
    EASE,     // moves there from where the last camera was
    FADEOUT,  // the same, while the picture turns black
};

struct CamProperties {
    Vec3 position{0}, lookAtPosition{0};
    float fov = 0;
};

// One moment of play as the camera films it. A game state makes it through the camera manager, says whom it is about,
// and cuts to it; it tells once when its moment is over, and never after it was cancelled. Feet, degrees, seconds.
class GolfCameraSequence : public Component {
public:
    // --- set before the cut
    Ref<GolferBase> golfer;
    Ref<Ball> ball;
    CamTransitionType transitionType = CamTransitionType::NONE;
    bool enableQuickTransition = false;
    bool forceFade = false;     // a fade-in begins in black
    bool allowShutdown = true;  // by the manager, when it cuts away
    bool allowDestroy = true;
    Ref<GolfCameraSequence> partOf;  // the one that cuts to this one, and that goes when the manager cuts elsewhere

    Event<> doneEvent;
    void RaiseDoneEvent();

    virtual void Setup() { boundaryManager = world().part<CurrentHole>().boundaryManager; }  // takes its place
    virtual void Play() = 0;                                                                 // begins
    virtual void Shutdown() {}
    virtual void cancelSequence();

    // What draws: its own camera, or the one that virtual cameras share.
    virtual engine::Camera* Camera() const { return ownCamera.get(); }
    virtual Node* CameraTransform() const { return Camera() ? &Camera()->node() : nullptr; }
    virtual float CameraFOV() const { return Camera() ? Camera()->field : 60; }

    // --- the player looks around. All stay inside the camera boundary of the hole and above its ground.
    virtual void pan(const Vec3& panPosition);      // to this place; nothing when that is too far from the hole
    virtual void rotateDelta(float rotationDelta);  // around the ground that it looks at
    virtual void rotateAroundPoint(float rotationDelta, const Vec3& rotateAroundPoint, const Vec3& lookAtPoint);
    virtual void zoom(float zoomDelta);           // along the view
    virtual void twoFingerZoom(float zoomDelta);  // tilts, and comes nearer to the ground that it looks at
    virtual void combinedPinchZoom(float pinchDelta);
    void CheckCameraOOB();  // from outside the hole back to its border, towards the ball

    // The standard view from behind the ball to a target, never below the ground; without a field of view.
    virtual CamProperties getCameraProperties(const Vec3& ballPosition, const Vec3& tgtPosition) const;

    void created() override { ownCamera = node().get<engine::Camera>(); }

protected:
    // How far the standard view stands from the ball, and how far ahead of it it looks.
    virtual Pair<float, float> getCamAndLookAtDistancesFromBall() const { return {3.239f, 1.7f}; }
    virtual void setFov(float fov);
    CameraPose pose() const { return {node().position(), node().rotation(), CameraFOV(), {}}; }
    void show(const CameraPose& pose);
    float aspect() const;  // of the picture

    // Begins from the last camera's view as the type says. Rejects when the move is killed.
    Promise<> transitionTo(const CamProperties& properties, float duration, CamTransitionType type);
    Promise<> moveTo(const CamProperties& properties, float duration);  // from where it stands, without any fade
    void killTransitions() { cameraAnimations.kill(); }
    bool takeLastView();                         // false when there was no camera before
    void raiseDoneAfter(const Promise<>& move);  // not when the move is killed
    float transitionTime() const;

    static Vec3 moveAboveTerrain(const Vec3& position, const Vec3& positionToUseWhenTerrainIsNotFound);
    Vec3 clampInsideCameraBoundary(const Vec3& newPosition, const Vec3& previousPosition) const;
    // How far `camera` has to go back along its view until all these points are in it.
    static float getDistanceToPullBack(const std::vector<Vec3>& boundingPositions, const View& camera);

    bool sequenceCancelled = false;
    Ref<engine::Camera> ownCamera;
    Ref<BoundaryManager> boundaryManager;  // of the present hole
    CameraTransitions cameraAnimations{*this};

private:
    void stand(const Vec3& newPosition);
};

// How wide a picture is: 0 for upright ones, up to a tablet's; 1 from 4:3 on, where more is seen beside the hole than of
// it.
inline float wideness(float aspect) {
    constexpr float tablet = 3.0f / 4, wide = 4.0f / 3;
    return std::clamp((aspect - tablet) / (wide - tablet), 0.0f, 1.0f);
}

}
