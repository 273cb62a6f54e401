#pragma once
#include <array>
#include <optional>
#include <span>

#include "engine/picture/Projector.h"
#include "presentation/effects/LuckyShotParticles.h"

namespace Game {

class Ball;

// Up to five rings on the ground around a pin; the first one is the innermost. Only rings that are on the board can be
// hit, and a ball counts for the smallest of them around it. Rings light up below a rolling ball. The ring in which the
// ball comes to rest is celebrated and leaves the board. Feet.
class LuckyShotRingsController : public Component {
public:
    static constexpr int cMAX_RING_COUNT = 5;
    static constexpr float cMAX_ELEVATION_TO_GLOW = 50;  // feet above the middle; a higher ball lights nothing

    // Rings without a radius, or not in `ringsActivated`, are not on the board. The others appear with `animateOn`.
    void init(int ringCount, std::span<const float> customRingRadii, const std::vector<bool>& ringsActivated,
              std::optional<float> customRingEdgeWidth = {}, std::optional<float> customBloomIntensity = {});
    void reset();  // empties the board and ends a celebration at once
    void setPosition(const Vec3& position);
    void setBallTransform(Node* ball) { ballTransform = ball; }  // the ball that can win a ring

    // One ring after the other: they appear from the innermost outwards, and disappear from the outermost inwards.
    void animateOn();
    void animateOff() { allowAnimateOff = true; }
    void animateRingOff(int ringIdx);  // takes it off the board

    std::optional<int> getRingIndexAtPosition(const Vec3& position) const;  // none without a ball
    float getDistanceToBoard(const Vec3& position) const;  // feet from the largest ring on the board; 0 inside it
    bool isOnBoard(int ringIdx) const { return rings.at(std::size_t(ringIdx)).activation; }

    static SoundClipTypes getRingTargetLockSound(int ringIdx);
    static SoundClipTypes getRingTargetImpactSound(int ringIdx);
    static SoundClipTypes getRingRolloverSound(int ringIdx);
    static SoundClipTypes getCrowdAudio(int index);
    static float sCurveOvershoot0(float x, float overshoot) {
        return x * x * (3 - overshoot) + (overshoot - 2 * x * x) * x;
    }

    void created() override;
    void update() override;
    static void describe(auto& f) {
        using Rings = LuckyShotRingsController;
        f("ringColors", &Rings::ringColors), f("ringParticleColors", &Rings::ringParticleColors);
        f.optional("ringAnimateOnRate", &Rings::ringAnimateOnRate);
        f.optional("ringAnimateOffRate", &Rings::ringAnimateOffRate);
        f.optional("ringGlow0Rate", &Rings::ringGlow0Rate), f.optional("ringGlow1Rate", &Rings::ringGlow1Rate);
        f.optional("particleDelayTime", &Rings::particleDelayTime);
        f.optional("celebrationEffectFtPerSecond", &Rings::celebrationEffectFtPerSecond);
        f.optional("verticalGlowTime", &Rings::verticalGlowTime);
        f("projector", &Rings::projector);
        f("celebrationVerticalCylinder", &Rings::celebrationVerticalCylinder);
        f("celebrationParticleRoots", &Rings::celebrationParticleRoots);
        f("celebrationParticles", &Rings::celebrationParticles);
        f("celebrationColorizedParticles", &Rings::celebrationColorizedParticles);
    }

private:
    struct RingRuntimeState {
        float radius = 0;
        bool activation = false, glow0 = false, glow1 = false;  // on the board; below the ball; the ball stopped in it
        float activationSmooth = 0, smoothGlow0 = 0, smoothGlow1 = 0;  // how far each of them is faded in
    };
    std::span<RingRuntimeState> counted() { return {rings.data(), std::size_t(ringCount)}; }
    void handleBallStopped(Ball& ball);
    void startBallStoppedCelebration(const Vec3& ballPosition, int ringIdx);
    void animationStep();
    void lightBelowBall();
    void enterRing(std::optional<int> ringIdx);
    void updateParticles();
    void updateShader();

    // --- set by the blueprint
    std::vector<Color> ringColors, ringParticleColors;
    // Rings a second.
    float ringAnimateOnRate = 1, ringAnimateOffRate = 1;
    float ringGlow0Rate = 5, ringGlow1Rate = 3;  // share of the remaining way, per second
    float particleDelayTime = 2;                 // seconds after the ball has stopped
    float celebrationEffectFtPerSecond = 25, verticalGlowTime = 3;
    Ref<Projector> projector;
    Ref<Renderer> celebrationVerticalCylinder;
    std::vector<Ref<Node>> celebrationParticleRoots;
    std::vector<Ref<ParticleSystem>> celebrationParticles, celebrationColorizedParticles;

    std::array<RingRuntimeState, cMAX_RING_COUNT> rings;
    int ringCount = cMAX_RING_COUNT;
    int currentRingBallIsOn = 0;  // kept from one shot to the next
    bool allowAnimateOn = false, allowAnimateOff = false, ballBounced = false;
    std::optional<float> ringEdgeWidth, bloomIntensity;
    std::optional<LuckyShotParticles> particles;
    Ref<Node> ballTransform;
};

}
