#pragma once
#include "camera/GolfCameraSequence.h"
#include "engine/picture/VirtualCamera.h"
#include "physics/course/CourseParts.h"

namespace Game {

// Owns the view on the course: at most one sequence films at a time. Game states make theirs by name and cut to it; the
// one before is destroyed, and the new one may begin from where it stood.
class GolfCameraManager : public SceneBehaviourSingleton<GolfCameraManager>, public HoleCameraApi {
public:
    static constexpr float FADE_DURATION_LONG = 1, TRANSITIONS_DURATION = 1.5f, TRANSITIONS_QUICK_DURATION = 0.5f;
    static constexpr float NORMAL_CLOSENESS = 1, INCREASED_CLOSENESS = 2;
    static constexpr float PUTT_ANIMATION_FOV = 52;

    // Where the cameras of aiming, swing and putt stand: feet and degrees. A closeness of 2 shows half the field from
    // twice the distance. A part of the world.
    struct Tuning {
        Vec3 SWING_CAMERA_OFFSET_VEC{0, 4, 20}, PUTTING_CAMERA_OFFSET_VEC{0, 4, 11};
        int SWING_CAMERA_FOV = 44, AIMING_CAMERA_FOV = 70, PUTTING_CAMERA_FOV = 44;
        float SwingCameraCloseness = 1, AimingCameraCloseness = 1, PuttingCameraCloseness = 1;

        Vec3 SwingCameraOffsetVec() const { return SWING_CAMERA_OFFSET_VEC * Vec3(1, 1, SwingCameraCloseness); }
        Vec3 PuttingCameraOffsetVec() const { return PUTTING_CAMERA_OFFSET_VEC * Vec3(1, 1, PuttingCameraCloseness); }
        float SwingCameraFov() const { return float(SWING_CAMERA_FOV) / SwingCameraCloseness; }
        float AimingCameraFov() const { return float(AIMING_CAMERA_FOV) / AimingCameraCloseness; }
        float PuttingCameraFov() const { return float(PUTTING_CAMERA_FOV) / PuttingCameraCloseness; }
    };
    static Tuning& tuning() { return World::current().part<Tuning>(); }

    // The pose that the next sequence may begin from, kept as a value: its camera is gone. A field of 0: there is none,
    // and the next one fades in.
    struct PreviousCamera {
        Vec3 position{0};
        Quat rotation{1, 0, 0, 0};
        float field = 0;
    };
    PreviousCamera previousCamera;
    Vec3 replayCameraPosition{0};  // where a shot camera begins in a replay
    Quat replayCameraRotation{1, 0, 0, 0};
    float puttingCamFov = 0;  // the last one that a putt was lined up with

    // For trying out the tuning: the swing camera takes its place anew in each frame, or once.
    bool allowCameraTuning = false, triggerCameraUpdate = false;

    // Films whole shots from beside the ball while it is set: for trying out.
    struct UACamera {
        Vec3 offset{0}, damp{0};      // feet from the ball; seconds
        float offsetMovementMax = 0;  // feet that the offset may drift with the ball, in steps of 1 / divider
        float offsetMovementDivider = 0;
    };
    std::optional<UACamera> uaCamera;

    // Makes a sequence, but neither sets it up nor plays it. The two flight cameras come from blueprints that hold
    // their sequence: the answer is none when that is of another class.
    template <class T>
    T* CreateSequence(const std::string& name) {
        if (const char* blueprint = blueprintWithSequence(name)) return instantiate(blueprint, name).findBelow<T>();
        return &instantiate("GolfCamera", name).add<T>();
    }
    template <class T>
    T* CreateSequenceFromBlueprint(const std::string& blueprintName) {
        return instantiate(blueprintName, blueprintName).findBelow<T>();
    }
    // For special moments: a drive without fault, the hole with one stroke, a putt that drops.
    GolfCameraSequence* CreatePerfectShotCameraSequence() { return createSpecial("PerfectShotCamera"); }
    GolfCameraSequence* CreateHoleInOneCameraSequence() { return createSpecial("HoleInOneCamera"); }
    GolfCameraSequence* CreateBlingPuttCameraSequence() { return createSpecial("ClosePuttingShotCamera"); }

    void CutToSequence(GolfCameraSequence& sequence);
    void CutToExistingSequence(GolfCameraSequence& sequence);  // without its Setup: it was set up before
    // The other way round than a cut: the new one begins before the old one goes.
    void CrossFade(GolfCameraSequence& fromSequence, GolfCameraSequence& toSequence);
    // Two films beside each other, of which the left one takes this share of the picture. What is asked about the view
    // is answered by the third. The next cut ends both.
    void SetupSplitCamera(GolfCameraSequence& leftCam, GolfCameraSequence& rightCam, float splitRatio,
                          GolfCameraSequence& defaultCam);
    void reset();                                                      // nothing films any more
    void resetPreviousCamera() override { previousCamera.field = 0; }  // after a hole has loaded

    // The camera that films now; none outside a round.
    static engine::Camera* filming() { return instance() ? instance()->CurrentCamera() : nullptr; }
    GolfCameraSequence* CurrentSequence() const { return current.get(); }
    engine::Camera* CurrentCamera() const { return current ? current->Camera() : nullptr; }
    Node* CurrentCameraTransform() const { return current ? current->CameraTransform() : nullptr; }
    float CurrentCameraFOV() const { return current ? current->CameraFOV() : 60; }

    // What all sequences with virtual cameras share; none while the game's scene is missing. Their node is active while
    // one of them films.
    CameraBrain* CMBrain();
    engine::Camera* CMMainCamera();

    // --- for the hole
    Node* currentCamera() const override { return CurrentCameraTransform(); }
    Ball* ballInView() const override { return current ? current->ball.get() : nullptr; }
    bool isInView(const Vec3& place) const override;

    void created() override;

private:
    static const char* blueprintWithSequence(const std::string& name);
    GolfCameraSequence* createSpecial(const std::string& blueprint) {
        return CreateSequenceFromBlueprint<GolfCameraSequence>(blueprint);
    }
    Node& instantiate(const std::string& blueprint, const std::string& name);
    void leaveCurrent(const GolfCameraSequence* next);
    void begin(GolfCameraSequence& sequence);
    void seeTheGrass();
    void seeTheBall();

    Ref<GolfCameraSequence> current;
    std::vector<Ref<GolfCameraSequence>> halves;  // of a split picture
    Ref<CameraBrain> brain;
};
}
