/*
 * Turns the events of swing, flight and landing into particle effects, trails and crowd sounds,
 * and plays the celebration of a hole's result on request. Each ball handler first asks
 * `isLocalPlayersBall`, which also fills the shared `ball` and `golfer`; the code behind that
 * check relies on `ball` being set. The swing has to be heard before the launch, since it leaves
 * the flags that the launch reads and the stop clears. The result methods are called from outside
 * and return promises that the effects' end callbacks resolve.
 */
#include "presentation/effects/EffectsController.h"

#include "core/events/Hear.h"
#include "models/HoleResult.h"
#include "physics/course/CourseManager.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/SwingEvents.h"
#include "play/modes/ShotResults.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GameSoundManager.h"
#include "presentation/ball/BallTrailEffect.h"
#include "presentation/ball/ClubTrails.h"

namespace Game {

namespace {

const ComponentClass<EffectsController> effectsController("EffectsController");

constexpr float crowdVolume = 0.5f, crowdWaits = 1;  // seconds
constexpr float flameFades = 1.5f;

// A simulated shot knows its start velocity; a replayed one offers that of its first snapshot,
// from the reduced list if that has any. Without either the direction is zero, so callers must be
// able to do without one.
Vec3 launchDirection(const Ball& ball) {
    if (ball.ballSimulation) return normalized(ball.ballSimulation->startVel);
    if (!ball.shotRecorder || !ball.shotRecorder->replay) return Vec3(0);
    const auto& replay = *ball.shotRecorder->replay;
    const auto& moments = replay.reducedSnapshots.empty() ? replay.snapshots : replay.reducedSnapshots;
    return moments.empty() ? Vec3(0) : normalized(moments.front()->velocity);
}

// Empty while there is no course manager, no hole or no pin; the effects then get no position.
std::optional<Vec3> pinPosition() {
    auto* courses = CourseManager::instance();
    const Node* pin = courses && courses->CurrentHole ? courses->CurrentHole->CurrentPin() : nullptr;
    return pin ? std::optional(pin->position()) : std::nullopt;
}

// True for the listed types and whatever derives from them. A null `data` fails every cast and
// gives false.
template <class... T>
bool isAnyOf(const ShotResultData* data) {
    return (dynamic_cast<const T*>(data) || ...);
}

}

void EffectsController::describe(Fields<EffectsController>& f) {
    f("sandBlastEffectController", &EffectsController::sandBlastEffectController);
    f("perfectShotEffectController", &EffectsController::perfectShotEffectController);
    f("waterEffectController", &EffectsController::waterEffectController);
    f("sandSplashEffectController", &EffectsController::sandSplashEffectController);
    f("watersplashEffectController", &EffectsController::watersplashEffectController);
    f("ballInCupEffectController", &EffectsController::ballInCupEffectController);
    f("holeInOneEffectController", &EffectsController::holeInOneEffectController);
    f("battleRoyaleholeInOneEffectController", &EffectsController::battleRoyaleholeInOneEffectController);
    f("doubleEagleEffectController", &EffectsController::doubleEagleEffectController);
    f("eagleEffectController", &EffectsController::eagleEffectController);
    f("birdieEffectController", &EffectsController::birdieEffectController);
    f("parEffectController", &EffectsController::parEffectController);
    f("bogeyEffectController", &EffectsController::bogeyEffectController);
    f("SandSplash", &EffectsController::SandSplash);
    f("HoleInOne", &EffectsController::HoleInOne);
    f("BattleHoleInOne", &EffectsController::BattleHoleInOne);
}

EffectsController* EffectsController::current() {
    return CourseManager::partOf<EffectsController>(&CourseManager::effectsController);
}

void EffectsController::created() {
    SwingEvents::current().onSwing.subscribe(this, [this](Ball& ball, SwingShotType type) { onSwing(ball, type); });
    // These events are shared by all balls, so the handlers also hear those of other players.
    BallEvents& events = Ball::events();
    events.onBallLaunch.subscribe(this, [this](Ball& ball) { onBallLaunch(ball); });
    events.onBallCollision.subscribe(
        this, [this](Ball& ball, const BounceData& bounce, float hard) { onBallCollision(ball, bounce, hard); });
    events.onBallHitWater.subscribe(this, [this](Ball& ball) { onBallHitWater(ball); });
    events.onBallStopped.subscribe(this, [this](Ball& ball) { onBallStopped(ball); });
    hear<CourseManager::HoleLoadedEvent>(this, [this](const CourseManager::HoleLoadedEvent&) { endAll(); });
}

// Players who hurry on to the next hole must not read there what the last one was worth.
void EffectsController::endAll() {
    for (GenericPSEffect* effect : node().findAllBelow<GenericPSEffect>()) effect->deActivate();
}

// For a player who watches somebody, this is the ball of the golfer whom they watch.
bool EffectsController::isLocalPlayersBall(const Ball& candidate) {
    auto& modes = PlayParts::current().modes;
    // Looked up only while `ball` is empty, so later events cost one comparison. As long as no
    // local golfer is known `ball` stays null and no candidate matches; the next event tries
    // again.
    if (!ball && modes) {
        golfer = modes->localGolfer();
        if (golfer) ball = golfer->ball;
    }
    return ball == &candidate;
}

void EffectsController::onSwing(Ball& swung, SwingShotType type) {
    if (!isLocalPlayersBall(swung)) return;
    // Both flags are written at each swing, so any other type clears what an earlier one left.
    isPerfectSwing = type == SwingShotType::PERFECT;
    isGreatSwing = type == SwingShotType::GREAT;
}

void EffectsController::onBallLaunch(Ball& launched) {
    if (!isLocalPlayersBall(launched)) return;
    // Sand flies whatever the quality of the swing, so this stands outside the branches below.
    if (TerrainUtils::isSand(ball->currentTerrainUnderBall()))
        sandBlastEffectController->activate(true, ball->position(), launchDirection(launched));
    auto* sounds = GameSoundManager::instance();
    if (isPerfectSwing) {
        // Only a tee shot gets this effect. A perfect swing from elsewhere still has the club's
        // trail and the sounds.
        if (ball->shotSetupData && ball->shotSetupData->IsTeeShot)
            perfectShotEffectController->activate(true, ball->position(), launchDirection(*ball));
        playClubTrail();
        if (auto* trail = BallTrailEffect::of(*ball)) trail->disableTrailUntilShotComplete();
        // The crowd answers a second later, while the sound of the shot itself starts at once.
        if (sounds) sounds->delayedPlaySfx(SoundClipTypes::GP_CrowdPositiveHigh, crowdVolume, crowdWaits);
        GameSoundManager::play(SoundClipTypes::GP_PerfectShot, crowdVolume);
    } else if (isGreatSwing && sounds) {
        sounds->delayedPlaySfx(SoundClipTypes::GP_CrowdPositiveNormal, crowdVolume, crowdWaits);
    }
}

void EffectsController::playClubTrail() {
    ClubTrails* trails = ClubTrails::of(*ball);
    // The golfer's setup goes first; the ball's own serves only when no golfer is known.
    const ShotSetupDataModel* setup = golfer ? golfer->shotSetupData.get() : ball->shotSetupData.get();
    // Where `play` says no, the method leaves the ball's trail as it is. Otherwise the club's
    // trail takes its place.
    if (!trails || !setup || !trails->play(setup->clubParameters.clubType)) return;
    if (auto* trail = BallTrailEffect::of(*ball)) trail->disableBallTrail();
}

void EffectsController::onBallCollision(Ball& hit, const BounceData& bounce, float collideMagnitude) {
    if (!isLocalPlayersBall(hit)) return;
    // The second condition lets a soft touch splash too, as long as the ball's list holds exactly
    // one bounce. With more in the list, only the force decides.
    if (collideMagnitude > Ball::MIN_BOUNCE_COLLIDE_MAGNITUDE || ball->shotResultsData->bounces->size() == 1)
        playSandSplash(bounce);
}

GenericPSEffect* EffectsController::copyOf(const BlueprintRef& effect) {
    return effect.instantiate(&node()).get<GenericPSEffect>();
}

void EffectsController::playSandSplash(const BounceData& bounce) {
    if (!TerrainUtils::isSand(GolfPhysicsUtils::GetTerrainType(bounce.material.value_or(""), TerrainType::Tee))) return;
    const Vec3 way = normalized(ball->velocity);
    // The standing controller is used while it is free. A second bounce during its splash gets a
    // copy, so that the first one can play to its end.
    if (!sandSplashEffectController->isPlaying())
        return sandSplashEffectController->activate(true, ball->position(), way);
    GenericPSEffect* copy = copyOf(SandSplash);
    // The reference may have become empty by the time the effect ends, if the node went in the
    // meantime; a plain pointer would dangle then.
    copy->activate(true, ball->position(), way, [node = Ref<Node>(copy->node())] {
        if (node) node->destroy();
    });
}

void EffectsController::onBallHitWater(Ball& drowned) {
    if (!isLocalPlayersBall(drowned)) return;
    waterEffectController->activate(true, ball->position());
    const auto& results = *ball->shotResultsData;
    // A ball that has bounced more than twice gets the water effect without the splash: with 2
    // bounces it still splashes, with 3 it doesn't. A loom simulation splashes whatever the count.
    if (results.isLoomSimulation || int(results.bounces->size()) <= MAX_BOUNCE_COUNT_FOR_WATER_SPLASH)
        watersplashEffectController->activate(true, ball->position(), normalized(ball->velocity));
}

void EffectsController::onBallStopped(Ball& stopped) {
    if (!isLocalPlayersBall(stopped)) return;
    isPerfectSwing = isGreatSwing = false;
    clearTrailPS();
    // The exchange empties the reference as the loop is told to fade, so a later stop can't end it
    // twice. Without a sound manager the reference stays.
    if (ballFlameAudioSource)
        if (auto* sounds = SoundManager::instance())
            sounds->stopLoopingSfx(std::exchange(ballFlameAudioSource, nullptr).get(), flameFades);
}

// Undoes what the launch may have switched: the club's trail stops and the ball's own is allowed
// again for the next shot.
void EffectsController::clearTrailPS() {
    if (ClubTrails* trails = ClubTrails::of(*ball)) trails->stop();
    if (auto* trail = BallTrailEffect::of(*ball)) trail->enableBallTrail();
}

// Works on the given ball, which need not be the local player's, and leaves its ordinary trail
// alone. Null is allowed.
void EffectsController::clearAnyStaticBallTrailPS(Ball* flown) {
    if (ClubTrails* trails = flown ? ClubTrails::of(*flown) : nullptr) trails->stop();
}

// --- results

bool EffectsController::disableTextWhenPlayingEffect(const ShotResultData* data) {
    // Without data the answer is false, so the words are shown.
    return isAnyOf<H2HTieBreakerData, WaitForGameCompleteData, ApproachShotData, TutorialShotData, GIRData>(data);
}

bool EffectsController::isNotNormalShot(const ShotResultData* data) {
    return isAnyOf<H2HTieBreakerData, ApproachShotData>(data);
}

GenericPSEffect* EffectsController::holeInOneEffectCtrl() const {
    return (PlayParts::isPlayingBattle() ? battleRoyaleholeInOneEffectController : holeInOneEffectController).get();
}

Promise<> EffectsController::playShotResultEffect(HoleResult holeResult,
                                                  const std::shared_ptr<const ShotResultData>& data,
                                                  const Vec3& rotation, std::function<void()> onEnablingBeam) {
    struct Celebration {
        SoundClipTypes stinger;
        GenericPSEffect* effect;
        std::string text;
    };
    // Sound, effect and text are chosen together in one place, by a lambda that is called on the
    // spot. The named results leave the text empty.
    const auto celebration = [&]() -> Celebration {
        using enum SoundClipTypes;
        switch (holeResult) {
            case HoleResult::HoleInOne: return {GP_StingerHoleInOne, holeInOneEffectCtrl(), {}};
            case HoleResult::DoubleEagle: return {GP_StingerDoubleEagle, doubleEagleEffectController.get(), {}};
            case HoleResult::Eagle: return {GP_StingerEagle, eagleEffectController.get(), {}};
            case HoleResult::Birdie: return {GP_StingerBirdie, birdieEffectController.get(), {}};
            case HoleResult::Par: return {GP_StingerPar, parEffectController.get(), {}};
            // Every result not listed above shares the bogey effect, so only the text can tell
            // them apart.
            default: return {GP_StingerBogey, bogeyEffectController.get(), getHoleResultText(holeResult)};
        }
    }();
    GameSoundManager::play(celebration.stinger);
    // The callback holds a copy of the promise that shares its state with the returned one, so it
    // can resolve it long after this method has returned.
    Promise<> ended;
    using Words = GenericPSEffect::Words;
    celebration.effect->activateWithText(
        disableTextWhenPlayingEffect(data.get()) ? Words::none : Words::shown, pinPosition(), rotation,
        [ended] { ended.resolve(); }, celebration.text);
    // Called right after the effect has been started, not at its end; an empty function is
    // allowed.
    if (onEnablingBeam) onEnablingBeam();
    return ended;
}

Promise<> EffectsController::playGenericBallInHoleEffect(HoleResult holeResult) {
    // In a battle the hole in one has no effect in the cup. The promise is already resolved, so a
    // caller who waits for it goes straight on.
    if (holeResult == HoleResult::HoleInOne && PlayParts::isPlayingBattle()) return Promise<>::resolved();
    Promise<> ended;
    ballInCupEffectController->activate(true, pinPosition(), {}, [ended] { ended.resolve(); });
    return ended;
}

Promise<> EffectsController::playHoleInOneEffectForRemotePlayer() {
    GameSoundManager::play(SoundClipTypes::GP_CrowdPositiveHigh);
    GameSoundManager::play(SoundClipTypes::GP_StingerHoleInOne);
    // A copy leaves the local player's own controllers free, and several remote players can
    // celebrate at once.
    GenericPSEffect* copy = copyOf(PlayParts::isPlayingBattle() ? BattleHoleInOne : HoleInOne);
    // Has to be set before the activation, so that the effect starts without taking the local
    // player's view.
    copy->useVCamAndScreenDimmer = false;
    Promise<> ended;
    copy->activateWithText(GenericPSEffect::Words::none, pinPosition(), {}, [ended, node = Ref<Node>(copy->node())] {
        // The node goes first, then the waiting code continues. The promise is resolved even if
        // the node has gone already.
        if (node) node->destroy();
        ended.resolve();
    });
    return ended;
}

}
