#pragma once
#include <functional>
#include <memory>
#include <string>

namespace Game {

// A place among the audience of a live voice channel, as a voice service gives it. It never sends anything.
class VoiceChannel {
public:
    enum class Quality { Unknown, Excellent, Good, Poor, Bad, VeryBad, Down, Unsupported, Detecting };
    enum class Volume { AudioMixing, PlaybackSignal, AudioMixingPlayout };

    // All of them come on the main thread.
    std::function<void()> onJoined, onLeft, onTrouble;  // trouble: an error, or a connection that was lost
    std::function<void(Quality)> onQuality;
    std::function<void()> onEarpiece;      // the sound goes to the earpiece now
    std::function<void(bool)> onSpeaking;  // somebody begins or ends

    virtual ~VoiceChannel() = default;
    virtual void join(const std::string& token, const std::string& channelName) = 0;
    virtual void leave() = 0;
    virtual void setAudioEnabled(bool isOn) = 0;
    virtual void useSpeaker() = 0;
    virtual void setVolume(Volume volume, int value) = 0;  // 1 to 100
};

// A part of the world: a build with a voice service puts it here. Without one the radio is silent.
struct VoiceService {
    std::function<std::unique_ptr<VoiceChannel>()> open;
};

}
