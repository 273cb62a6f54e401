#pragma once
#include <functional>
#include <span>

#include "engine/math/Functions.h"
#include "engine/picture/ParticleSystem.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

using namespace engine;

// Celebrates the ring of a small game in which the ball has come to rest: a column of light stands at the ball, then
// emitters run along the ring from there, both ways and over hill and dale, and meet on the far side. For that the
// ground below all rings is measured ahead, one ray a frame. Feet and seconds of game time; its owner steps it.
class LuckyShotParticles {
public:
    struct Parts {
        Ref<Renderer> celebrationVerticalCylinder;
        std::vector<Ref<Node>> celebrationParticleRoots;  // the first one runs to the left, the others to the right
        std::vector<Ref<ParticleSystem>> celebrationParticles, celebrationColorizedParticles;
        float effectFtPerSecond = 25, verticalGlowTime = 3;
    };
    struct Celebration {
        int ringIdx = 0;
        float radius = 0;
        Color ringColor;
        Vec3 ballPos{0};
        SoundClipTypes traceClip = SoundClipTypes::none, impactClip = SoundClipTypes::none;
        float delayTime = 0;                   // until the emitters start; the light is there at once
        std::function<void()> onCompletion{};  // when they have met; never after a reset
    };

    LuckyShotParticles(Node& parent, Parts parts);  // the parent is the middle of the rings

    void setRingRadiiAndPosition(const Vec3& centerPos, std::span<const float> ringRadii);
    void startCelebrationDelayed(Celebration celebration);
    void updateRaycasts();
    void updateAnimation();
    void reset();

    // How far the ground stands above the middle at an angle from its x towards its z axis.
    float elevation(int ringIdx, float angRadians) const;

private:
    enum class Phase { idle, delayed, running };
    struct MeasuredRing {
        float radiiSampled = 0;
        std::vector<float> relativeElevation;  // evenly around it
        float radiansPerCast() const { return 2 * pi / float(relativeElevation.size()); }
    };
    void startCelebration();
    void updateCelebrationRing();
    void updateVerticalGlowAnimation();
    void endCelebration();
    void showGlow(float intensity);

    Ref<Node> parent;
    Parts parts;
    Phase phase = Phase::idle;
    Celebration now;
    float delayLeft = 0, progress = 0;  // of the way that each emitter has
    float glowLeft = 0, glowIntensity = 0;
    float startAngle = 0;

    Vec3 cachedCenterPos{0};
    std::vector<MeasuredRing> rings;
    std::size_t nextRing = 0, nextPoint = 0;
};

}
