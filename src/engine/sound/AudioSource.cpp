/*
 * Plays a clip through the world's SoundDevice but keeps its own time. play() starts a voice, or
 * waits if the clip has no samples yet; update() moves `passed` on, starts a late clip and decides
 * when the sound is over. `isOn` tells whether the source plays, and `voice` may be -1 all the
 * while, when the device gave none. Changes of the settings reach a running voice through
 * changed().
 */
#include "engine/sound/AudioSource.h"

#include "engine/files/Content.h"
#include "engine/picture/Camera.h"
#include "engine/world/World.h"

namespace engine {

static const ComponentClass<AudioSource> audioSourceClass("AudioSource");
// The empty name is valid, too: it stands for no clip, as in setClipName.
static const ContentNameOf<SoundName> soundNames("sound", [](World& world, std::string_view name) {
    return name.empty() || world.part<Content>().exists("sounds/" + std::string(name) + ".ogg");
});

void AudioSource::describe(Fields<AudioSource>& f) {
    f.property("clip", &AudioSource::clipName, &AudioSource::setClipName);
    f.property("volume", &AudioSource::volume, &AudioSource::setVolume);
    f.property("pitch", &AudioSource::pitch, &AudioSource::setPitch);
    f.property("loop", &AudioSource::isLooping, &AudioSource::setLooping);
    f.optional("priority", &AudioSource::priority);
    f.optional("near", &AudioSource::near);
    f.optional("far", &AudioSource::far);
    f.optional("playOnEnable", &AudioSource::playsWhenEnabled);
    f.method("play", &AudioSource::play);
    f.method("stop", &AudioSource::stop);
}

void AudioSource::setClip(std::shared_ptr<const AudioClip> clip) {
    // Setting the same clip again lets it play on.
    if (clip != playing) stop();
    playing = std::move(clip);
}

void AudioSource::setClipName(SoundName name) {
    setClip(name.path.empty() ? nullptr : AudioClip::load(World::current(), name.path));
}

SoundDevice::Settings AudioSource::heard() const {
    SoundDevice::Settings now = settings;
    now.priority = priority;
    const Camera* ear = far > 0 ? Camera::main() : nullptr;
    if (!ear) return now;
    const Vec3 way = node().position() - ear->node().position();
    // The volume falls with the square of the share: with near 10 and far 50, a source 30 away has
    // a share of 0.5 and a quarter of its volume. The 0.01 avoids a division by zero when near
    // equals far.
    const float away = glm::length(way), share = glm::clamp((far - away) / std::max(far - near, 0.01f), 0.0f, 1.0f);
    now.volume *= share * share;
    constexpr float widest = 0.7f;  // the other ear hears it, too
    // Closer than `near` the side fades towards the middle, so that a source passing through the
    // camera does not jump from one ear to the other. At the camera itself there is no direction
    // to divide by.
    now.side =
        away > 0 ? widest * glm::dot(way / away, ear->node().right()) * std::min(away / std::max(near, 1.0f), 1.0f) : 0;
    return now;
}

void AudioSource::changed() {
    // While nothing plays, the new settings just wait for the next play().
    if (isOn) world().part<SoundDevice>().change(voice, heard());
}
void AudioSource::setVolume(float volume) { settings.volume = volume, changed(); }
void AudioSource::setPitch(float pitch) { settings.pitch = pitch, changed(); }
void AudioSource::setLooping(bool isLooping) { settings.isLooping = isLooping, changed(); }

void AudioSource::play() {
    stop();
    if (!playing || !isActive()) return;
    isOn = true;
    ++playCount;
    passed = 0;
    isWaiting = !playing->isRead();
    if (!isWaiting) voice = world().part<SoundDevice>().play(playing, heard());
}

void AudioSource::stop() {
    // A second stop finds `isOn` false and does nothing, and the voice is given up only once.
    if (!std::exchange(isOn, false)) return;
    world().part<SoundDevice>().stop(std::exchange(voice, -1));
}

Tween AudioSource::fadeTo(float volume, Seconds duration) {
    // The older fade must end first, or two tweens would set the volume in turn.
    fade.kill();
    fade = tween(this, settings.volume, volume, duration, [this](float now) { setVolume(now); });
    return fade.ease(Ease::linear).onRealTime();
}

// Follows the frames and not the device, so that a game without sound goes the same way.
void AudioSource::update() {
    if (!isOn) return;
    if (isWaiting && playing->isRead()) {  // it comes in where it would be by now
        isWaiting = false;
        SoundDevice::Settings late = heard();
        // A clip that was read 0.4 seconds after play(), at pitch 1, begins at 0.4.
        late.start = passed;
        voice = world().part<SoundDevice>().play(playing, late);
    }
    // The node or the camera may have moved since the last frame.
    if (far > 0) changed();
    double length = playing->length();
    // Seconds of the clip, not of the clock: at pitch 2 a clip of 3 seconds is over after 1.5.
    passed += world().time.realDelta * settings.pitch;
    if (passed < length) return;
    // Keeps what ran over: 3.1 in a clip of 3 seconds goes on at 0.1. A length of 0 must not reach
    // fmod, which would give no number.
    if (settings.isLooping) return void(passed = length > 0 ? std::fmod(passed, length) : 0);
    isOn = false;
    // Released and not stopped, since the device may be a little behind the frames and still has
    // the last of the sound to play.
    world().part<SoundDevice>().release(std::exchange(voice, -1));
}

void AudioSource::enabled() {
    if (playsWhenEnabled) play();
}

}
