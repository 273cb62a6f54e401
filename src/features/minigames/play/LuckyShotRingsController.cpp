/*
 * Shows the rings around the pin through a projector, follows the ball across them and takes a won
 * ring off the board. The ball's events and update work together: a bounce allows the ring below
 * the ball to light up, and a stop inside a ring starts a celebration, at whose end the ring is
 * switched off. Each ring has switches that change at once and smoothed values that follow them
 * over time; hits depend on the switches, the picture on the smoothed values. init sets up a board
 * but leaves it unseen until animateOn is called. The rings must be ordered from the innermost
 * outwards, since the hit test takes the first one that fits.
 */
#include "features/minigames/play/LuckyShotRingsController.h"

#include "engine/picture/Material.h"
#include "physics/ball/Ball.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

using enum SoundClipTypes;

namespace {

const ComponentClass<LuckyShotRingsController> ringsClass("LuckyShotRingsController");

// Hands on the world position, because the fragment shader measures the distance from the centre
// of the rings on the ground, not on the screen.
constexpr std::string_view ringsVertex = R"(
layout(location = 0) in vec3 point;
uniform mat4 place;  // of what they lie on
out vec3 at;
void main() {
    at = (place * vec4(point, 1.0)).xyz;
    gl_Position = toClip * vec4(at, 1.0);
})";

// Each ring is a tinted band and a line around it. Where one has left the board, the next one reaches further in. The
// lines carry ball markers on four sides: four on the innermost, one fewer on each further one.
constexpr std::string_view ringsFragment = R"(
in vec3 at;
out vec4 color_;
uniform float _RingCount, _HardEdgeWi, _BloomIntensity;
uniform vec4 _RingCenter;
uniform vec4 _RingRadii[5], _RingColors[5];
uniform vec4 _RingState[5];  // how much of it is there, lit below the ball, lit because the ball has stopped in it

void lay(inout vec4 result, vec3 over, float share) { result = vec4(shown(over), 1.0) * share + result * (1.0 - share); }

void main() {
    vec2 from = at.xz - _RingCenter.xz, towards = eye.xz - _RingCenter.xz + vec2(1e-3, 0.0);
    float far = length(from);
    // Feet of a unit of the canvas: across the rings as they lie here, and of what stands upright there.
    float unit = max(length(vec2(dFdx(far), dFdy(far))) * eyeUp.w, 1e-4);
    float upright = (length(eye.xyz - _RingCenter.xyz) * eye.w + eyeRight.w) * eyeUp.w;
    float turn = atan(from.y, from.x) - atan(towards.y, towards.x);
    turn = mod(turn + 0.7854, 1.5708) - 0.7854;

    vec3 band = #cream;
    float share = 0.0;
    vec4 lines = vec4(0.0);
    for (int i = int(_RingCount) - 1; i >= 0; --i) {
        float here = _RingState[i].x, lit = _RingState[i].y, won = _RingState[i].z;
        if (here <= 0.0) continue;
        float radius = _RingRadii[i].x * mix(0.8, 1.0, 1.0 - pow(1.0 - here, 3.0));
        vec3 tint = _RingColors[i].rgb;
        float inside = (1.0 - smoothstep(radius - 0.7 * unit, radius + 0.7 * unit, far)) * here;
        band = mix(band, mix(tint, #cream, 0.45 + 0.25 * lit + 0.35 * won), inside);
        share = mix(share, 0.34 + _BloomIntensity * (0.20 * lit + 0.36 * won), inside);
        lines *= 1.0 - inside;  // those of larger rings do not run through smaller ones

        float edge = abs(far - radius), wide = max(_HardEdgeWi, 3.6 * unit);
        lay(lines, #ink, 0.4 * here * (1.0 - smoothstep(wide + unit, wide + 3.0 * unit, edge)));
        lay(lines, mix(tint, #cream, 0.25 * max(lit, won)), here * (1.0 - smoothstep(wide - 0.5 * unit, wide + 0.5 * unit, edge)));

        float marker = clamp(0.04 * radius, 5.0 * upright, 14.0 * upright), between = 2.9 * marker;
        float count = max(4.0 - float(i), 0.0), along = turn * radius / between + (count - 1.0) * 0.5;
        float off = length(vec2((along - clamp(round(along), 0.0, count - 1.0)) * between, far - radius));
        float shows = here * step(0.5, count) * step(marker * 8.0, radius), soft = max(fwidth(off), 1e-4);
        lay(lines, #ink, shows * (1.0 - smoothstep(marker * 1.35, marker * 1.35 + soft, off)));
        lay(lines, #paper, shows * (1.0 - smoothstep(marker, marker + soft, off)));
    }
    vec4 result = vec4(shown(band), 1.0) * share;
    color_ = lines + result * (1.0 - lines.a);
})";

// The name must match the one that created gives to the material. The shader goes from the
// outermost ring to the innermost, so that smaller rings cover larger ones. It folds the angle
// into a quarter turn around the direction of the eye, so the markers repeat on four sides and one
// group faces the viewer. A ring grows while it appears: at a state of 0.5 the cubic gives 0.875,
// which is 0.975 of its radius. Its arrays hold five rings, and the fifth has no markers, as its
// count is 4 - 4 = 0.
const ShaderKind ringsShader("targetRings", ringsVertex, ringsFragment);

// Used where init was given no value of its own.
constexpr float usualEdgeWidth = 0.18f, usualBloom = 1;
constexpr float aroundRings = 1.05f;  // of the largest radius: room for its line

// What all rings know about the present shot. The world keeps one, because one set of rings replaces the other.
struct RingSounds {
    // The first is set once the ball has touched an active ring. The second silences the rollover
    // sounds and the disappointed crowd, but not the celebration. Both start afresh with each
    // launch.
    bool currentShotWasInRing = false, dontPlaySoundSFX = false;
};

// The clips are listed from the innermost ring outwards. An index outside 0 to 3 gets the last
// one, so both -1 and 4 give clip 3 and the array is not overrun.
SoundClipTypes byRing(int ringIdx, std::array<SoundClipTypes, 4> clips) {
    return clips[std::size_t(ringIdx < 0 || ringIdx > 3 ? 3 : ringIdx)];
}

// Covers a share of the remaining way, so it starts fast and slows down. With a rate of 5 and
// frames of 0.02 seconds the share is 0.1, and a value goes from 0 to 0.1 and then to 0.19. The
// clamp keeps a long frame from shooting past the target.
void approach(float& value, bool target, float share) {
    value += (float(target) - value) * std::clamp(share, 0.0f, 1.0f);
}

}

// The clip numbers run against the ring indexes: ring 0 gets number 4, ring 3 and those beyond get
// number 1. The impact and rollover sounds follow the same order.
SoundClipTypes LuckyShotRingsController::getRingTargetLockSound(int ringIdx) {
    return byRing(ringIdx, {Golf_UI_Lucky_TargetLock4, Golf_UI_Lucky_TargetLock3, Golf_UI_Lucky_TargetLock2,
                            Golf_UI_Lucky_TargetLock1});
}
SoundClipTypes LuckyShotRingsController::getRingTargetImpactSound(int ringIdx) {
    return byRing(ringIdx, {Golf_UI_Lucky_TargetImpact4, Golf_UI_Lucky_TargetImpact3, Golf_UI_Lucky_TargetImpact2,
                            Golf_UI_Lucky_TargetImpact1});
}
SoundClipTypes LuckyShotRingsController::getRingRolloverSound(int ringIdx) {
    return byRing(ringIdx,
                  {Golf_UI_Lucky_Rollover4, Golf_UI_Lucky_Rollover3, Golf_UI_Lucky_Rollover2, Golf_UI_Lucky_Rollover1});
}
// Only 1 to 5 have a clip of their own; 0 and any other number fall to the default.
SoundClipTypes LuckyShotRingsController::getCrowdAudio(int index) {
    switch (index) {
        case 1: return GP_CrowdTeeShot;
        case 2: return GP_CrowdNegative;
        case 3: return GP_CrowdAnticipation;
        case 4: return GP_CrowdPositiveNormal;
        case 5: return GP_CrowdPositiveLow;
        default: return GP_CrowdPositiveHigh;
    }
}

void LuckyShotRingsController::created() {
    // Colours that are already there stay; only missing ones are filled up with transparent black.
    // This way each ring index has an entry when a celebration looks up its colour.
    ringColors.resize(cMAX_RING_COUNT, Color{0, 0, 0, 0});
    ringParticleColors.resize(cMAX_RING_COUNT, Color{0, 0, 0, 0});
    if (projector) {
        Material& material = projector->ownMaterial();
        material.shader = "targetRings";
        // The fragment shader puts out colours already multiplied by their alpha, so the blending
        // must not do it again.
        material.blend = Blend::Premultiplied;
        // Stays hidden until animateOn.
        projector->setEnabled(false);
    }
    particles.emplace(node(), LuckyShotParticles::Parts{celebrationVerticalCylinder, celebrationParticleRoots,
                                                        celebrationParticles, celebrationColorizedParticles,
                                                        celebrationEffectFtPerSecond, verticalGlowTime});
    auto& events = Ball::events();
    // A launch begins a new shot: the sounds are allowed again, and nothing lights up before the
    // first bounce.
    events.onBallLaunch.subscribe(this, [this](Ball&) {
        world().part<RingSounds>() = {};
        ballBounced = false;
    });
    events.onBallBounce.subscribe(this, [this](Ball&, const BounceData&) { ballBounced = true; });
    // The event comes from all balls, but only the one that this board follows may win a ring.
    events.onBallStopped.subscribe(this, [this](Ball& ball) {
        if (ballTransform && &ball.node() == ballTransform.get()) handleBallStopped(ball);
    });
    // Must come after the particles are made, because reset uses them.
    reset();
}

// --- the board

void LuckyShotRingsController::init(int newRingCount, std::span<const float> customRingRadii,
                                    const std::vector<bool>& ringsActivated, std::optional<float> customRingEdgeWidth,
                                    std::optional<float> customBloomIntensity) {
    // Goes through all slots, not just the new count, so nothing of an earlier board remains. What
    // the lists do not cover becomes an inactive ring of radius 0: radii of {5, 10} leave the
    // third slot at 0. The smoothed value starts at 0, so each ring can be animated in.
    for (std::size_t i = 0; i < rings.size(); ++i) {
        rings[i].activation = i < ringsActivated.size() && ringsActivated[i];
        rings[i].activationSmooth = 0;
        rings[i].radius = i < customRingRadii.size() ? customRingRadii[i] : 0;
    }
    // Other loops use this count as an index limit, so a wrong number must not get through.
    ringCount = std::clamp(newRingCount, 0, cMAX_RING_COUNT);
    ringEdgeWidth = customRingEdgeWidth;
    bloomIntensity = customBloomIntensity;
    updateParticles();
    updateShader();
}

// Also ends a celebration: it would otherwise take its ring off the new board.
void LuckyShotRingsController::reset() {
    // Only the radius survives; the switches, glows and smoothed values go back to their defaults.
    for (auto& ring : rings) ring = {.radius = ring.radius};
    updateShader();
    particles->reset();
}

void LuckyShotRingsController::setPosition(const Vec3& position) {
    node().setPosition(position);
    // The particles are given the centre separately and have to be told when it moves. The shader
    // gets it with the next updateShader.
    updateParticles();
}

void LuckyShotRingsController::updateParticles() {
    std::vector<float> radii;
    for (auto& ring : counted()) radii.push_back(ring.radius);
    particles->setRingRadiiAndPosition(node().position(), radii);
}

void LuckyShotRingsController::animateOn() {
    if (projector) projector->setEnabled(true);
    // Only starts the process; animationStep does the rest over the next frames. Rings that init
    // left inactive do not appear.
    allowAnimateOn = true;
}

void LuckyShotRingsController::animateRingOff(int ringIdx) {
    if (ringIdx < 0 || ringIdx >= cMAX_RING_COUNT) return;
    // The ring stops counting for hits at once, while its picture remains until animationStep has
    // brought it down to 0.
    rings[std::size_t(ringIdx)].activation = false;
    animateOff();
}

// Returns the first active ring that reaches the position, so with radii in ascending order it is
// the smallest one. Height is ignored, and the edge counts as inside: with radii 5, 10 and 20, a
// ball 3 and 4 away along the two axes gives 25 against 25 and is in ring 0. If ring 0 is already
// gone, the same ball is in ring 1.
std::optional<int> LuckyShotRingsController::getRingIndexAtPosition(const Vec3& position) const {
    // While no ball is followed, no position counts as a hit.
    if (!ballTransform) return std::nullopt;
    const Vec3 off = position - node().position();
    for (int i = 0; i < ringCount; ++i) {
        const auto& ring = rings[std::size_t(i)];
        if (ring.activation && ring.radius * ring.radius >= off.x * off.x + off.z * off.z) return i;
    }
    return std::nullopt;
}

// Measured along the ground from the edge of the largest active ring. With active radii 5 and 20,
// a point 26 away gives 6, and one 12 away gives 0. Without any active ring it is the distance to
// the centre.
float LuckyShotRingsController::getDistanceToBoard(const Vec3& position) const {
    const Vec3 off = position - node().position();
    float reach = 0;
    for (const auto& ring : rings)
        if (ring.activation) reach = std::max(reach, ring.radius);
    return std::max(glm::length(Vec2(off.x, off.z)) - reach, 0.0f);
}

// --- the ball

// The celebrated ring leaves the board. The ball may then lie in a larger ring, which it has not won, so that
// ring must not light up.
void LuckyShotRingsController::handleBallStopped(Ball& ball) {
    // Also makes update put out the glow below the ball, which lasts only while this is set.
    ballBounced = false;
    for (auto& ring : counted()) ring.glow1 = false;
    // A stop outside all rings gets this crowd sound only if the ball touched none during the
    // shot. If it had been in one and rolled out, enterRing is responsible for the reaction.
    if (auto ringIdx = getRingIndexAtPosition(ball.position()))
        startBallStoppedCelebration(ball.position(), *ringIdx);
    else if (!world().part<RingSounds>().currentShotWasInRing)
        GameSoundManager::play(GP_CrowdTeeShot);
}

void LuckyShotRingsController::startBallStoppedCelebration(const Vec3& ballPosition, int ringIdx) {
    GameSoundManager::play(ringIdx <= 1 ? GP_CrowdPositiveHigh : GP_CrowdPositiveNormal);
    GameSoundManager::play(Golf_UI_LuckyEnergyCylinder);
    auto& ring = rings[std::size_t(ringIdx)];
    ring.glow1 = true;
    // The ring stays active and lit during the celebration and is switched off only on completion.
    particles->startCelebrationDelayed({.ringIdx = ringIdx,
                                        .radius = ring.radius,
                                        .ringColor = ringParticleColors[std::size_t(ringIdx)],
                                        .ballPos = ballPosition,
                                        .traceClip = getRingTargetLockSound(ringIdx),
                                        .impactClip = getRingTargetImpactSound(ringIdx),
                                        .delayTime = particleDelayTime,
                                        .onCompletion = [this, ringIdx] {
                                            // Keeps enterRing quiet until the next launch, so that
                                            // no rollover sound is heard for a larger ring once
                                            // this one is gone.
                                            world().part<RingSounds>().dontPlaySoundSFX = true;
                                            animateRingOff(ringIdx);
                                        }});
}

void LuckyShotRingsController::update() {
    animationStep();
    particles->updateRaycasts();
    particles->updateAnimation();
    const float seconds = world().time.delta;
    // Only height above the board counts; a ball lower than the centre is near as well. It is
    // false without a ball, and lightBelowBall relies on that when it reads the position.
    const bool isNear = ballTransform && ballTransform->position().y - node().position().y < cMAX_ELEVATION_TO_GLOW;
    // Needs a bounce first, so a ball that is still in its first flight over the rings does not
    // light them.
    if (ballBounced && isNear) lightBelowBall();
    for (auto& ring : counted()) {
        // lightBelowBall is skipped once the ball has stopped or is too high, so the glow has to
        // be ended here.
        ring.glow0 = ring.glow0 && ballBounced && isNear;
        approach(ring.smoothGlow0, ring.glow0, ringGlow0Rate * seconds);
        approach(ring.smoothGlow1, ring.glow1, ringGlow1Rate * seconds);
    }
    // Comes last, so the picture shows the values of this same frame.
    updateShader();
}

void LuckyShotRingsController::animationStep() {
    const float seconds = world().time.delta;
    // One ring at a time, the innermost first: the search finds the first one that is not yet
    // full, and the next has its turn when that one has reached 1. At a rate of 4 per second each
    // takes about a quarter of a second. The min matters, since the search moves on only at 1 or
    // more. When none is left, the flag clears itself.
    if (allowAnimateOn) {
        auto next =
            std::ranges::find_if(rings, [](auto& ring) { return ring.activation && ring.activationSmooth < 1; });
        allowAnimateOn = next != rings.end();
        if (allowAnimateOn)
            next->activationSmooth = std::min(next->activationSmooth + ringAnimateOnRate * seconds, 1.0f);
    }
    // The same in reverse: the search runs from the last ring to the first, so of several rings
    // the outermost goes first. The max stops at 0, which is where the search lets go of a ring.
    if (allowAnimateOff) {
        auto next = std::find_if(rings.rbegin(), rings.rend(),
                                 [](auto& ring) { return !ring.activation && ring.activationSmooth > 0; });
        allowAnimateOff = next != rings.rend();
        if (allowAnimateOff)
            next->activationSmooth = std::max(next->activationSmooth - ringAnimateOffRate * seconds, 0.0f);
    }
}

void LuckyShotRingsController::lightBelowBall() {
    // Cleared first, so that at most one ring glows below the ball.
    for (auto& ring : counted()) ring.glow0 = false;
    const auto ringIdx = getRingIndexAtPosition(ballTransform->position());
    if (ringIdx) rings[std::size_t(*ringIdx)].glow0 = true;
    // Called without a ring as well, because that is how leaving the board is noticed.
    enterRing(ringIdx);
}

void LuckyShotRingsController::enterRing(std::optional<int> ringIdx) {
    auto& sounds = world().part<RingSounds>();
    if (!ringIdx) {
        // Rolling out counts only after the ball has been in a ring. The first time plays the
        // disappointed crowd and sets the flag; after that, neither this nor a rollover is heard
        // until the next launch.
        if (!sounds.currentShotWasInRing || std::exchange(sounds.dontPlaySoundSFX, true)) return;
        return GameSoundManager::play(GP_CrowdNegative);
    }
    // This runs again in each frame, and a ball that is still on the same ring must not repeat the
    // sound.
    if (std::exchange(currentRingBallIsOn, *ringIdx) == *ringIdx) return;
    sounds.currentShotWasInRing = true;
    if (!sounds.dontPlaySoundSFX) GameSoundManager::play(getRingRolloverSound(*ringIdx));
}

// --- the picture

void LuckyShotRingsController::updateShader() {
    // A board without a projector still works for hits and sounds; it just has no picture.
    if (!projector) return;
    Properties& values = projector->values;
    auto& colors = values.array("_RingColors");
    colors.clear();
    for (const Color& color : ringColors) colors.push_back(inLight(color));
    auto& radii = values.array("_RingRadii");
    radii.clear();
    float largest = 0;
    // Rings that have left the board count too, so the projected area does not shrink during play.
    for (const auto& ring : rings) radii.emplace_back(ring.radius), largest = std::max(largest, ring.radius);
    auto& states = values.array("_RingState");
    states.clear();
    // The state holds the presence, the glow below the ball and the glow of a stop; the fourth
    // number is not read. The stop displaces the other glow: at a smoothGlow1 of 0.25, three
    // quarters of it remain, and at 1 nothing does.
    auto eased = [](float glow) { return sCurveOvershoot0(glow, 2); };
    for (const auto& ring : rings)
        states.emplace_back(ring.activationSmooth, eased(ring.smoothGlow0) * (1 - ring.smoothGlow1),
                            eased(ring.smoothGlow1), 0);
    values.set("_HardEdgeWi", ringEdgeWidth.value_or(usualEdgeWidth));
    values.set("_BloomIntensity", bloomIntensity.value_or(usualBloom));
    // The shader declares the count as a float and turns it back into an integer for its loop.
    values.set("_RingCount", float(ringCount));
    values.set("_RingCenter", Vec4(node().position(), 0));
    // With a largest radius of 20 this gives 20 * 1.05 + 1 = 22.
    projector->flatSize = largest * aroundRings + 1;
}

}
