/*
 * Steps a celebration through a delay, a run along the ring and an end, with a column of light
 * that keeps its own time beside these phases. The owner calls setRingRadiiAndPosition first, then
 * updateRaycasts once for each ground point, and updateAnimation in each frame. The rays fill the
 * heights that elevation later blends to keep the emitters on the ground. Phase decides what a
 * frame does, and reset returns to idle from anywhere but keeps the measured ground.
 */
#include "presentation/effects/LuckyShotParticles.h"

#include "engine/physics/PhysicsScene.h"
#include "engine/picture/Material.h"
#include "physics/ground/GolfGameLayers.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

namespace {

// A column of light on a rod: brightest in its middle and at its foot, and never thinner than a few units on the
// screen.
constexpr std::string_view columnVertex = R"(
layout(location = 0) in vec3 point;
uniform mat4 place;
out vec3 at;
out vec3 out_;
out float high;
void main() {
    vec3 foot = place[3].xyz;
    float unit = (length(eye.xyz - foot) * eye.w + eyeRight.w) * eyeUp.w;
    float wider = max(1.0, 20.0 * unit / length(place[0].xyz));
    at = (place * vec4(point * vec3(wider, 1.0, wider), 1.0)).xyz;
    out_ = vec3(point.x, 0.0, point.z);
    high = point.y;
    gl_Position = toClip * vec4(at, 1.0);
})";
// Brightness falls with the square of the cosine between the surface's outward direction and the
// eye, so the edges vanish softly. It also falls with the square of the height: half way up, a
// quarter is left. The 1e-6 avoids a division by zero on the axis.
constexpr std::string_view columnFragment = R"(
in vec3 at;
in vec3 out_;
in float high;
out vec4 color_;
void main() {
    vec2 towards = normalize(eye.xz - at.xz);
    float middle = clamp(dot(out_.xz, towards) * inversesqrt(max(dot(out_.xz, out_.xz), 1e-6)), 0.0, 1.0);
    vec4 light = painted(vec2(0.5));
    color_ = vec4(shown(light.rgb), light.a * middle * middle * (1.0 - high) * (1.0 - high));
})";
const ShaderKind columnShader("lightColumn", columnVertex, columnFragment);

constexpr float ftPerRaycast = 2.25f;    // along a ring
constexpr float raycastElevation = 10;   // feet above the middle from which the ground is looked for, and as far below
constexpr float cylinderDepth = 0.075f;  // feet that the light begins below the ball
constexpr float glowRise = 3;            // share of the missing light that comes in a second
constexpr float sameRadius = 0.1f;       // feet within which a ring need not be measured again

Vec3 onRing(float radius, float angle) { return {radius * cosine(angle), 0, radius * sine(angle)}; }

void play(SoundClipTypes clip) {
    if (clip != SoundClipTypes::none) GameSoundManager::play(clip);
}

}

LuckyShotParticles::LuckyShotParticles(Node& parent, Parts parts) : parent(parent), parts(std::move(parts)) { reset(); }

void LuckyShotParticles::reset() {
    for (auto& each : parts.celebrationParticles)
        if (each) each->stop(), each->clear();
    phase = Phase::idle;
    // Drops onCompletion without calling it.
    now = {};
    glowLeft = 0;
    showGlow(0);
    if (parts.celebrationVerticalCylinder) parts.celebrationVerticalCylinder->setEnabled(false);
}

// --- the ground

void LuckyShotParticles::setRingRadiiAndPosition(const Vec3& centerPos, std::span<const float> ringRadii) {
    // While the emitters run, updateCelebrationRing places them, and moving them here would pull
    // them off the ring.
    if (phase != Phase::running)
        for (auto& root : parts.celebrationParticleRoots) root->setPosition(parent->position());
    auto isMeasured = [](const MeasuredRing& ring, float radius) {
        return std::abs(ring.radiiSampled - radius) <= sameRadius;
    };
    // Called again with the same centre and nearly the same radii, this keeps the heights.
    // Otherwise a caller that repeats it in each frame would restart the measuring and never get
    // past the first points.
    if (centerPos == cachedCenterPos && std::ranges::equal(rings, ringRadii, isMeasured)) return;
    cachedCenterPos = centerPos;
    rings.clear();
    // A radius of 9 feet is 56.5 feet around, which at 2.25 feet a ray makes 26 points. Radius 0
    // still gets one, since elevation divides into the list and needs it not to be empty. Heights
    // are 0 until measured.
    for (float radius : ringRadii)
        rings.push_back(
            {radius, std::vector<float>(std::size_t(std::max(1.0f, std::ceil(2 * pi * radius / ftPerRaycast))))});
    nextRing = nextPoint = 0;
}

// Measures one point and moves on, so 26 points take 26 calls. A ray that hits nothing within 10
// feet above or below leaves the height at 0, level with the middle.
void LuckyShotParticles::updateRaycasts() {
    if (nextRing == rings.size()) return;
    MeasuredRing& ring = rings[nextRing];
    const Vec3 from =
        cachedCenterPos + onRing(ring.radiiSampled, float(nextPoint) * ring.radiansPerCast()) + up * raycastElevation;
    ColliderHit hit;
    if (parent->world().part<PhysicsScene>().rayCast(from, -up, 2 * raycastElevation, GolfGameLayers::terrain(), hit))
        ring.relativeElevation[nextPoint] = hit.point.y - cachedCenterPos.y;
    if (++nextPoint == ring.relativeElevation.size()) ++nextRing, nextPoint = 0;
}

float LuckyShotParticles::elevation(int ringIdx, float angRadians) const {
    if (ringIdx < 0 || std::size_t(ringIdx) >= rings.size()) return 0;
    const auto& heights = rings[std::size_t(ringIdx)].relativeElevation;
    // Subtracting the floor brings any angle into one turn, negative ones too. With 26 heights,
    // -pi/2 is a turn of -0.25, becomes 0.75 and gives 19.5, half way between heights 19 and 20.
    // The remainders below join the last point to the first.
    const float turn = angRadians / (2 * pi), at = (turn - std::floor(turn)) * float(heights.size());
    const std::size_t below = std::size_t(at) % heights.size(), above = (below + 1) % heights.size();
    return glm::mix(heights[below], heights[above], at - std::floor(at));
}

// --- the celebration

void LuckyShotParticles::startCelebrationDelayed(Celebration celebration) {
    // Replaces a celebration that is still under way, whose onCompletion is then not called.
    now = std::move(celebration);
    const Vec3 ball = now.ballPos - parent->position();
    startAngle = arcTangent2(ball.z, ball.x);
    for (auto& each : parts.celebrationColorizedParticles) each->startColor = now.ringColor;
    if (auto& cylinder = parts.celebrationVerticalCylinder) {
        cylinder->node().setPosition(now.ballPos - up * cylinderDepth);
        cylinder->setEnabled(true);
    }
    showGlow(0);
    glowLeft = parts.verticalGlowTime;
    delayLeft = now.delayTime;
    phase = Phase::delayed;
}

void LuckyShotParticles::updateAnimation() {
    // Starting sets the phase to running, so the emitters take their first step in this same
    // frame. The glow below does not depend on the phase and may outlast the ring.
    if (phase == Phase::delayed && (delayLeft -= parent->world().time.delta) < 0) startCelebration();
    if (phase == Phase::running) updateCelebrationRing();
    if (glowLeft > 0) updateVerticalGlowAnimation();
}

void LuckyShotParticles::startCelebration() {
    for (auto& each : parts.celebrationParticles) each->play();
    play(now.traceClip);
    progress = 0;
    phase = Phase::running;
}

void LuckyShotParticles::updateCelebrationRing() {
    // Each emitter has half the ring to go: at radius 10 that is 31.4 feet, or about 1.3 seconds
    // at 25 feet a second. Radius 0 would divide by zero, so it takes one second instead.
    const float rate = now.radius > 0 ? parts.effectFtPerSecond / (now.radius * pi) : 1;
    progress += rate * parent->world().time.delta;
    for (std::size_t i = 0; i < parts.celebrationParticleRoots.size(); ++i) {
        const float angle = (i == 0 ? pi : -pi) * progress + startAngle;
        // Heights are relative to the centre given to setRingRadiiAndPosition but are added to the
        // parent's position, so the two must be the same point.
        parts.celebrationParticleRoots[i]->setPosition(parent->position() + onRing(now.radius, angle) +
                                                       up * elevation(now.ringIdx, angle));
    }
    if (progress >= 1) endCelebration();
}

void LuckyShotParticles::endCelebration() {
    phase = Phase::idle;
    play(now.impactClip);
    for (auto& each : parts.celebrationParticles) each->stop();
    // The phase is already idle and the callback taken out, so it may start the next celebration
    // from here without this one overwriting it.
    if (auto completed = std::exchange(now.onCompletion, nullptr)) completed();
}

void LuckyShotParticles::showGlow(float intensity) {
    glowIntensity = intensity;
    if (parts.celebrationVerticalCylinder) parts.celebrationVerticalCylinder->values.set("_Intensity", intensity);
}

// It comes quickly, and goes in its last second.
void LuckyShotParticles::updateVerticalGlowAnimation() {
    const float seconds = parent->world().time.delta;
    glowLeft -= seconds;
    // At 60 frames a second each step adds a twentieth of what is missing: 0.05, then 0.0975. The
    // limit of 1 keeps a long frame from overshooting. In the last second the intensity is simply
    // the time left.
    showGlow(glowLeft > 1 ? glm::mix(glowIntensity, 1.0f, std::min(glowRise * seconds, 1.0f))
                          : std::max(glowLeft, 0.0f));
    if (glowLeft <= 0 && parts.celebrationVerticalCylinder) parts.celebrationVerticalCylinder->setEnabled(false);
}

}
