/*
 * Turns events of balls and swings into sounds. Registering puts one BallListener into the world
 * and subscribes the handlers in its name; it also carries the two flags that must outlast a
 * single event. A swing marks whether the stroke was poor, and the launch of the player's ball
 * uses that mark up. The handlers choose a sound by club, ground or event, and most multiply its
 * volume from the camera's distance, whose ball it is and how hard it hit.
 */
#include "presentation/audio/GolfGameSounds.h"

#include "physics/ball/Ball.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/course/CourseParts.h"
#include "physics/finders/GolferBase.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/SwingEvents.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

namespace {

using Sound = SoundClipTypes;

constexpr float nearCamera = 100, farFromCamera = 350;  // feet: as loud as it is, and hardly to be heard
constexpr float softestImpact = 5, hardestImpact = 30;  // feet a second after a bounce
constexpr float leastVolume = 0.01f, leastSplash = 0.3f;

constexpr float othersVolume = 1 / 3.0f;  // of another player's ball
constexpr float poorPutt = 1;             // degrees aside, which miss a cup ten feet away

// Lives as long as the sounds are registered.
struct BallListener : Object {
    bool isPoorStroke = false;  // of the player, since their last swing
    bool wasOverRim = false;    // the player's ball, in the last frame
};
// Empty until the sounds are registered. The handlers use it without a test, so they may run only
// while it is filled.
std::unique_ptr<BallListener>& ballListener() { return World::current().part<std::unique_ptr<BallListener>>(); }

const Ball* ownBall() {
    auto& modes = PlayParts::current().modes;
    const GolferBase* golfer = modes ? modes->localGolfer() : nullptr;
    return golfer ? golfer->ball.get() : nullptr;
}

bool isOthers(const Ball& ball) {
    const Ball* own = ownBall();
    // Without a ball of one's own, no ball counts as another's, and all sound at full volume.
    return own && own != &ball;
}

float volumeOf(const Ball& ball) { return isOthers(ball) ? othersVolume : 1; }

// The player looks at their ball, and it lies still: nothing may sound as if they had hit it.
bool isAboutToHit() {
    const Ball* own = ownBall();
    auto& cameras = CourseParts::current().cameras;
    return own && cameras && cameras->ballInView() == own && !own->isBallInMotion();
}

float volumeAt(const Vec3& place, float least = leastVolume) {
    auto& cameras = CourseParts::current().cameras;
    const Node* camera = cameras ? cameras->currentCamera() : nullptr;
    // Without a camera the distance counts as one foot, which gives full volume.
    const float away = camera ? glm::distance(camera->position(), place) : 1;
    // Falls evenly between the two distances: 225 feet gives 1 - 125 / 250 = 0.5. Nearer than 100
    // feet stays at 1, and from 350 feet on `least` remains.
    return glm::clamp(1 - (away - nearCamera) / (farFromCamera - nearCamera), least, 1.0f);
}

Sound strikeOf(ClubType club, const Vec3& place) {
    if (ClubBag::IsDriverOrWood(club)) return Sound::sfx_swingDriver;
    if (ClubBag::IsPutter(club)) return Sound::sfx_swingPutt;
    // A wedge on ground that is neither grass nor sand falls through to the sound of an iron.
    if (ClubBag::IsWedge(club)) {
        const TerrainType ground = GolfPhysicsUtils::GetTerrainBelowPosition(place);
        if (TerrainUtils::isGrass(ground)) return Sound::sfx_swingChipGrass;
        if (TerrainUtils::isSand(ground)) return Sound::sfx_swingChipSand;
    }
    return Sound::sfx_swingIron;
}

// NORMAL marks the stroke as poor, and any other type clears a mark left from before.
void handleOnSwing(Ball&, SwingShotType type) { ballListener()->isPoorStroke = type == SwingShotType::NORMAL; }

void handleOnBallLaunch(Ball& ball) {
    using Stroke = SoundManagerAssets::Stroke;
    const bool isOther = isOthers(ball);
    if (isOther && isAboutToHit()) return;
    // Clears the mark as it reads it, so it counts for one launch. For another player's ball the
    // exchange is not reached, and the mark waits for the player's own launch.
    const bool isPoorSwing = !isOther && std::exchange(ballListener()->isPoorStroke, false);
    auto* sounds = GameSoundManager::instance();
    auto* assets = SoundManagerAssets::current();
    if (ball.shotSetupData && sounds && assets) {
        const ClubType club = ball.shotSetupData->clubParameters.clubType;
        // A putt is judged by its angle and not by the mark: a pushPull of -1.4 is poor, 0.6 is
        // not. Another player's stroke is never poor here.
        const bool isPoor = ClubBag::IsPutter(club)
                                ? !isOther && std::abs(ball.shotSetupData->playerParameters.pushPull) > poorPutt
                                : isPoorSwing;
        assets->play(*sounds, strikeOf(club, ball.position()), volumeAt(ball.position()) * volumeOf(ball),
                     isPoor ? Stroke::Poor : Stroke::Clean);
    }
    // Sounds on top of the strike above, not in its place.
    if (PlayParts::isPlaying(GameModeKind::MiniGolf)) GameSoundManager::play(Sound::sfx_miniPuttLaunch);
}

struct Landing {
    Sound sound = Sound::none;
    float harder = 0;  // as if it had come down with so much more
};

Landing landingOn(TerrainType ground) {
    using enum TerrainType;
    switch (ground) {
        case Tee:
        case Fairway:
        case Fringe: return {Sound::sfx_ballOnFairway};
        case RoughShallow:
        case RoughDeep: return {Sound::sfx_ballIntoRough};
        case Green:
        case GreenLynx:
        case MGGreen: return {Sound::sfx_ballOnGreen};
        case Sand: return {Sound::sfx_ballIntoSand};
        case Mulch:
        case Bunker: return {Sound::sfx_ballIntoSand, 15};
        case Water: return {Sound::sfx_ballIntoWater};
        case Concrete:
        case Gravel:
        case MGWall:
        case MGWallBouncy: return {Sound::sfx_ballHitConcrete};
        case Trunk: return {Sound::sfx_ballHitTreeTrunk};
        case Foliage: return {Sound::sfx_ballIntoBushes};
        case CupSide: return {Sound::sfx_ballHitCupSide};
        case CupBottom: return {Sound::sfx_ballHitCupBottom};
        case FlagPin: return {Sound::sfx_ballHitPin};
        case MGBumper: return {Sound::sfx_ballHitBumper, 15};
        default: return {};
    }
}

void handleOnBallBounce(Ball& ball, const BounceData& bounce) {
    auto& bounces = *ball.shotResultsData->bounces;
    if (bounces.empty() || !bounce.material || bounce.material->empty()) return;
    // Comes before the test of the impact, so a boost is heard however softly the ball touches it.
    if (*bounce.material == MiniGolfBoost::material)
        return GameSoundManager::play(Sound::GP_BallFlame, volumeAt(bounce.position) * volumeOf(ball));
    const float impact = bounces.back().magnitude;
    // Tests the bare impact, without `harder`: a touch below 5 stays silent on every ground that
    // follows.
    if (impact < softestImpact) return;
    const Landing landing = landingOn(GolfPhysicsUtils::GetTerrainType(*bounce.material, TerrainType::Tee));
    // An impact of 10 on the fairway gives (0 + 10 - 5) / 25 = 0.2, but in a bunker (15 + 10 - 5)
    // / 25 = 0.8. An impact of 30 reaches 1 anywhere, and the clamp below cuts off what goes
    // beyond.
    const float strength = (landing.harder + impact - softestImpact) / (hardestImpact - softestImpact);
    GameSoundManager::play(landing.sound,
                           volumeAt(bounce.position) * volumeOf(ball) * glm::clamp(strength, leastVolume, 1.0f));
}

void handleOnBallHitWater(Ball& ball) {
    // The higher floor keeps a far splash audible: 0.3 for the player's ball and 0.1 for
    // another's.
    GameSoundManager::play(Sound::sfx_ballIntoWater, volumeAt(ball.position(), leastSplash) * volumeOf(ball));
}

void handleOnBallStopped(Ball& ball) {
    if (!ball.shotResultsData->isBallInCup) return;
    if (isOthers(ball) && PlayParts::isPlaying(GameModeKind::HeadToHead)) return;  // the match has a sound for it
    // The camera's distance plays no part here, unlike in the other sounds of a shot.
    GameSoundManager::play(Sound::sfx_ballIntoCup, volumeOf(ball));
}

// A ball that rolls over the edge of the cup and out again touches its rim, too softly to bounce.
void handleOnBallUpdated(Ball& ball) {
    constexpr float loudFrom = 6;  // feet a second
    // Also keeps other balls from overwriting wasOverRim, which holds the state of the player's
    // ball alone.
    if (&ball != ownBall()) return;
    const bool isOver = ball.ballState == Ball::BallStates::BALLSTATE_ROLLING && ball.distanceToHole() < Cup::innerLip;
    // Stores the new state on every update and goes on only when the ball has just come over the
    // cup. One that leaves and returns sounds again.
    if (std::exchange(ballListener()->wasOverRim, isOver) || !isOver) return;
    // A ball whose simulation has settled in the cup gets no sound of the rim.
    if (ball.ballSimulation && ball.ballSimulation->isSettled() && ball.ballSimulation->isSunk()) return;
    // Half of loudFrom, 3 feet a second, gives 0.5; slower than 2.4 stays at 0.4, and from 6 on it
    // is 1.
    GameSoundManager::play(Sound::sfx_ballHitCupSide, glm::clamp(glm::length(ball.velocity) / loudFrom, 0.4f, 1.0f));
}

}

void GolfGameSounds::registerGolfGameSounds() {
    // Has to exist before the subscriptions, which are made in its name; a new one starts with
    // both flags cleared.
    ballListener() = std::make_unique<BallListener>();
    Object* listener = ballListener().get();
    BallEvents& events = Ball::events();
    events.onBallLaunch.subscribe(listener, handleOnBallLaunch);
    events.onBallBounce.subscribe(listener, handleOnBallBounce);
    events.onBallHitWater.subscribe(listener, handleOnBallHitWater);
    events.onBallStopped.subscribe(listener, handleOnBallStopped);
    events.onBallUpdated.subscribe(listener, handleOnBallUpdated);
    SwingEvents::current().onSwing.subscribe(listener, handleOnSwing);
}

// Nothing is unsubscribed by hand: this relies on the subscriptions ending with the listener that
// they were made for.
void GolfGameSounds::unRegisterGolfGameSounds() { ballListener() = nullptr; }

}
