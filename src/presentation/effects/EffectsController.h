#pragma once
#include "engine/async/Promise.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/sound/AudioSource.h"
#include "physics/finders/GolferBase.h"
#include "presentation/effects/GenericPSEffect.h"

namespace Game {

enum class HoleResult;
enum class SwingShotType;
struct ShotResultData;

// Plays the effects of the local player's ball on the course, and those of a hole's result. The course manager makes
// one for all holes of a mode. It listens by itself; cameras and states call only for what follows the ball's drop.
class EffectsController : public Component {
public:
    static EffectsController* current();  // or none

    // Resolved when the effect ends, however it does. `onEnablingBeam` is called when it begins.
    Promise<> playShotResultEffect(HoleResult holeResult, const std::shared_ptr<const ShotResultData>& data,
                                   const Vec3& rotation, std::function<void()> onEnablingBeam);
    Promise<> playGenericBallInHoleEffect(HoleResult holeResult);
    Promise<> playHoleInOneEffectForRemotePlayer();  // beside what the player does

    // The interface of the flight shows the words instead.
    static bool disableTextWhenPlayingEffect(const ShotResultData* data);
    static bool isNotNormalShot(const ShotResultData* data);
    void clearAnyStaticBallTrailPS(Ball* ball);

    Ref<AudioSource> ballFlameAudioSource;  // a loop that ends with the flight

    void created() override;
    static void describe(Fields<EffectsController>& f);

private:
    static constexpr int MAX_BOUNCE_COUNT_FOR_WATER_SPLASH = 2;

    void onSwing(Ball& ball, SwingShotType type);
    void onBallLaunch(Ball& ball);
    void onBallCollision(Ball& ball, const BounceData& bounce, float collideMagnitude);
    void onBallHitWater(Ball& ball);
    void onBallStopped(Ball& ball);

    bool isLocalPlayersBall(const Ball& candidate);
    void playClubTrail();
    void playSandSplash(const BounceData& bounce);
    void clearTrailPS();
    void endAll();
    GenericPSEffect* holeInOneEffectCtrl() const;
    // Beside the one that is playing; gone when it ends.
    GenericPSEffect* copyOf(const BlueprintRef& effect);

    Ref<GenericPSEffect> sandBlastEffectController, perfectShotEffectController, waterEffectController,
        sandSplashEffectController, watersplashEffectController, ballInCupEffectController;
    Ref<GenericPSEffect> holeInOneEffectController, battleRoyaleholeInOneEffectController, doubleEagleEffectController,
        eagleEffectController, birdieEffectController, parEffectController, bogeyEffectController;
    BlueprintRef SandSplash, HoleInOne, BattleHoleInOne;

    Ref<Ball> ball;  // of the local golfer, taken with the first event
    Ref<GolferBase> golfer;
    bool isPerfectSwing = false, isGreatSwing = false;
};

}
