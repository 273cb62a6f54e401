/*
 * Plays clips from a shuffled list and fades them out again. `update` turns a change of `play`
 * into `playClip` or `fadeOut`, and `next` walks through the list until `shuffle` starts a new
 * round. `playClip` notes each source in `playing`, `fadeOut` empties that list, and `stopping`
 * holds the sources whose fade has not yet ended.
 */
#include "ui/widgets/AnimationAudioPlayer.h"

#include "core/collections/CollectionExtensions.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<AnimationAudioPlayer> animationAudioPlayerClass("AnimationAudioPlayer");
}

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

void AnimationAudioPlayer::created() { Shuffle(world().part<Random>(), audioClips); }

void AnimationAudioPlayer::update() {
    // The exchange stores the new value and compares the old one, so a `play` that stays on starts
    // one clip, not one in each frame.
    if (std::exchange(lastPlay, play) != play) play ? playClip() : fadeOut();
}

// Shuffles the clips anew once each has been played. The first one is not the one that was heard last, unless there is
// no other.
void AnimationAudioPlayer::shuffle() {
    Shuffle(world().part<Random>(), audioClips);
    // If "c" was heard last and the new order is c, a, b, the search finds "a" and the swap gives
    // a, c, b.
    auto other = std::ranges::find_if(audioClips, [this](auto& clip) { return clip.path != lastClipPlayed; });
    if (other != audioClips.end()) std::iter_swap(audioClips.begin(), other);
    next = 0;
}

void AnimationAudioPlayer::playClip() {
    if (!isEnabled() || audioClips.empty()) return;
    if (next >= audioClips.size()) shuffle();
    // `next` moves on before the load, so a clip that cannot be loaded is passed over by the next
    // call.
    const std::string name = audioClips[next++].path;
    IAudioPlayer* player = world().part<SharedAudioPlayer>().player;
    auto clip = player ? AudioClip::load(world(), name) : nullptr;
    if (!clip) return;
    lastClipPlayed = name;
    if (auto source = player->playSfx(clip, fadeInTime, customVolume, loop)) playing.push_back({source, clip->name});
}

void AnimationAudioPlayer::fadeOut() {
    IAudioPlayer* player = world().part<SharedAudioPlayer>().player;
    if (doNotInterrupt || !player) return;
    for (auto& [source, clip] : std::exchange(playing, {})) {
        const bool isOurs = source && source->isPlaying() && source->clip() && source->clip()->name == clip;
        if (!isOurs || std::ranges::find(stopping, source) != stopping.end()) continue;
        stopping.push_back(source);
        // The component may be gone when the fade ends, hence the Ref that is tested in the
        // callback.
        player->stopSfx(*source, loop, fadeOutTime, [self = Ref(this), source = source] {
            if (self) std::erase(self->stopping, source);
        });
    }
}

}
