#include "presentation/audio/GameSoundManager.h"

#include "assets/AssetManager.h"
#include "engine/tween/Tween.h"
#include "models/UserEvents.h"
#include "presentation/audio/SoundManagerAssets.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<GameSoundManager> gameSoundManager("GameSoundManager");
static const ComponentClass<ThemedMusic> themedMusicClass("ThemedMusic");

void GameSoundManager::describe(Fields<GameSoundManager>& f) {
    f.inherit<SoundManager>();
    f("soundManagerAssetTemplate", &GameSoundManager::soundManagerAssetTemplate);
}

GameSoundManager* GameSoundManager::instance() { return dynamic_cast<GameSoundManager*>(SoundManager::instance()); }

void GameSoundManager::created() {
    SoundManager::created();
    if (auto* assets = AssetManager::instance()) {
        const std::string path = assets->constructAssetPath(false, "Blueprints/ThemeAssets/Music", ".blueprint");
        if (Node* music = assets->instantiateBlueprint(path, &node())) themedMusic = music->get<ThemedMusic>();
    }
    soundManagerAssets = soundManagerAssetTemplate.instantiate(&node()).get<SoundManagerAssets>();
    answerWidgets();
    if (auto* hub = EventHub::instance())
        hub->subscribe<UserLoginEvent>(this, [this](const UserLoginEvent& event) { setUserId(event.user->id); });
}

void GameSoundManager::destroyed() {
    world().part<UISounds>() = {};
    SoundManager::destroyed();
}

void GameSoundManager::answerWidgets() {
    auto& widgets = world().part<UISounds>();
    widgets.play = [](std::string_view type) { play(enumValue<SoundClipTypes>(type).value_or(SoundClipTypes::none)); };
    widgets.stop = [this](std::string_view type) {
        stopSfx(getSfxAudioSource(enumValue<SoundClipTypes>(type).value_or(SoundClipTypes::none)));
    };
}

SoundManager::Clip GameSoundManager::getClip(SoundClipTypes type) {
    auto* manager = instance();
    return manager && manager->soundManagerAssets ? manager->soundManagerAssets->getClip(type) : nullptr;
}

SoundManager::Clip GameSoundManager::getMusicClip(SoundClipTypes type) {
    if (type != SoundClipTypes::music) return getClip(type);
    auto* manager = instance();
    if (!manager || !manager->themedMusic) return nullptr;
    return AudioClip::load(manager->world(), manager->themedMusic->menuMusic.path);
}

AudioSource* GameSoundManager::getSfxAudioSource(SoundClipTypes type) {
    auto* manager = instance();
    return manager && manager->soundManagerAssets ? manager->soundManagerAssets->sourceOf(*manager, type) : nullptr;
}

void GameSoundManager::play(SoundClipTypes type, float volume) {
    auto* manager = instance();
    if (manager && manager->soundManagerAssets) manager->soundManagerAssets->play(*manager, type, volume);
}

void GameSoundManager::delayedPlaySfx(SoundClipTypes type, float baseVolume, float delay) {
    callLater(this, Seconds(delay), [type, baseVolume] { play(type, baseVolume); }).onRealTime();
}

}
