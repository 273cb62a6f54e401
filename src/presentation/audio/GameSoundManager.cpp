/*
 * Turns sound types into clips and playing sources. The static calls of GameSoundManager find the
 * one instance and pass the type to the SoundManagerAssets that created() made, which finds the
 * entry, chooses a take and keeps clips it has read. Without a manager or its assets they return
 * none or stay silent. Widgets reach the same calls by the name of a type, through two functions
 * that the manager puts into the world and takes out again when it is destroyed.
 */
#include "presentation/audio/GameSoundManager.h"

#include "assets/AssetManager.h"
#include "engine/random/Random.h"
#include "engine/tween/Tween.h"
#include "engine/world/World.h"
#include "models/UserEvents.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<GameSoundManager> gameSoundManager("GameSoundManager");
static const ComponentClass<SoundManagerAssets> soundManagerAssets("SoundManagerAssets");
static const ComponentClass<ThemedMusic> themedMusicClass("ThemedMusic");

void GameSoundManager::describe(Fields<GameSoundManager>& f) {
    f.inherit<SoundManager>();
    f("soundManagerAssetTemplate", &GameSoundManager::soundManagerAssetTemplate);
}

// None also when the present sound manager is of another class.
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
    // The stop function holds a pointer to this manager, so it has to go before the manager does.
    world().part<UISounds>() = {};
    SoundManager::destroyed();
}

void GameSoundManager::answerWidgets() {
    auto& widgets = world().part<UISounds>();
    // A name that is no sound type becomes `none` instead of failing.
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
    // Only `music` comes from the theme's blueprint; other types are looked up like any sound.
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
    // The callback keeps only the type and the volume, and play looks up the manager again when
    // the time has come.
    callLater(this, Seconds(delay), [type, baseVolume] { play(type, baseVolume); }).onRealTime();
}

void SoundManagerAssets::created() {
    // Where two entries name the same type, the later one wins.
    for (std::size_t i = 0; i < clips.size(); ++i)
        for (SoundClipTypes type : clips[i].types) places[type] = i;
    world().part<Ref<SoundManagerAssets>>() = this;
}

SoundManagerAssets* SoundManagerAssets::current() { return World::current().part<Ref<SoundManagerAssets>>().get(); }

Routine SoundManagerAssets::readAll() {
    constexpr double longestKept = 5;  // seconds; music is megabytes: what plays it keeps it
    std::vector<std::string> paths;
    for (const Entry& entry : clips)
        for (const auto* takes : {&entry.clip, &entry.poor})
            for (const SoundName& take : *takes) paths.push_back(take.path);
    // Waits for each clip before it asks for the next, so these reads run one after another.
    for (std::size_t i = 0; i < paths.size(); ++i) {
        const auto clip = AudioClip::loadAhead(world(), paths[i]);
        co_await clip;
        // try_emplace leaves a clip alone that read has kept for the same path in the meantime.
        if (clip.value() && clip.value()->length() <= longestKept) kept.try_emplace(paths[i], clip.value());
    }
}

SoundManagerAssets::Clip SoundManagerAssets::read(const SoundName& name) {
    if (auto found = kept.find(name.path); found != kept.end()) return found->second;
    Clip clip = AudioClip::load(world(), name.path);
    // A clip that is still being read is handed out but not kept, so the next call asks for it
    // again.
    if (clip && clip->isRead()) kept[name.path] = clip;
    return clip;
}

SoundManagerAssets::Clip SoundManagerAssets::next(const std::vector<SoundName>& sounds, std::size_t& index) {
    // Also guards the remainder below, which would divide by zero.
    if (sounds.empty()) return nullptr;
    Clip clip = read(sounds[index]);
    // Three sounds come as 0, 1, 2, 0 and so on.
    index = (index + 1) % sounds.size();
    return clip;
}

SoundManagerAssets::Clip SoundManagerAssets::getClip(SoundClipTypes type) {
    // Cheers and groans are served from their own lists before the entries are searched.
    if (type == SoundClipTypes::cheer) return next(sfx_cheers, cheerSoundIndex);
    if (type == SoundClipTypes::antiCheer) return next(sfx_antiCheers, antiCheerSoundIndex);
    auto found = places.find(type);
    return found == places.end() || clips[found->second].clip.empty() ? nullptr : read(clips[found->second].clip[0]);
}

void SoundManagerAssets::play(SoundManager& manager, SoundClipTypes type, float volume, Stroke stroke) {
    constexpr float pitchApart = 0.025f, softer = 0.12f;  // shares: heard as another stroke, not as another ball
    auto found = places.find(type);
    if (found == places.end()) return void(manager.playSfx(getClip(type), 0, volume));
    const Entry& entry = clips[found->second];
    // An entry without poor takes uses its ordinary ones for a poor stroke as well.
    const auto& takes = stroke == Stroke::Poor && !entry.poor.empty() ? entry.poor : entry.clip;
    if (takes.size() < 2) return void(manager.playSfx(getClip(type), 0, volume));
    const std::uint64_t use = uses[found->second]++;
    // Each pair of use and place gives its own seed: with 40 entries, the third use (2) of place 3
    // gives 2 * 40 + 3 + 1 = 84. The counts start at zero with this component, which makes the
    // variations repeat from game to game.
    Random random(use * clips.size() + found->second + 1);
    // The loss of volume lies between 0 and 0.12, so 0.8 plays at 0.704 or more; the pitch lies
    // between 0.975 and 1.025. Swapping the two draws would change the row of sounds.
    const float lower = softer * random.unit(), pitch = 1 + random.between(-pitchApart, pitchApart);
    // Takes follow one another by the count of uses, which ordinary and poor strokes share.
    if (AudioSource* source = manager.playSfx(read(takes[use % takes.size()]), 0, volume * (1 - lower)))
        source->setPitch(pitch);
}

AudioSource* SoundManagerAssets::sourceOf(const SoundManager& manager, SoundClipTypes type) {
    auto found = places.find(type);
    if (found == places.end()) return manager.getSfxAudioSource(getClip(type));
    AudioSource* silent = nullptr;
    const Entry& entry = clips[found->second];
    // The caller knows the type but not which take was chosen, so the takes of both kinds are
    // searched.
    for (const auto* takes : {&entry.clip, &entry.poor})
        for (const SoundName& take : *takes) {
            AudioSource* source = manager.getSfxAudioSource(read(take));
            if (source && source->isPlaying()) return source;
            // Remembers the first source found, as the answer if none of them is playing.
            if (!silent) silent = source;
        }
    return silent;
}

}
