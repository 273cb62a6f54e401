#pragma once
#include "engine/math/Curve.h"
#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Where the ball is meant to come down: two rings on the ground, as wide as the shot may stray with this
// club and ball. Feet.
class TargetAimer : public Component {
public:
    static TargetAimer* current();  // the one on the course; none before the first hole

    Event<> onTargetPositionUpdated;  // after each setPosition

    // Both are also published on the event bus, even if nothing changes: recordings need that.
    void setPosition(const Vec3& position);
    void setRadius(float radius);
    Vec3 Position() const { return node().position(); }
    float radius() const { return ringRadius; }

private:
    void lateUpdate() override;
    void disabled() override;
    float ringRadius = 0;
};

// Marks how far the present club reaches, while the player aims beyond it.
class TargetRedLine : public Component {
public:
    static TargetRedLine* current();
    // Lies across the line from the ball, `radius` feet to each side.
    void setPosition(const Vec3& tgtPosition, const Vec3& ballPosition, float radius);

private:
    void lateUpdate() override;
    void disabled() override;
    Vec3 ball{0};
    float halfLength = 0;
};

// What the player holds while aiming: a grip around the aimed place, which has the same size on the screen from
// anywhere. Its four arrows move apart while it is held, and breathe. Feet, seconds, degrees.
class FDCAimer : public Component {
public:
    enum class FDCState { Passive, Active };

    // The one on the course; none before the first hole.
    static FDCAimer* current();

    float Radius = 1;          // where a finger takes hold, in units of the scale
    float MinSizeFactor = 15;  // at this distance the scale is 1
    float RotationSpeed = 30;
    float BreathCycle = 1;
    Curve BreathCurve;             // over one cycle
    float TransitionStep = 0.05f;  // of the spacing, each frame
    float MinSpacing = 0.3f, MaxSpacing = 0.38f;
    float shakeSpeed = 60, shakeAmount = 0.75f;

    Event<> onFDCPositionUpdated;  // after each setPosition

    Vec3 Position() const { return node().position(); }
    void setPosition(const Vec3& position);
    float CursorRadius() const { return node().localScale().x * Radius; }
    FDCState CurrentState() const { return state; }
    void SetFDCState(FDCState newState);
    void setShake(bool isEnabled) { shake = isEnabled; }  // while the aim is out of reach

    static void describe(Fields<FDCAimer>& f);

private:
    void enabled() override { update(); }
    void update() override;
    void lateUpdate() override;
    void disabled() override;
    void step();

    FDCState state = FDCState::Passive;
    float spacing = 0;
    bool inTransition = false;
    double transitionFinishedTime = 0;
    bool shake = false;
    Vec3 startingShakePos{0};
};

}
