/*
 * Plays music on one source and effects on a fixed pool, at volumes that follow the player's
 * stored switches and temporary mutes. A music change runs as routines whose ids are kept in
 * musicFadeIn, musicFadeOut and musicSwitch, with the awaited clip in nextMusic. Effects take a
 * free source from the pool; loops are also listed with their play number, and fades with their
 * direction, so that later calls can tell what a source is doing. created() has to build the
 * sources first, and without them requests to play do nothing.
 */
#include "presentation/audio/SoundManager.h"

#include "engine/files/Preferences.h"
#include "engine/world/World.h"
#include "presentation/audio/AudioFader.h"

namespace Game {

static const std::string nobody = "common";  // holds the switches until somebody has signed in

void SoundManager::created() {
    SceneBehaviourSingleton::created();
    if (!sfxSourceTemplate || !musicSourceTemplate) return;
    musicSource = makeSource(musicSourceTemplate);
    for (int i = 0; i < sfxSourceCount; ++i) sfxSources.push_back(makeSource(sfxSourceTemplate));
    applyPreferences();
}

Ref<AudioSource> SoundManager::makeSource(const BlueprintRef& blueprint) {
    return blueprint.instantiate(&node()).get<AudioSource>();
}

// --- the player's switches

std::string SoundManager::getPlayerPrefUserKey(const std::string& name) const {
    return userId.value_or(nobody) + "." + name;
}

bool SoundManager::isOn(const char* setting) const {
    // A missing entry reads as 1, so both switches are on until the player turns them off.
    return world().part<Preferences>().number(getPlayerPrefUserKey(setting), 1) == 1;
}

void SoundManager::store(const char* setting, bool isOn) {
    auto& preferences = world().part<Preferences>();
    // The choice is also stored under the common key, so it holds at the next start before anybody
    // has signed in.
    for (const std::string& key : {getPlayerPrefUserKey(setting), nobody + "." + setting})
        preferences.set(key, isOn ? 1 : 0);
    preferences.save();
}

void SoundManager::applyPreferences() {
    applyMusicVolume();
    setPooledVolume(isSfxOn() ? sfxOnVolumeLevel : 0);
    if (!userId) return;
    auto& preferences = world().part<Preferences>();
    for (const char* setting : {KEY_MUSIC_SETTING, KEY_SFX_SETTING})
        preferences.set(nobody + "." + setting, preferences.number(getPlayerPrefUserKey(setting), 1));
}

void SoundManager::setUserId(const std::string& id) {
    if (userId == id) return;
    userId = id;
    applyPreferences();
}

void SoundManager::setMusicState(bool isOn) {
    store(KEY_MUSIC_SETTING, isOn);
    // The player's own choice ends a temporary mute, so a later restoreMutedMusic() finds nothing
    // to undo.
    isMusicTemporarilyMuted = false;
    applyMusicVolume();
}

void SoundManager::setSfxState(bool isOn) {
    store(KEY_SFX_SETTING, isOn);
    setPooledVolume(isOn ? sfxOnVolumeLevel : 0);
    sfxVolumeState = SfxVolumeState::Normal;
}

void SoundManager::resetUserSettings() {
    if (!userId) return;
    auto& preferences = world().part<Preferences>();
    for (const char* setting : {KEY_MUSIC_SETTING, KEY_SFX_SETTING})
        for (const std::string& key : {getPlayerPrefUserKey(setting), nobody + "." + setting}) preferences.remove(key);
    preferences.save();
}

// --- music

void SoundManager::applyMusicVolume() {
    if (!musicSource) return;
    const bool isLeaving = isRunning(musicFadeOut);
    // Music that is fading out is left alone, or it would become loud again on its way out. A
    // volume of 0 is still applied at once.
    if (isLeaving && musicVolume() > 0) return;
    // A fade-in still running would go on towards its old goal and overwrite the volume set below.
    if (!isLeaving) stopRoutine(musicFadeIn);
    musicSource->setVolume(musicVolume());
}

void SoundManager::cancelMusicChange() {
    for (RoutineId* change : {&musicFadeIn, &musicFadeOut, &musicSwitch}) stopRoutine(std::exchange(*change, 0));
    nextMusic = nullptr;
}

void SoundManager::playMusic(Clip clip, float fadeTime) {
    if (!clip || !musicSource || nextMusic == clip) return;
    const bool isHeard = musicSource->isPlaying() && musicSource->clip() == clip;
    // The clip is already heard and is not leaving, so it goes on without a restart. If it is
    // fading out, the branch below brings it back instead.
    if (isHeard && !isRunning(musicFadeOut)) return;
    if (isHeard) {
        cancelMusicChange();
        if (fadeTime > 0)
            musicFadeIn = startRoutine(bringMusicBack(fadeTime));
        else
            applyMusicVolume();
    } else if (musicSource->isPlaying() && fadeTime > 0) {
        // stopMusic() clears nextMusic, so it must come before the assignment. With a fade of 0.25
        // s, B asked for while A plays starts after 0.25 s. If C is asked for 0.1 s into that, A's
        // fade goes on, B is dropped and C starts 0.25 s after its own request, at 0.35 s.
        stopMusic(fadeTime);
        nextMusic = clip;
        musicSwitch = startRoutine(startMusicLater(std::move(clip), fadeTime));
    } else {
        startMusic(std::move(clip), fadeTime);
    }
}

Routine SoundManager::bringMusicBack(float fadeTime) {
    Routine fade = AudioFader::FadeUp(musicSource, fadeTime, musicVolume());
    co_await fade;
    musicSource->setVolume(musicVolume());
}

Routine SoundManager::startMusicLater(Clip clip, float fadeTime) {
    co_await waitReal(Seconds(fadeTime));
    // startMusic() stops the routine named by musicSwitch, and that is this one. Clearing the id
    // first keeps it from stopping itself.
    musicSwitch = 0;
    startMusic(std::move(clip), fadeTime);
}

void SoundManager::startMusic(Clip clip, float fadeTime) {
    cancelMusicChange();
    musicSource->setClip(std::move(clip));
    if (fadeTime > 0 && isMusicOn()) {
        musicFadeIn = startRoutine(AudioFader::FadeIn(musicSource, fadeTime, musicVolume()));
    } else {
        // The clip is played even while music is switched off, because setMusicState() changes
        // just the volume and starts nothing.
        musicSource->setVolume(musicVolume());
        musicSource->play();
    }
}

void SoundManager::stopMusic(float fadeTime) {
    if (!musicSource) return;
    const bool isLeaving = isRunning(musicFadeOut) && fadeTime > 0;
    // A fade-out under way is taken out of reach of cancelMusicChange() and put back afterwards,
    // so a second request does not begin the fade anew. With a fadeTime of 0 it is cancelled and
    // the music stops at once.
    const RoutineId fadeOut = isLeaving ? std::exchange(musicFadeOut, 0) : 0;
    cancelMusicChange();
    if (isLeaving)
        musicFadeOut = fadeOut;
    else if (!musicSource->isPlaying())
        return;
    else if (fadeTime > 0)
        musicFadeOut = startRoutine(AudioFader::FadeOut(musicSource, fadeTime, AudioFader::Clip::remove));
    else
        musicSource->stop();
}

void SoundManager::muteMusic() {
    if (isMusicTemporarilyMuted || !isMusicOn()) return;
    isMusicTemporarilyMuted = true;
    applyMusicVolume();
}

void SoundManager::restoreMutedMusic() {
    if (!std::exchange(isMusicTemporarilyMuted, false)) return;
    applyMusicVolume();
}

// --- effects

float SoundManager::getSfxVolumeBasedOnState() const {
    if (!isSfxOn()) return 0;
    switch (sfxVolumeState) {
        case SfxVolumeState::Ducked: return sfxOnVolumeLevelWhenDucked;
        case SfxVolumeState::Muted: return sfxOnVolumeLevelWhenMuted;
        default: return sfxOnVolumeLevel;
    }
}

AudioSource* SoundManager::freeSource() {
    for (const auto& source : sfxSources) {
        // A source is busy while it plays a clip. If all are busy the caller gets null, and the
        // new sound is dropped rather than an old one cut off.
        if (!source || (source->isPlaying() && source->clip())) continue;
        // A loop that ended may still be listed for this source. The entry must go before the
        // source gets another sound.
        std::erase_if(loopingSfxSources, [&](const Loop& loop) { return loop.source == source; });
        return source.get();
    }
    return nullptr;
}

AudioSource* SoundManager::playSfx(Clip clip, float, float baseVolume) {
    AudioSource* source = clip ? freeSource() : nullptr;
    if (!source) return nullptr;
    source->setClip(std::move(clip));
    // Sources are used again, so looping and pitch left by the former sound are set back.
    source->setLooping(false);
    source->setPitch(1);
    source->setVolume(getSfxVolumeBasedOnState() * baseVolume);
    source->play();
    return source;
}

AudioSource* SoundManager::loopSfx(Clip clip, float fadeTime, float baseVolume, AudioSource* source) {
    // Sources that are gone are removed first, because holdsIt below uses loop.source without a
    // check.
    std::erase_if(loopingSfxSources, [](const Loop& loop) { return !loop.source; });
    auto holdsIt = [&](const Loop& loop) { return loop.source->clip() == clip; };
    // A clip loops once at a time; a second request gets null, not the running source.
    if (!clip || std::ranges::any_of(loopingSfxSources, holdsIt)) return nullptr;
    if (!source) source = freeSource();
    if (!source) return nullptr;
    std::erase_if(loopingSfxSources, [&](const Loop& loop) { return loop.source == source; });
    source->setClip(std::move(clip));
    source->setLooping(true);
    source->setPitch(1);
    const float volume = getSfxVolumeBasedOnState() * baseVolume;
    if (fadeTime > 0 && isSfxOn()) {
        startFade(*source, Way::in, [&] { return AudioFader::FadeIn(source, fadeTime, volume); });
    } else {
        source->setVolume(volume);
        source->play();
    }
    // The play number is read after the start, as forgetLoop() uses it to tell this loop from a
    // later sound on the same source.
    loopingSfxSources.push_back({source, source->plays()});
    return source;
}

// A new fade ends a fade-in that is still running on the same source.
void SoundManager::startFade(AudioSource& source, Way way, const std::function<Routine()>& fade) {
    for (const Fade& other : fades)
        if (other.source == &source && other.way == Way::in) stopRoutine(other.routine);
    std::erase_if(fades, [this](const Fade& other) { return !other.source || !isRunning(other.routine); });
    // fade() is called here just once, after older fade-ins have been stopped. stopSfx() relies on
    // that, since its function moves the callback away.
    if (RoutineId routine = startRoutine(fade())) fades.push_back({source, routine, way});
}

// The source and the callback are taken by value because the routine goes on after the caller has
// returned.
Routine SoundManager::fadeAway(Ref<AudioSource> source, float fadeTime, Callback callback) {
    Routine fade = AudioFader::FadeOut(source, fadeTime, AudioFader::Clip::remove);
    co_await fade;
    if (callback) callback();
}

void SoundManager::stopSfx(AudioSource* source, float fadeTime, Callback callback) {
    // Nothing is heard, so nothing is stopped, and the callback is not called.
    if (!source || !source->clip() || !source->isPlaying()) return;
    if (fadeTime > 0)
        return startFade(*source, Way::out, [&] { return fadeAway(source, fadeTime, std::move(callback)); });
    source->setClip(nullptr);
    if (callback) callback();
}

void SoundManager::forgetLoop(const AudioSource* source, int plays) {
    // If play 3 fades out while the source has already begun play 4, just the entry with 3 is
    // removed and the new loop stays listed.
    std::erase_if(loopingSfxSources,
                  [&](const Loop& loop) { return !loop.source || (loop.source == source && loop.plays == plays); });
}

void SoundManager::stopLoopingSfx(AudioSource* source, float fadeTime, bool letFinish, Callback callback) {
    if (!source) return;
    // The play number is taken now, since the source may be gone or in use for another sound when
    // this runs. A fade goes before letFinish; a source that no longer plays is completed at once.
    Callback complete = [this, source = Ref<AudioSource>(source), plays = source->plays(),
                         callback = std::move(callback)] {
        forgetLoop(source.get(), plays);
        if (callback) callback();
    };
    if (source->isPlaying() && fadeTime > 0) return stopSfx(source, fadeTime, std::move(complete));
    if (source->isPlaying() && letFinish) return void(startRoutine(finishPass(source, std::move(complete))));
    source->setClip(nullptr);
    complete();
}

Routine SoundManager::finishPass(Ref<AudioSource> source, Callback callback) {
    const int plays = source->plays();
    // Waiting ends when the source is gone, has stopped or was started anew. In the last case the
    // clip belongs to another sound and is not removed below, yet the callback still runs.
    auto isAtEnd = [source, plays] { return !source || !source->isPlaying() || source->plays() != plays; };
    source->setLooping(false);
    co_await until(isAtEnd);
    if (source && source->plays() == plays) source->setClip(nullptr);
    callback();
}

void SoundManager::stopAllLoopingSfx(float fadeTime) {
    // Works on a copy, because stopping a loop without a fade removes its entry from the list
    // during the walk.
    for (const Loop& loop : std::vector(loopingSfxSources)) stopLoopingSfx(loop.source.get(), fadeTime);
}

AudioSource* SoundManager::getSfxAudioSource(const Clip& clip) const {
    if (!clip) return nullptr;
    // Loops come first, as loopSfx() may have been given a source outside the pool. A pooled
    // source counts as soon as it holds the clip, even if it has finished playing.
    for (const Loop& loop : loopingSfxSources)
        if (loop.source && loop.source->clip() == clip) return loop.source.get();
    for (const auto& source : sfxSources)
        if (source && source->clip() == clip) return source.get();
    return nullptr;
}

bool SoundManager::isPlaying(const Clip& clip) const {
    auto plays = [&](const Ref<AudioSource>& source) {
        return source && source->clip() == clip && source->isPlaying();
    };
    return clip &&
           (std::ranges::any_of(loopingSfxSources, plays, &Loop::source) || std::ranges::any_of(sfxSources, plays));
}

void SoundManager::setVolume(AudioSource& source, float volume) {
    for (const Fade& fade : fades) {
        if (fade.source != &source || !isRunning(fade.routine)) continue;
        if (fade.way == Way::in)
            stopRoutine(fade.routine);
        else if (volume > source.volume())
            return;  // it is on its way out
    }
    source.setVolume(volume);
}

void SoundManager::setPooledVolume(float volume) {
    for (const auto& source : sfxSources)
        if (source) setVolume(*source, volume);
}

void SoundManager::setAllVolumes(float volume) {
    for (const Loop& loop : std::vector(loopingSfxSources))
        if (loop.source) setVolume(*loop.source, volume);
    // Pooled loops get the same value a second time; the walk above is needed for loops on sources
    // outside the pool.
    setPooledVolume(volume);
}

void SoundManager::duckSfx() {
    if (sfxVolumeState == SfxVolumeState::Ducked || !isSfxOn()) return;
    // The state also sets the level of effects that start later, through
    // getSfxVolumeBasedOnState(). It holds one value at a time, so ducking replaces a mute and
    // restoreMutedSFX() then returns without effect.
    sfxVolumeState = SfxVolumeState::Ducked;
    for (const auto& source : sfxSources)
        if (source)
            setVolume(*source, source->isLooping() ? loopingSfxOnVolumeLevelWhenDucked : sfxOnVolumeLevelWhenDucked);
}

void SoundManager::restoreDuckedSfx() {
    if (sfxVolumeState != SfxVolumeState::Ducked) return;
    sfxVolumeState = SfxVolumeState::Normal;
    setPooledVolume(isSfxOn() ? sfxOnVolumeLevel : 0);  // somebody else may have signed in
}

void SoundManager::muteSFX() {
    if (sfxVolumeState == SfxVolumeState::Muted || !isSfxOn()) return;
    sfxVolumeState = SfxVolumeState::Muted;
    setAllVolumes(sfxOnVolumeLevelWhenMuted);
}

void SoundManager::restoreMutedSFX() {
    if (sfxVolumeState != SfxVolumeState::Muted || !isSfxOn()) return;
    sfxVolumeState = SfxVolumeState::Normal;
    setAllVolumes(sfxOnVolumeLevel);
}

}
