/*
 * Connects screens, widgets and places in the world to the sound managers. The adapter registers
 * itself as the world's shared audio player and passes requests on to SoundManager. The other
 * components look up a manager at the moment they need it, and those that use one directly do
 * nothing while there is none.
 */
#include "presentation/audio/SoundComponents.h"

#include "core/events/Hear.h"
#include "engine/picture/Scenery.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<AnimationAudioPlayerSoundManagerAdapter> animationAudioPlayerSoundManagerAdapter(
    "AnimationAudioPlayerSoundManagerAdapter");
static const ComponentClass<SpacialAudioSourceController> spacialAudioSourceController("SpacialAudioSourceController");
static const ComponentClass<WindSound> windSound("WindSound");
static const ComponentClass<PlayScreenEventAudio> playScreenEventAudio("PlayScreenEventAudio");
static const ComponentClass<ScreenMusic> screenMusic("ScreenMusic");

void AnimationAudioPlayerSoundManagerAdapter::created() {
    SceneBehaviourSingleton::created();
    world().part<SharedAudioPlayer>().player = this;
}

void AnimationAudioPlayerSoundManagerAdapter::destroyed() {
    auto& shared = world().part<SharedAudioPlayer>();
    // A successor may have registered itself already, so the entry is cleared just when it still
    // names this object.
    if (shared.player == this) shared.player = nullptr;
    SceneBehaviourSingleton::destroyed();
}

Ref<AudioSource> AnimationAudioPlayerSoundManagerAdapter::playSfx(const std::shared_ptr<const AudioClip>& clip,
                                                                  float fadeInTime, float volume, bool loop) {
    auto* sounds = SoundManager::instance();
    if (!sounds) return nullptr;
    // The result can be null even with a manager: when there is no clip, when no source is free,
    // or when a loop of the same clip is already listed.
    return loop ? sounds->loopSfx(clip, fadeInTime, volume) : sounds->playSfx(clip, fadeInTime, volume);
}

void AnimationAudioPlayerSoundManagerAdapter::stopSfx(AudioSource& playing, bool isLooping, float fadeOutTime,
                                                      std::function<void()> onStopped) {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    // A one-shot that has already ended does not call onStopped, while a loop that has ended still
    // does. The false means that a loop without a fade is cut at once and does not finish its
    // pass.
    if (isLooping)
        sounds->stopLoopingSfx(&playing, fadeOutTime, false, std::move(onStopped));
    else
        sounds->stopSfx(&playing, fadeOutTime, std::move(onStopped));
}

void SpacialAudioSourceController::enabled() {
    if (!audioSource) audioSource = node().get<AudioSource>();
    auto* sounds = GameSoundManager::instance();
    if (audioSource && sounds) audioSource->setVolume(sounds->getSfxVolume() * baseVolume);
}

void WindSound::update() {
    constexpr float changesWithin = 1.5f, breeze = 0.08f;  // seconds; what is heard without any wind
    auto* sounds = GameSoundManager::instance();
    if (!source || !sounds) return;
    const float blows = world().part<Scenery>().shared.get<float>("_GlobalWindStrength");
    // Covers a share of the gap in each frame: with a realDelta of 0.3 s it is 0.2, so a wind
    // rising from 0 to 1 gives 0.2, then 0.36. The limit of 1 keeps a long frame from overshooting
    // the goal.
    strength += (blows - strength) * std::min(world().time.realDelta / changesWithin, 1.0f);
    const float volume = sounds->getSfxVolumeBasedOnState() * (breeze + (1 - breeze) * strength);
    // The comparison is with the volume last set, so small changes add up until they pass the
    // threshold and are not lost.
    if (std::abs(volume - source->volume()) > 0.002f) source->setVolume(volume);
}

void PlayScreenEventAudio::created() {
    screen = node().get<UIScreen>();
    hear<ScreenBeginShowEvent>(
        this, [this](const ScreenBeginShowEvent&) { GameSoundManager::play(enterSound); },
        [this](const ScreenBeginShowEvent& event) { return event.screen == screen; });
    hear<ScreenBeginHideEvent>(
        this, [this](const ScreenBeginHideEvent&) { GameSoundManager::play(exitSound); },
        [this](const ScreenBeginHideEvent& event) { return event.screen == screen; });
}

void ScreenMusic::play(SoundClipTypes clipType) {
    constexpr float fade = 0.25f;
    // A change from one clip to another takes this time twice: the old one fades out, then the new
    // one fades in. Asking for the clip that is already heard lets it go on.
    if (auto* manager = SoundManager::instance()) manager->playMusic(GameSoundManager::getMusicClip(clipType), fade);
}

}
