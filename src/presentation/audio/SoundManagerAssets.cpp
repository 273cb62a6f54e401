/*
 * Turns a sound type into a clip to play. On creation the entries are spread into a lookup by
 * type; after the start readAll loads their clips one by one and keeps the short ones, so that
 * read can often answer from memory. Cheers and anti-cheers bypass the lookup and take turns
 * within lists of their own.
 */
#include "presentation/audio/SoundManagerAssets.h"

#include "engine/world/World.h"

namespace Game {

static const ComponentClass<SoundManagerAssets> soundManagerAssets("SoundManagerAssets");

void SoundManagerAssets::describe(Fields<SoundManagerAssets>& f) {
    f("clips", &SoundManagerAssets::clips);
    f("sfx_cheers", &SoundManagerAssets::sfx_cheers);
    f("sfx_antiCheers", &SoundManagerAssets::sfx_antiCheers);
}

void SoundManagerAssets::created() {
    // A type that stands in two entries gets the clip of the later one.
    for (const Entry& entry : clips)
        for (SoundClipTypes type : entry.types) names[type] = entry.clip;
}

Routine SoundManagerAssets::readAll() {
    constexpr double longestKept = 5;  // seconds; music is megabytes: whoever plays it keeps it
    for (std::size_t i = 0; i < clips.size(); ++i) {
        const auto clip = AudioClip::loadAhead(world(), clips[i].clip.path);
        co_await clip;
        // try_emplace leaves a clip that read has kept meanwhile, so that its users go on sharing
        // one object.
        if (clip.value() && clip.value()->length() <= longestKept) kept.try_emplace(clips[i].clip.path, clip.value());
    }
}

SoundManagerAssets::Clip SoundManagerAssets::read(const SoundName& name) {
    if (auto found = kept.find(name.path); found != kept.end()) return found->second;
    Clip clip = AudioClip::load(world(), name.path);
    // There is no limit of length here, but a clip that is not read yet is only returned, and the
    // next request asks for it again.
    if (clip && clip->isRead()) kept[name.path] = clip;
    return clip;
}

SoundManagerAssets::Clip SoundManagerAssets::next(const std::vector<SoundName>& sounds, std::size_t& index) {
    if (sounds.empty()) return nullptr;
    Clip clip = read(sounds[index]);
    // With three sounds the index runs 0, 1, 2, 0, and it moves on even if a sound gave no clip.
    index = (index + 1) % sounds.size();
    return clip;
}

SoundManagerAssets::Clip SoundManagerAssets::getClip(SoundClipTypes type) {
    if (type == SoundClipTypes::cheer) return next(sfx_cheers, cheerSoundIndex);
    if (type == SoundClipTypes::antiCheer) return next(sfx_antiCheers, antiCheerSoundIndex);
    auto found = names.find(type);
    return found == names.end() ? nullptr : read(found->second);
}

}
