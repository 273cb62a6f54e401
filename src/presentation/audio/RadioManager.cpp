/*
 * Keeps a live announcer's channel running while three things agree: the game asked for radio, the
 * player's switch is on and the server's switches name a channel. RadioManager gathers these, and
 * its reconcile() turns them into Play() and Stop() calls on RadioPlayer. The player opens a voice
 * channel, fetches a token, joins with it, and after trouble repeats the last two steps on a
 * timer. Speaking events travel the other way, from the channel to makeRoom(), which quiets music
 * and effects.
 */
#include "presentation/audio/RadioManager.h"

#include "core/services/ServiceLocator.h"
#include "engine/describe/Json.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "models/UserEvents.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/DivoServiceApi.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/audio/StationVoice.h"

namespace Game {

static const ComponentClass<RadioPlayer> radioPlayerClass("RadioPlayer");
static const ComponentClass<RadioManager> radioManagerClass("RadioManager");

static constexpr Seconds firstWait = 1s, longestWait = 30s;

void RadioPlayer::setState(StreamingPlaybackState newState) {
    // The new state is stored before the listener runs, so a listener that asks isPlaying() gets
    // the new answer. Setting the same state again tells nobody.
    if (std::exchange(state, newState) != newState && OnChangePlaybackState) OnChangePlaybackState(newState);
}

void RadioPlayer::Play(const std::string& name) {
    if (isPlaying()) return;
    channelName = name;
    wait = firstWait;
    setState(StreamingPlaybackState::Starting);
    openChannel();
    getTokenAndJoin();
}

void RadioPlayer::Stop() {
    // A token answer still under way becomes stale here. Without this it would call join() on the
    // voice that is released below.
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
        // One entry for each Quality in the order of declaration: Bad is number 4 and gives
        // Orange, Detecting is number 8 and gives Yellow. A change to that enum needs the same
        // change here.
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
    // The timer must run before leave() is called: the onLeft that follows comes back into this
    // method and has to find waiting active, or one trouble would be handled twice.
    waiting = callLater(this, wait, [this] { getTokenAndJoin(); }).onRealTime();
    wait = std::min(wait * 2, longestWait);
    voice->leave();
}

void RadioPlayer::pauseRadio(bool pause) {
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
    if (voice) voice->setVolume(VoiceChannel::Volume(which[1] - '1'), *value);
    return "Volume " + which + " set to " + second;
}

void RadioManager::created() {
    SceneBehaviourSingleton::created();
    radioPlayer = node().add<RadioPlayer>();
    radioPlayer->onSpeaking = makeRoom;
    auto& voices = world().part<VoiceService>();
    // An open function that is already there is kept; StationVoice is the default.
    if (!voices.open) voices.open = [] { return std::make_unique<StationVoice>(); };
    if (auto* hub = EventHub::instance())
        hub->subscribe<UserLoginEvent>(this, [this, hub](const UserLoginEvent& event) {
            if (event.user) userId = event.user->id;
            // Without this a second login would add a second subscription, and onSwitches() would
            // run twice for each update.
            hub->unsubscribe<DivoUpdatedEvent>(this);
            hub->subscribe<DivoUpdatedEvent>(this, [this](const DivoUpdatedEvent& update) { onSwitches(update); });
        });
}

// Each user has a separate switch: id "42" gives "42.announcerSetting", and before a login it is
// "common.announcerSetting".
std::string RadioManager::settingKey() const { return (userId.empty() ? "common" : userId) + ".announcerSetting"; }

// A switch that was never stored reads as 1, so the announcer is on until it is turned off.
bool RadioManager::isAnnouncerOn() const { return world().part<Preferences>().number(settingKey(), 1) == 1; }

void RadioManager::setAnnouncerState(bool isOn) {
    auto& preferences = world().part<Preferences>();
    preferences.set(settingKey(), isOn ? 1 : 0);
    preferences.save();
    // reconcile() reads the stored switch, so it must follow set(). Listeners are told last and
    // find the channel already started or stopped.
    reconcile();
    onAnnouncerStateChange();
}

void RadioManager::resetUserSettings() {
    if (userId.empty()) return;
    auto& preferences = world().part<Preferences>();
    preferences.remove(settingKey());
    preferences.save();
}

// Damaged data about the station changes nothing.
void RadioManager::onSwitches(const DivoUpdatedEvent& event) {
    auto find = [&](const char* name) {
        const auto found = event.configs ? event.configs->find(name) : DivoConfigs::const_iterator();
        return event.configs && found != event.configs->end() ? std::optional(found->second.stringVal) : std::nullopt;
    };
    try {
        const auto text = find("radioConfiguration");
        const auto station = text ? std::optional(readJson<RadioStationData>(*text)) : std::nullopt;
        // Without a voice service nobody can be heard, and music and sounds would rest for nothing.
        const bool canListen = bool(world().part<VoiceService>().open);
        // A missing entry clears the channel, and reconcile() below then stops a running one. If
        // readJson() throws, this assignment is not reached and the former channel stays.
        divoChannelName = station && canListen ? std::optional(station->radioChannel) : std::nullopt;
        if (auto* sounds = SoundManager::instance(); sounds && station) {
            sounds->sfxOnVolumeLevelWhenDucked = station->duckSfx;
            sounds->loopingSfxOnVolumeLevelWhenDucked = station->duckLoopSfx;
        }
    } catch (const std::exception& error) {
        return logWarning(std::string("radioConfiguration: ") + error.what());
    }
    reconcile();
    // Cleared before reading, so a missing or damaged entry leaves no data instead of that of the
    // former update.
    radioAnnouncerData.reset();
    try {
        if (const auto text = find("announcer")) radioAnnouncerData = readJson<RadioAnnouncerData>(*text);
    } catch (const std::exception& error) {
        logWarning(std::string("announcer: ") + error.what());
    }
}

void RadioManager::startRadio() {
    // The wish outlasts this call: if the channel is not known yet or the switch is off, a later
    // reconcile() starts the radio.
    wantRadioPlaying = true;
    reconcile();
}

void RadioManager::stopRadio() {
    wantRadioPlaying = false;
    stopChannel();
}

void RadioManager::reconcile() {
    const bool isWanted = wantRadioPlaying && isAnnouncerOn() && divoChannelName;
    // Play() ignores a new name while the player is busy, so a changed channel is stopped first.
    // With "a" running and "b" named by the server, stopChannel() makes isPlaying() false and
    // Play("b") follows. An unchanged name interrupts nothing, not even the wait between two
    // attempts.
    if (currentRadioChannel && (!isWanted || divoChannelName != currentRadioChannel)) stopChannel();
    if (!isWanted || radioPlayer->isPlaying()) return;
    currentRadioChannel = divoChannelName;
    radioPlayer->Play(*currentRadioChannel);
}

void RadioManager::stopChannel() {
    currentRadioChannel.reset();
    radioPlayer->Stop();
    // Stop() drops the voice, so an announcer cut off while speaking brings no event for the end.
    // Without this call the music would stay muted and the effects ducked.
    makeRoom(false);
}

void RadioManager::makeRoom(bool isSpeaking) {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    isSpeaking ? sounds->muteMusic() : sounds->restoreMutedMusic();
    isSpeaking ? sounds->duckSfx() : sounds->restoreDuckedSfx();
}

}
