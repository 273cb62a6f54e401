#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/tween/Tween.h"
#include "engine/world/Component.h"
#include "net/commands/ClientCommand.h"
#include "net/services/DivoServiceApi.h"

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

struct GetRadioTokenCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string channel_name;
        int userId = 0;
        static void describe(auto& f) {
            f("channel_name", &Params::channel_name);
            f("userId", &Params::userId);
        }
    };
    struct Result {
        std::string token;
        static void describe(auto& f) { f("token", &Result::token); }
    };
};

enum class StreamingPlaybackState { Stopped, Starting, Buffering, Playing };
enum class StreamingStatus { Black, Red, Orange, Yellow, Green };  // how well the stream comes

// Listens to one channel. After trouble it joins again: at first after a second, then ever later.
class RadioPlayer : public Component {
public:
    std::function<void(StreamingPlaybackState)> OnChangePlaybackState;
    std::function<void(bool)> onSpeaking;  // somebody begins or ends

    void Play(const std::string& channelName);  // unless it plays
    void Stop();
    bool isPlaying() const { return state != StreamingPlaybackState::Stopped; }
    StreamingPlaybackState PlaybackState() const { return state; }
    StreamingStatus GetStreamingStatus() const { return streamingStatus; }
    void pauseRadio(bool pause);
    std::string volume(const std::string& input);  // for developers: "v2 80"

    void applicationPaused(bool isPaused) override { pauseRadio(isPaused); }
    void destroyed() override { Stop(); }
    static void describe(Fields<RadioPlayer>&) {}

private:
    void setState(StreamingPlaybackState newState);
    void openChannel();
    void getTokenAndJoin();
    void onTrouble();

    std::unique_ptr<VoiceChannel> voice;
    std::string channelName;
    StreamingPlaybackState state = StreamingPlaybackState::Stopped;
    StreamingStatus streamingStatus = StreamingStatus::Black;
    int start = 0;  // answers to an earlier one come too late
    Tween waiting;
    Seconds wait{0};
};

struct DivoUpdatedEvent;

// Decides when an announcer is heard and on which channel, which the server's switches name. While the announcer speaks,
// the music rests and sounds are softer.
class RadioManager : public SceneBehaviourSingleton<RadioManager> {
public:
    std::optional<RadioAnnouncerData> radioAnnouncerData;
    Event<> onAnnouncerStateChange;  // the player's switch was set

    void startRadio();
    void stopRadio();
    bool isMicHot() const { return wantRadioPlaying && (currentRadioChannel || divoChannelName); }
    bool isAnnouncerOn() const;
    bool hasStation() const { return divoChannelName && !divoChannelName->empty(); }  // somebody to listen to
    void setAnnouncerState(bool isOn);
    std::string getCurrentRadioChannel() const { return currentRadioChannel.value_or(""); }
    void resetUserSettings();
    const RadioPlayer& player() const { return *radioPlayer; }

    void created() override;

private:
    std::string settingKey() const;
    void onSwitches(const DivoUpdatedEvent& event);
    void reconcile();
    void stopChannel();
    static void makeRoom(bool isSpeaking);

    Ref<RadioPlayer> radioPlayer;
    std::string userId;
    bool wantRadioPlaying = false;
    std::optional<std::string> currentRadioChannel, divoChannelName;
};

}
