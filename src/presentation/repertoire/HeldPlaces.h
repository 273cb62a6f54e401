#pragma once
#include "engine/world/Component.h"
#include "engine/world/Node.h"

// Each holds its node in a place or direction, frame by frame.
namespace Game {

using namespace engine;

// Shines towards the camera, as if mirrored by level water.
class WaterLight : public Component {
public:
    Vec3 LightOffset{0};  // turns it further, unless it is zero
    Ref<Node> currentCam;
    void lateUpdate() override;
    static void describe(auto& f) {
        f.optional("LightOffset", &WaterLight::LightOffset);
        f("currentCam", &WaterLight::currentCam);
    }
};

// Just below the height 0, under its parent; the first one looks along -x.
class BallShadowForce : public Component {
public:
    void update() override;
    static void describe(Fields<BallShadowForce>&) {}
};
class TargetShadowForce : public Component {
public:
    void update() override;
    static void describe(Fields<TargetShadowForce>&) {}
};

class ForceDown : public Component {
public:
    void update() override;
    static void describe(Fields<ForceDown>&) {}
};

// Circles what it looks at, ever faster up to `maxSpeed`.
class RotateAndLook : public Component {
public:
    Ref<Node> target;
    float maxSpeed = 10;  // degrees a second
    void enabled() override { speed = 0; }
    void update() override;
    static void describe(auto& f) {
        f("target", &RotateAndLook::target);
        f.optional("maxSpeed", &RotateAndLook::maxSpeed);
    }

private:
    float speed = 0;
};

// A bird that circles a point.
class BirdAnimation : public Component {
public:
    float speedMin = 40, speedMax = 70;  // the slower the larger
    Vec3 CenterOfPath;

    static Vec3 RotatePointAroundPivot(const Vec3& point, const Vec3& pivot, const Vec3& angles);
    void started() override;
    void update() override;
    static void describe(auto& f) {
        f.optional("speedMin", &BirdAnimation::speedMin);
        f.optional("speedMax", &BirdAnimation::speedMax);
        f.optional("CenterOfPath", &BirdAnimation::CenterOfPath);
    }

private:
    float speed = 1;
    bool isClockwise = false;
};

}
