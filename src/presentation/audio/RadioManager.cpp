#include "presentation/audio/RadioManager.h"

#include "engine/describe/Json.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "models/UserEvents.h"
#include "net/services/DivoServiceApi.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/audio/StationVoice.h"

namespace Game {

static const ComponentClass<RadioManager> radioManagerClass("RadioManager");

void RadioManager::created() {
    SceneBehaviourSingleton::created();
    radioPlayer = node().add<RadioPlayer>();
    radioPlayer->onSpeaking = makeRoom;
    auto& voices = world().part<VoiceService>();
    if (!voices.open) voices.open = [] { return std::make_unique<StationVoice>(); };
    if (auto* hub = EventHub::instance())
        hub->subscribe<UserLoginEvent>(this, [this, hub](const UserLoginEvent& event) {
            if (event.user) userId = event.user->id;
            hub->unsubscribe<DivoUpdatedEvent>(this);
            hub->subscribe<DivoUpdatedEvent>(this, [this](const DivoUpdatedEvent& update) { onSwitches(update); });
        });
}

std::string RadioManager::settingKey() const { return (userId.empty() ? "common" : userId) + ".announcerSetting"; }

bool RadioManager::isAnnouncerOn() const { return world().part<Preferences>().number(settingKey(), 1) == 1; }

void RadioManager::setAnnouncerState(bool isOn) {
    auto& preferences = world().part<Preferences>();
    preferences.set(settingKey(), isOn ? 1 : 0);
    preferences.save();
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
        divoChannelName = station && canListen ? std::optional(station->radioChannel) : std::nullopt;
        if (auto* sounds = SoundManager::instance(); sounds && station) {
            sounds->sfxOnVolumeLevelWhenDucked = station->duckSfx;
            sounds->loopingSfxOnVolumeLevelWhenDucked = station->duckLoopSfx;
        }
    } catch (const std::exception& error) {
        return logWarning(std::string("radioConfiguration: ") + error.what());
    }
    reconcile();
    radioAnnouncerData.reset();
    try {
        if (const auto text = find("announcer")) radioAnnouncerData = readJson<RadioAnnouncerData>(*text);
    } catch (const std::exception& error) {
        logWarning(std::string("announcer: ") + error.what());
    }
}

void RadioManager::startRadio() {
    wantRadioPlaying = true;
    reconcile();
}

void RadioManager::stopRadio() {
    wantRadioPlaying = false;
    stopChannel();
}

void RadioManager::reconcile() {
    const bool isWanted = wantRadioPlaying && isAnnouncerOn() && divoChannelName;
    if (currentRadioChannel && (!isWanted || divoChannelName != currentRadioChannel)) stopChannel();
    if (!isWanted || radioPlayer->isPlaying()) return;
    currentRadioChannel = divoChannelName;
    radioPlayer->Play(*currentRadioChannel);
}

void RadioManager::stopChannel() {
    currentRadioChannel.reset();
    radioPlayer->Stop();
    makeRoom(false);
}

void RadioManager::makeRoom(bool isSpeaking) {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    isSpeaking ? sounds->muteMusic() : sounds->restoreMutedMusic();
    isSpeaking ? sounds->duckSfx() : sounds->restoreDuckedSfx();
}

}
