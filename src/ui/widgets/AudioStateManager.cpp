#include "ui/widgets/AudioStateManager.h"

#include "ui/theme/UISounds.h"

namespace Game {

namespace {

const ComponentClass<AudioStateManager> audioStateManagerClass("AudioStateManager");
const ComponentClass<LegacyAnimationPlayer> legacyAnimationPlayerClass("LegacyAnimationPlayer");

constexpr struct {
    PlayStates state;
    std::string AudioStateManager::*sound;
    BlueprintRef AudioStateManager::*blueprint;
} moments[] = {
    {PlayStates::enter, &AudioStateManager::enterSound, &AudioStateManager::enter},
    {PlayStates::exit, &AudioStateManager::exitSound, &AudioStateManager::exit},
    {PlayStates::idle, &AudioStateManager::idleSound, &AudioStateManager::idle},
    {PlayStates::press, &AudioStateManager::pressSound, &AudioStateManager::press},
    {PlayStates::release, &AudioStateManager::releaseSound, &AudioStateManager::release},
    {PlayStates::refresh, &AudioStateManager::refreshSound, &AudioStateManager::refresh},
    {PlayStates::toggle, &AudioStateManager::toggleSound, &AudioStateManager::toggle},
    {PlayStates::custom1, &AudioStateManager::custom1Sound, &AudioStateManager::custom1},
    {PlayStates::custom2, &AudioStateManager::custom2Sound, &AudioStateManager::custom2},
    {PlayStates::custom3, &AudioStateManager::custom3Sound, &AudioStateManager::custom3},
};

}

void AudioStateManager::describe(Fields<AudioStateManager>& f) {
    f("playState", &AudioStateManager::playState);
    static const std::vector<std::string> soundNames = [] {
        std::vector<std::string> names;
        for (auto& moment : moments) names.push_back(std::string(enumText(moment.state)) + "Sound");
        return names;
    }();
    for (std::size_t i = 0; i < std::size(moments); ++i) {
        f(soundNames[i], moments[i].sound);
        f.optional(enumText(moments[i].state), moments[i].blueprint);
    }
    f.method("PlayEnter", &AudioStateManager::PlayEnter);
    f.method("PlayExit", &AudioStateManager::PlayExit);
    f.method("PlayIdle", &AudioStateManager::PlayIdle);
    f.method("PlayPress", &AudioStateManager::PlayPress);
    f.method("PlayRelease", &AudioStateManager::PlayRelease);
    f.method("PlayRefresh", &AudioStateManager::PlayRefresh);
    f.method("PlayToggle", &AudioStateManager::PlayToggle);
    f.method("PlayCustom1", &AudioStateManager::PlayCustom1);
    f.method("PlayCustom2", &AudioStateManager::PlayCustom2);
    f.method("PlayCustom3", &AudioStateManager::PlayCustom3);
    f.method("PlayState", &AudioStateManager::PlayState);
}

void AudioStateManager::created() {
    for (auto& moment : moments)
        if (auto& blueprint = this->*moment.blueprint)
            live.push_back({moment.state, blueprint.instantiate(&node()).get<AnimationAudioPlayer>()});
    if (playState != PlayStates::mute) PlayState(playState);
}

void AudioStateManager::PlayState(PlayStates newState) {
    playState = newState;
    for (auto& moment : moments)
        if (moment.state == newState && !(this->*moment.sound).empty()) UISounds::playSfx(this->*moment.sound);
    for (auto& [state, player] : live)
        if (player && state == newState) player->playClip();
    for (auto& [state, player] : live)
        if (player && state != newState) player->fadeOut();
}

// --- clips

void LegacyAnimationPlayer::describe(Fields<LegacyAnimationPlayer>& f) {
    f("startBehavior", &LegacyAnimationPlayer::startBehavior);
    f.optional("animationComponent", &LegacyAnimationPlayer::animationComponent);
    f.optional("audioStateManager", &LegacyAnimationPlayer::audioStateManager);
    f("off", &LegacyAnimationPlayer::off);
    f("on", &LegacyAnimationPlayer::on);
    f("press", &LegacyAnimationPlayer::press);
    f("refresh", &LegacyAnimationPlayer::refresh);
    f("release", &LegacyAnimationPlayer::release);
    f("toggle", &LegacyAnimationPlayer::toggle);
    f("turnOff", &LegacyAnimationPlayer::turnOff);
    f("turnOn", &LegacyAnimationPlayer::turnOn);
    f("aux1", &LegacyAnimationPlayer::aux1);
    f("aux2", &LegacyAnimationPlayer::aux2);
    f("aux3", &LegacyAnimationPlayer::aux3);
    f.method("PlayOff", &LegacyAnimationPlayer::PlayOff);
    f.method("PlayOn", &LegacyAnimationPlayer::PlayOn);
    f.method("PlayTurnOn", &LegacyAnimationPlayer::PlayTurnOn);
    f.method("PlayTurnOff", &LegacyAnimationPlayer::PlayTurnOff);
    f.method("PlayRefresh", &LegacyAnimationPlayer::PlayRefresh);
    f.method("PlayPress", &LegacyAnimationPlayer::PlayPress);
    f.method("PlayRelease", &LegacyAnimationPlayer::PlayRelease);
    f.method("PlayToggleOn", &LegacyAnimationPlayer::PlayToggleOn);
    f.method("PlayToggleOff", &LegacyAnimationPlayer::PlayToggleOff);
    f.method("PlayAux1", &LegacyAnimationPlayer::PlayAux1);
    f.method("PlayAux2", &LegacyAnimationPlayer::PlayAux2);
    f.method("PlayAux3", &LegacyAnimationPlayer::PlayAux3);
}

void LegacyAnimationPlayer::enabled() {
    switch (startBehavior) {
        case StartState::StartOff: return PlayOff();
        case StartState::AutoOn: return PlayTurnOn();
        case StartState::StartOn: return PlayOn();
    }
}

void LegacyAnimationPlayer::playMoment(const ClipName& clip, PlayStates sound, float speed) {
    if (animationComponent && !clip.path.empty()) {
        animationComponent->setClipName(clip);
        animationComponent->speed = speed;
        animationComponent->play();
    }
    if (audioStateManager && sound != PlayStates::mute) audioStateManager->PlayState(sound);
}

}
