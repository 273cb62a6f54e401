/*
 * Plays one voice channel and keeps it alive. Play() opens the channel, fetches a token and joins,
 * and onJoined reports Playing. When the channel is left or fails, onTrouble() sets a timer that
 * enters getTokenAndJoin() again with the same voice object. Stop() leads out of that circle: it
 * makes pending answers stale, ends the timer and releases the voice.
 */
#include "presentation/audio/RadioManager.h"

#include "core/services/ServiceLocator.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

static const ComponentClass<RadioPlayer> radioPlayerClass("RadioPlayer");

static constexpr Seconds firstWait = 1s, longestWait = 30s;

void RadioPlayer::setState(StreamingPlaybackState newState) {
    if (std::exchange(state, newState) != newState && OnChangePlaybackState) OnChangePlaybackState(newState);
}

void RadioPlayer::Play(const std::string& name) {
    // Starting and Buffering count as playing too, so a call during a reconnect changes neither
    // channel nor wait. Another channel needs Stop() first.
    if (isPlaying()) return;
    channelName = name;
    wait = firstWait;
    setState(StreamingPlaybackState::Starting);
    openChannel();
    getTokenAndJoin();
}

void RadioPlayer::Stop() {
    ++start;
    waiting.kill();
    voice = nullptr;
    streamingStatus = StreamingStatus::Black;
    setState(StreamingPlaybackState::Stopped);
}

void RadioPlayer::openChannel() {
    auto& service = world().part<VoiceService>();
    if (!service.open || !(voice = service.open())) return;
    voice->onJoined = [this] {
        constexpr int full = 100;
        voice->setVolume(VoiceChannel::Volume::PlaybackSignal, full);
        streamingStatus = StreamingStatus::Yellow;
        // A successful join ends the series of growing waits, so the next trouble is again
        // answered after one second.
        wait = firstWait;
        setState(StreamingPlaybackState::Playing);
    };
    voice->onLeft = [this] { onTrouble(); };
    voice->onTrouble = [this] { onTrouble(); };
    voice->onEarpiece = [this] { voice->useSpeaker(); };
    voice->onSpeaking = [this](bool isSpeaking) {
        if (onSpeaking) onSpeaking(isSpeaking);
    };
    voice->onQuality = [this](VoiceChannel::Quality quality) {
        using enum StreamingStatus;
        constexpr StreamingStatus shown[] = {Yellow, Green, Green, Yellow, Orange, Red, Black, Black, Yellow};
        streamingStatus = entryFor(quality, shown);
    };
}

void RadioPlayer::getTokenAndJoin() {
    auto* connection = serviceIfAny<ConnectionServiceApi>();
    if (!voice || !connection) return;
    connection->runCommand<GetRadioTokenCommand>({channelName, 0})
        .then(this,
              [this, asked = ++start](const GetRadioTokenCommand::Result& result) {
                  // The counter went up when the request was made, and asked kept that number. If
                  // the first request holds 1 and Stop() raises the counter to 2, its answer finds
                  // 1 != 2 and is dropped.
                  if (asked != start) return;
                  setState(StreamingPlaybackState::Buffering);
                  voice->join(result.token, channelName);
              })
        .ifPossible();  // it stays silent until it is started anew
}

void RadioPlayer::onTrouble() {
    if (waiting.isActive()) return;  // leaving brings its own event
    ++start;
    streamingStatus = StreamingStatus::Black;
    setState(StreamingPlaybackState::Starting);
    waiting = callLater(this, wait, [this] { getTokenAndJoin(); }).onRealTime();
    // The waits run 1, 2, 4, 8 and 16 seconds, then stay at 30, since 32 is cut to the limit.
    wait = std::min(wait * 2, longestWait);
    voice->leave();
}

void RadioPlayer::pauseRadio(bool pause) {
    // The channel stays joined and just its sound is switched, so going on needs no new token.
    if (voice) voice->setAudioEnabled(!pause);
}

std::string RadioPlayer::volume(const std::string& input) {
    const std::size_t space = input.find(' ');
    if (space == std::string::npos || input.find(' ', space + 1) != std::string::npos)
        return "Need two inputs separated by spaces. First is the volume to modify (v1 through v3) and the second is a "
               "number between 1 and 100";
    const std::string which = input.substr(0, space), second = input.substr(space + 1);
    const auto value = readNumber<int>(second);
    if (!value) return "Second input is not a number, got " + second;
    if (which != "v1" && which != "v2" && which != "v3") return "First input is not v1 through v3, got " + which;
    // The digit becomes a position in the Volume enum: for "v2 80", '2' - '1' is 1,
    // PlaybackSignal, which is set to 80. The check above keeps the position within 0 to 2.
    if (voice) voice->setVolume(VoiceChannel::Volume(which[1] - '1'), *value);
    return "Volume " + which + " set to " + second;
}

}
