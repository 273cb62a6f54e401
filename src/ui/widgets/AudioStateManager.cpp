/*
 * Turns the states of an interface element into sounds. `PlayState` is the centre: it plays the
 * sound effect named for the new state, starts the clip players of that state and fades out the
 * others. `created` makes those players from blueprints, and the `moments` table ties each state
 * to its fields, so that describing, creating and playing all loop over the same rows.
 * LegacyAnimationPlayer drives it from outside, starting an animation clip and the matching state
 * together.
 */
#include "ui/widgets/AudioStateManager.h"

#include "core/collections/Shuffle.h"
#include "engine/world/World.h"
#include "ui/theme/UISounds.h"

namespace Game {

const ComponentClass<AnimationAudioPlayer> animationAudioPlayerClass("AnimationAudioPlayer");
const ComponentClass<AudioStateManager> audioStateManagerClass("AudioStateManager");
const ComponentClass<LegacyAnimationPlayer> legacyAnimationPlayerClass("LegacyAnimationPlayer");

void AnimationAudioPlayer::describe(Fields<AnimationAudioPlayer>& f) {
    f("audioClips", &AnimationAudioPlayer::audioClips);
    f("loop", &AnimationAudioPlayer::loop);
    f("fadeInTime", &AnimationAudioPlayer::fadeInTime);
    f("fadeOutTime", &AnimationAudioPlayer::fadeOutTime);
    f("doNotInterrupt", &AnimationAudioPlayer::doNotInterrupt);
    f("customVolume", &AnimationAudioPlayer::customVolume);
    f("play", &AnimationAudioPlayer::play);
    f.method("playClip", &AnimationAudioPlayer::playClip);
    f.method("fadeOut", &AnimationAudioPlayer::fadeOut);
}

// A plain shuffle is enough here, because no clip has been heard that the first one could repeat.
void AnimationAudioPlayer::created() { Shuffle(world().part<Random>(), audioClips); }

void AnimationAudioPlayer::update() {
    // Acts on the change alone. `lastPlay` begins as false, so a `play` that is already on in the
    // blueprint starts a clip at the first update.
    if (std::exchange(lastPlay, play) != play) play ? playClip() : fadeOut();
}

// Shuffles the clips anew once each has been played. The first one is not the one that was heard last, unless there is
// no other.
void AnimationAudioPlayer::shuffle() {
    Shuffle(world().part<Random>(), audioClips);
    // After "b" was heard last, the order b, a, c becomes a, b, c. If the first clip already
    // differs, it is swapped with itself; if all have the same path, the order stays.
    auto other = std::ranges::find_if(audioClips, [this](auto& clip) { return clip.path != lastClipPlayed; });
    if (other != audioClips.end()) std::iter_swap(audioClips.begin(), other);
    next = 0;
}

void AnimationAudioPlayer::playClip() {
    if (!isEnabled() || audioClips.empty()) return;
    // With three clips, the fourth call finds `next` at 3 and begins a new round.
    if (next >= audioClips.size()) shuffle();
    const std::string name = audioClips[next++].path;
    IAudioPlayer* player = world().part<SharedAudioPlayer>().player;
    auto clip = player ? AudioClip::load(world(), name) : nullptr;
    // A clip that does not load is silent for this call, and `lastClipPlayed` still names the one
    // that was really heard.
    if (!clip) return;
    lastClipPlayed = name;
    if (auto source = player->playSfx(clip, fadeInTime, customVolume, loop)) playing.push_back({source, clip->name});
}

void AnimationAudioPlayer::fadeOut() {
    IAudioPlayer* player = world().part<SharedAudioPlayer>().player;
    if (doNotInterrupt || !player) return;
    // Taking the whole list leaves `playing` empty for sounds that start later. Sources that have
    // finished or play another clip by now are forgotten without being stopped.
    for (auto& [source, clip] : std::exchange(playing, {})) {
        const bool isOurs = source && source->isPlaying() && source->clip() && source->clip()->name == clip;
        // One source can be listed twice, or still be fading from an earlier call; it must not be
        // told to stop again.
        if (!isOurs || std::ranges::find(stopping, source) != stopping.end()) continue;
        stopping.push_back(source);
        // The source is copied into the callback because the list it comes from is gone when the
        // loop ends, while the fade may go on.
        player->stopSfx(*source, loop, fadeOutTime, [self = Ref(this), source = source] {
            if (self) std::erase(self->stopping, source);
        });
    }
}

// A new state needs a row here besides its two fields. `mute` has no row, so PlayState(mute)
// starts nothing and only fades out what is playing.
constexpr struct {
    PlayStates state;
    std::string AudioStateManager::*sound;
    BlueprintRef AudioStateManager::*blueprint;
} moments[] = {
    {PlayStates::enter, &AudioStateManager::enterSound, &AudioStateManager::enter},
    {PlayStates::exit, &AudioStateManager::exitSound, &AudioStateManager::exit},
    {PlayStates::idle, &AudioStateManager::idleSound, &AudioStateManager::idle},
    {PlayStates::press, &AudioStateManager::pressSound, &AudioStateManager::press},
    {PlayStates::release, &AudioStateManager::releaseSound, &AudioStateManager::release},
    {PlayStates::refresh, &AudioStateManager::refreshSound, &AudioStateManager::refresh},
    {PlayStates::toggle, &AudioStateManager::toggleSound, &AudioStateManager::toggle},
    {PlayStates::custom1, &AudioStateManager::custom1Sound, &AudioStateManager::custom1},
    {PlayStates::custom2, &AudioStateManager::custom2Sound, &AudioStateManager::custom2},
    {PlayStates::custom3, &AudioStateManager::custom3Sound, &AudioStateManager::custom3},
};

void AudioStateManager::describe(Fields<AudioStateManager>& f) {
    f("playState", &AudioStateManager::playState);
    // Built once from the table, so the names cannot drift from the states: `enter` gives
    // "enterSound" for the effect, while the plain state name is kept for the blueprint.
    static const std::vector<std::string> soundNames = [] {
        std::vector<std::string> names;
        for (auto& moment : moments) names.push_back(std::string(enumText(moment.state)) + "Sound");
        return names;
    }();
    for (std::size_t i = 0; i < std::size(moments); ++i) {
        f(soundNames[i], moments[i].sound);
        f.optional(enumText(moments[i].state), moments[i].blueprint);
    }
    f.method("PlayEnter", &AudioStateManager::PlayEnter);
    f.method("PlayExit", &AudioStateManager::PlayExit);
    f.method("PlayIdle", &AudioStateManager::PlayIdle);
    f.method("PlayPress", &AudioStateManager::PlayPress);
    f.method("PlayRelease", &AudioStateManager::PlayRelease);
    f.method("PlayRefresh", &AudioStateManager::PlayRefresh);
    f.method("PlayToggle", &AudioStateManager::PlayToggle);
    f.method("PlayCustom1", &AudioStateManager::PlayCustom1);
    f.method("PlayCustom2", &AudioStateManager::PlayCustom2);
    f.method("PlayCustom3", &AudioStateManager::PlayCustom3);
    f.method("PlayState", &AudioStateManager::PlayState);
}

void AudioStateManager::created() {
    // Only states with a blueprint get a player. An instance without an AnimationAudioPlayer
    // leaves an empty entry, which is why `PlayState` tests each one.
    for (auto& moment : moments)
        if (auto& blueprint = this->*moment.blueprint)
            live.push_back({moment.state, blueprint.instantiate(&node()).get<AnimationAudioPlayer>()});
    // Comes after the loop, since the players must exist before the first state can start them.
    if (playState != PlayStates::mute) PlayState(playState);
}

// The new state is not compared with the old one, so two presses in a row sound twice. Going from
// `idle` to `press` plays the press effect, starts the press player and fades the idle one.
void AudioStateManager::PlayState(PlayStates newState) {
    playState = newState;
    for (auto& moment : moments)
        if (moment.state == newState && !(this->*moment.sound).empty()) UISounds::playSfx(this->*moment.sound);
    for (auto& [state, player] : live)
        if (player && state == newState) player->playClip();
    // Reaches every other state's player, not just that of the state before. A player set to
    // `doNotInterrupt` ignores this and plays on.
    for (auto& [state, player] : live)
        if (player && state != newState) player->fadeOut();
}

// --- clips

void LegacyAnimationPlayer::describe(Fields<LegacyAnimationPlayer>& f) {
    f("startBehavior", &LegacyAnimationPlayer::startBehavior);
    f.optional("animationComponent", &LegacyAnimationPlayer::animationComponent);
    f.optional("audioStateManager", &LegacyAnimationPlayer::audioStateManager);
    f("off", &LegacyAnimationPlayer::off);
    f("on", &LegacyAnimationPlayer::on);
    f("press", &LegacyAnimationPlayer::press);
    f("refresh", &LegacyAnimationPlayer::refresh);
    f("release", &LegacyAnimationPlayer::release);
    f("toggle", &LegacyAnimationPlayer::toggle);
    f("turnOff", &LegacyAnimationPlayer::turnOff);
    f("turnOn", &LegacyAnimationPlayer::turnOn);
    f("aux1", &LegacyAnimationPlayer::aux1);
    f("aux2", &LegacyAnimationPlayer::aux2);
    f("aux3", &LegacyAnimationPlayer::aux3);
    f.method("PlayOff", &LegacyAnimationPlayer::PlayOff);
    f.method("PlayOn", &LegacyAnimationPlayer::PlayOn);
    f.method("PlayTurnOn", &LegacyAnimationPlayer::PlayTurnOn);
    f.method("PlayTurnOff", &LegacyAnimationPlayer::PlayTurnOff);
    f.method("PlayRefresh", &LegacyAnimationPlayer::PlayRefresh);
    f.method("PlayPress", &LegacyAnimationPlayer::PlayPress);
    f.method("PlayRelease", &LegacyAnimationPlayer::PlayRelease);
    f.method("PlayToggleOn", &LegacyAnimationPlayer::PlayToggleOn);
    f.method("PlayToggleOff", &LegacyAnimationPlayer::PlayToggleOff);
    f.method("PlayAux1", &LegacyAnimationPlayer::PlayAux1);
    f.method("PlayAux2", &LegacyAnimationPlayer::PlayAux2);
    f.method("PlayAux3", &LegacyAnimationPlayer::PlayAux3);
}

// AutoOn goes through the turn-on moment, while StartOn goes directly to the on moment.
void LegacyAnimationPlayer::enabled() {
    switch (startBehavior) {
        case StartState::StartOff: return PlayOff();
        case StartState::AutoOn: return PlayTurnOn();
        case StartState::StartOn: return PlayOn();
    }
}

// Animation and sound are independent: a moment without a clip can still be heard. `mute` here
// leaves the manager as it is, whereas passing it on would fade out its running players.
void LegacyAnimationPlayer::playMoment(const ClipName& clip, PlayStates sound, float speed) {
    if (animationComponent && !clip.path.empty()) {
        // Clip and speed are set before `play`, so that the animation starts with them and not
        // with those of the last moment.
        animationComponent->setClipName(clip);
        animationComponent->speed = speed;
        animationComponent->play();
    }
    if (audioStateManager && sound != PlayStates::mute) audioStateManager->PlayState(sound);
}

}
