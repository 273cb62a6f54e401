/*
 * Mixes the clips with OpenAL, on one source for each of the 64 voices. play() chooses a voice,
 * gives it a new number and returns both as one handle, through which change(), stop() and
 * release() find it again. Voices remember clip, settings and starting time on their own, so that
 * open() can take up the sounds on a new device after close() has dropped the old one. AL calls
 * act on the thread's context, so a Current must be alive around them. The define makes alext.h
 * declare the extension functions that are called directly.
 */
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include "engine/log/Log.h"
#include "engine/sound/SoundDevice.h"

namespace engine {

using Clock = std::chrono::steady_clock;

// Without a device, it keeps what would be heard, until there is one.
struct SoundDevice::Mixer {
    explicit Mixer(Output output) : output(output) {}
    Mixer& operator=(Mixer&&) = delete;
    ~Mixer() { close(); }

    const Output output;
    // Device and context are there together or not at all: open() closes the device again when it
    // gets no context.
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    float volume = 1;
    int looks = 0, looksBetween = 1;  // for a device, while there is none
    struct Voice {
        ALuint source = 0;
        std::shared_ptr<const AudioClip> clip;
        bool isHeld = false;  // somebody may still change it
        // Goes up with each play() on this voice, which makes older handles to it invalid.
        int number = 0;       // of the playing: older ones are somebody else's
        Settings settings{};
        // With the start and the pitch from the settings, this tells where the sound would be by
        // now.
        Clock::time_point begun{};
    };
    std::array<Voice, mostVoices> voices;
    struct Buffer {
        ALuint buffer = 0;
        std::weak_ptr<const AudioClip> clip;
    };
    // By address, which a later clip may get again once the first is gone; the weak pointer tells
    // the two apart.
    std::map<const AudioClip*, Buffer> buffers;

    bool open();
    void close();
    void lookAfterDevice();  // once a second
    void begin(Voice& voice, double position);

    Voice* find(SoundDevice::Voice voice);
    Voice* choose(const Settings& settings);
    ALuint bufferOf(const std::shared_ptr<const AudioClip>& clip);
    void forgetUnused();
};

namespace {

// Fetched when an output to memory is opened. Until then render() does nothing.
LPALCLOOPBACKOPENDEVICESOFT openLoopback;
LPALCRENDERSAMPLESSOFT renderSamples;

// The current context is kept for each thread, so that several games may sound side by side.
struct Current {
    explicit Current(ALCcontext* context) { alcSetThreadContext(context); }
    ~Current() { alcSetThreadContext(nullptr); }
};

void apply(ALuint source, const SoundDevice::Settings& settings) {
    // OpenAL refuses a negative gain or pitch and would keep the value before, so both are raised
    // to the least that is useful.
    alSourcef(source, AL_GAIN, std::max(settings.volume, 0.0f));
    alSourcef(source, AL_PITCH, std::max(settings.pitch, 0.01f));
    alSourcei(source, AL_LOOPING, settings.isLooping);
    // On a circle around the listener, so that the distance plays no part.
    const float side = std::clamp(settings.side, -1.0f, 1.0f);
    // A side of 0.6 gives 0.6 and -0.8, which is 1 away from the listener. The middle lies on the
    // listener itself.
    alSource3f(source, AL_POSITION, side, 0, side == 0 ? 0 : -std::sqrt(1 - side * side));
}

}

// Undoes the handle that play() makes: 69 is voice 5 with number 1, as 69 = 1 * 64 + 5. If that
// voice has played something else since, its number is 2 and nothing is found.
SoundDevice::Mixer::Voice* SoundDevice::Mixer::find(SoundDevice::Voice voice) {
    if (voice < 0) return nullptr;
    Voice& found = voices[std::size_t(voice % mostVoices)];
    return found.number == voice / mostVoices ? &found : nullptr;
}

// The first that rests, or the least important one if it counts less than the new one.
SoundDevice::Mixer::Voice* SoundDevice::Mixer::choose(const Settings& settings) {
    Voice* least = nullptr;
    // Pairs compare by priority first, and by volume only among equals.
    auto weight = [](const Voice& voice) { return std::pair(voice.settings.priority, voice.settings.volume); };
    for (Voice& voice : voices) {
        ALint state = AL_STOPPED;
        // A held voice is never free, even if its source is silent: its owner has yet to stop or
        // release it.
        if (!voice.isHeld) alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        if (!voice.isHeld && state != AL_PLAYING && state != AL_PAUSED) return &voice;
        if (!least || weight(voice) < weight(*least)) least = &voice;
    }
    // On a tie the sound that already plays stays and the new one gets no voice.
    if (weight(*least) >= std::pair(settings.priority, settings.volume)) return nullptr;
    alSourceStop(least->source);
    return least;
}

ALuint SoundDevice::Mixer::bufferOf(const std::shared_ptr<const AudioClip>& clip) {
    Buffer& known = buffers[clip.get()];
    // For a new entry, or one whose clip is gone, lock() gives null, which differs from the clip
    // asked for, so the samples are handed over. Otherwise all voices with this clip share one
    // buffer.
    if (known.clip.lock() == clip) return known.buffer;
    if (!known.buffer) alGenBuffers(1, &known.buffer);
    known.clip = clip;
    alBufferData(known.buffer, clip->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, clip->samples.data(),
                 ALsizei(clip->samples.size() * sizeof(std::int16_t)), clip->rate);
    return known.buffer;
}

// A voice holds its clip, so a clip that has expired belongs to no voice, and its buffer is free
// to be deleted.
void SoundDevice::Mixer::forgetUnused() {
    std::erase_if(buffers, [](auto& entry) {
        if (!entry.second.clip.expired()) return false;
        alDeleteBuffers(1, &entry.second.buffer);
        return true;
    });
}

bool SoundDevice::Mixer::open() {
    std::vector<ALCint> wanted{ALC_MONO_SOURCES,        mostVoices, ALC_STEREO_SOURCES, mostVoices, ALC_FREQUENCY, rate,
                               ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE};  // many at once are turned down, not cut off
    if (output == Output::Memory) {
        openLoopback = LPALCLOOPBACKOPENDEVICESOFT(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        renderSamples = LPALCRENDERSAMPLESSOFT(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        device = openLoopback(nullptr);
        // Fixes the format that render() hands out: two channels of floats, without the filters
        // for headphones.
        wanted.insert(wanted.end(), {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
                                     ALC_HRTF_SOFT, ALC_FALSE});
    } else {
        device = alcOpenDevice(nullptr);
    }
    // The list consists of pairs and ends with a zero, so nothing may be added after this.
    wanted.push_back(0);
    context = device ? alcCreateContext(device, wanted.data()) : nullptr;
    if (!context) return close(), false;
    Current current(context);
    alListenerf(AL_GAIN, volume);
    for (Voice& voice : voices) {
        alGenSources(1, &voice.source);
        alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
        if (!voice.clip)
            continue;  // else it sounded when the device before went away: it comes in where it would be now
        const double passed = std::chrono::duration<double>(Clock::now() - voice.begun).count() * voice.settings.pitch;
        // A released voice keeps its clip after the sound is over, hence the look at the length.
        // Begun 10 seconds ago at pitch 1, a clip of 4 seconds goes on at 2 if it loops, and
        // otherwise stays silent.
        const double position = voice.settings.start + passed, length = voice.clip->length();
        if (position < length || voice.settings.isLooping) begin(voice, std::fmod(position, length));
    }
    return true;
}

void SoundDevice::Mixer::close() {
    if (context) {
        Current current(context);
        // Sources go before buffers, because OpenAL does not delete a buffer that a source still
        // uses. The voices keep clips and numbers, so handles stay valid without a device.
        for (Voice& voice : voices) alDeleteSources(1, &voice.source);
        for (auto& [clip, buffer] : buffers) alDeleteBuffers(1, &buffer.buffer);
    }
    buffers.clear();
    if (context) alcDestroyContext(std::exchange(context, nullptr));
    if (device) alcCloseDevice(std::exchange(device, nullptr));
}

// Headphones come and go.
void SoundDevice::Mixer::lookAfterDevice() {
    constexpr int mostBetween = 60;  // the system's library writes complaints each time that it finds none
    ALCint isConnected = ALC_FALSE;
    if (device) alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    // An output to memory has no device that could be unplugged.
    if (isConnected || output == Output::Memory) return;
    if (device) logWarning("the sound device is gone"), close();
    if (++looks < looksBetween) return;
    looks = 0;
    // Each failure doubles the calls until the next try: 1, 2, 4 and so on to 32, then 60. Success
    // sets it back to 1.
    looksBetween = open() ? 1 : std::min(looksBetween * 2, mostBetween);
}

// Needs a current context. The buffer comes first, since the offset counts within it.
void SoundDevice::Mixer::begin(Voice& voice, double position) {
    alSourcei(voice.source, AL_BUFFER, ALint(bufferOf(voice.clip)));
    apply(voice.source, voice.settings);
    alSourcef(voice.source, AL_SEC_OFFSET, float(position));
    alSourcePlay(voice.source);
}

SoundDevice::SoundDevice() = default;
SoundDevice::~SoundDevice() = default;

bool SoundDevice::open(Output output) {
    // A second call changes nothing, not even the output; it only tells whether there is a device
    // now.
    if (mixer) return mixer->device;
    auto made = std::make_unique<Mixer>(output);
    const bool isThere = made->open();
    if (!isThere) logWarning("no sound device");
    // For speakers the mixer stays even without a device, so that voices are counted and a device
    // can be found later.
    if (isThere || output == Output::Speakers) mixer = std::move(made);
    return isThere;
}

void SoundDevice::render(std::span<float> stereo) {
    // The library counts pairs of samples: a span of 960 floats is 480 of them.
    if (mixer && renderSamples) renderSamples(mixer->device, stereo.data(), ALCsizei(stereo.size() / 2));
}

void SoundDevice::pause(bool isPaused) {
    if (!mixer) return;
    // The only place that looks for a lost or new device, so pause(false) has to be called
    // regularly and not just after a pause.
    if (!isPaused) mixer->lookAfterDevice();
    if (!mixer->device) return;
    isPaused ? alcDevicePauseSOFT(mixer->device) : alcDeviceResumeSOFT(mixer->device);
}

void SoundDevice::setVolume(float volume) {
    if (!mixer) return;
    // Kept, so that open() can give it to the next device as well.
    mixer->volume = std::max(volume, 0.0f);
    Current current(mixer->context);
    alListenerf(AL_GAIN, mixer->volume);
}

SoundDevice::Voice SoundDevice::play(std::shared_ptr<const AudioClip> clip, const Settings& settings) {
    if (!mixer || !clip->isRead()) return -1;
    Current current(mixer->context);
    Mixer::Voice* voice = mixer->choose(settings);
    if (!voice) return -1;
    // The old clip's buffer must be off the source, and the voice must let go of the clip, before
    // forgetUnused() can delete that buffer.
    alSourcei(voice->source, AL_BUFFER, 0);
    voice->clip = nullptr;
    mixer->forgetUnused();
    // Keeps handles within an int: the largest is (2^20 - 1) * 64 + 63, or 67,108,863.
    constexpr int mostNumbers = 1 << 20;
    *voice = {voice->source, std::move(clip), true, (voice->number + 1) % mostNumbers, settings, Clock::now()};
    // Without a device the voice is only noted down, and open() starts it where it would be by
    // then.
    if (mixer->context) mixer->begin(*voice, settings.start);
    return voice->number * mostVoices + int(voice - mixer->voices.data());
}

void SoundDevice::change(Voice number, const Settings& settings) {
    Mixer::Voice* voice = mixer ? mixer->find(number) : nullptr;
    if (!voice) return;
    Current current(mixer->context);
    // The start belongs to the moment of play(), and open() counts from it. Callers such as
    // AudioSource::changed() send 0 here, which would lose the start of a clip that came in late.
    const double start = voice->settings.start;
    voice->settings = settings;
    voice->settings.start = start;
    apply(voice->source, settings);
}

void SoundDevice::stop(Voice number) {
    Mixer::Voice* voice = mixer ? mixer->find(number) : nullptr;
    if (!voice) return;
    Current current(mixer->context);
    alSourceStop(voice->source);
    alSourcei(voice->source, AL_BUFFER, 0);
    // Without its clip the voice is not taken up again on a new device.
    voice->clip = nullptr;
    voice->isHeld = false;
}

void SoundDevice::release(Voice number) {
    // The sound goes on, and choose() may take the voice as soon as its source has stopped, or
    // earlier for a more important sound.
    if (Mixer::Voice* voice = mixer ? mixer->find(number) : nullptr) voice->isHeld = false;
}

}
