#pragma once
#include <map>

#include "engine/sound/AudioSource.h"
#include "net/transport/TransportMessages.h"
#include "presentation/audio/RadioManager.h"

namespace Game {

struct RadioTopic {
    static constexpr std::string_view id = "radio";
};
// What the announcer says, and when.
struct RadioLineMessage : ApplicationMessage {
    std::string address;  // of the recording, a path on the server
    Instant time{};
    static void describe(Fields<RadioLineMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("address", &RadioLineMessage::address), f("time", &RadioLineMessage::time);
    }
};

// The game server as the station of the radio: it says which of the host's recordings is on now. One line is spoken at
// a time, and one that comes meanwhile is left out.
class StationVoice final : public Object, public VoiceChannel {
public:
    StationVoice();
    ~StationVoice() override;
    void join(const std::string& token, const std::string& channelName) override;
    void leave() override { isJoined = false; }
    void setAudioEnabled(bool isOn) override;
    void useSpeaker() override {}
    void setVolume(Volume volume, int value) override;

private:
    using Clip = std::shared_ptr<const AudioClip>;
    void prepare(const RadioLineMessage& line);
    void speakAt(Instant time, const Clip& clip);
    void speak(const Clip& clip);

    World& world;
    Ref<AudioSource> source;
    std::map<std::string, Clip> clips;  // by address
    bool isJoined = false, isSpeaking = false;
};

}
