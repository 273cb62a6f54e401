/*
 * Speaks the announcer's lines on this device. A radio message names a recording and a time:
 * prepare takes the clip from memory or fetches it from the game server, speakAt waits for the
 * time, and speak plays it unless another line is on. Joining opens no connection here; it sets
 * the flag without which messages are dropped and waiting lines stay silent.
 */
#include "presentation/audio/StationVoice.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/log/Log.h"
#include "engine/net/Network.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/RuntimeConfigServiceApi.h"

namespace Game {

static constexpr Duration latest = 3s;  // behind its time a line is about something else
static constexpr Duration longestTransfer = 10s;

StationVoice::StationVoice() : world(World::current()), source(&Node::create("Announcer").add<AudioSource>()) {
    getService<ConnectionServiceApi>().serverProxy()->topic<RadioTopic>().subscribe<RadioLineMessage>(
        this, [this](const RadioLineMessage& line) {
            if (isJoined) prepare(line);
        });
}
StationVoice::~StationVoice() {
    if (source) source->node().destroy();
}

void StationVoice::join(const std::string&, const std::string&) {
    isJoined = true;
    // The callbacks run within this call, so they have to be set before join.
    if (onJoined) onJoined();
    if (onQuality) onQuality(Quality::Good);
}
void StationVoice::setAudioEnabled(bool isOn) {
    if (source && !isOn) source->stop();
}
void StationVoice::setVolume(Volume volume, int value) {
    constexpr float full = 100;
    // A value of 30 becomes 0.3; the other kinds of volume have no effect here.
    if (source && volume == Volume::PlaybackSignal) source->setVolume(float(value) / full);
}

void StationVoice::prepare(const RadioLineMessage& line) {
    if (const auto known = clips.find(line.address); known != clips.end()) return speakAt(line.time, known->second);
    const auto config = getService<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    world.part<Network>()
        .send({.url = (config ? config->gameServerURL : "") + line.address, .timeout = longestTransfer})
        .then(this, [this, line](const HttpResponse& answer) {
            // The line is dropped, but nothing is stored under its address, so the next message
            // with it tries again.
            if (answer.end != HttpEnd::Finished || answer.status != 200) return;
            try {
                const Clip clip = AudioClip::decode(line.address, answer.body);
                // Kept even if this line turns out to be too late, as the recording may be wanted
                // again.
                clips[line.address] = clip;
                speakAt(line.time, clip);
            } catch (const std::runtime_error& error) {
                logWarning("the announcer's " + line.address + ": " + error.what());
            }
        });
}

void StationVoice::speakAt(Instant time, const Clip& clip) {
    const Duration wait = time - TimeUtil::now();
    if (wait < -latest) return;
    callLater(this, Seconds(std::max(toSeconds(wait), 0.0)), [this, clip] { speak(clip); }).onRealTime();
}

void StationVoice::speak(const Clip& clip) {
    // The exchange stands last: before the other checks it could set the flag for a line that is
    // never played, and no timer would clear it.
    if (!isJoined || !source || std::exchange(isSpeaking, true)) return;
    if (onSpeaking) onSpeaking(true);
    source->setClip(clip);
    source->play();
    callLater(this, Seconds(clip->length()), [this] {
        isSpeaking = false;
        if (onSpeaking) onSpeaking(false);
    }).onRealTime();
}

}
