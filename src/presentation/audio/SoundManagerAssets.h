#pragma once
#include <map>
#include <vector>

#include "engine/sound/AudioSource.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

using namespace engine;

class SoundManager;

// Which sound stands for each type. Short ones are read beside the frames after the start, so that none holds up the
// frame in which it is first heard.
class SoundManagerAssets : public Component {
public:
    using Clip = std::shared_ptr<const AudioClip>;
    struct Entry {
        std::vector<SoundName> clip;        // takes of it
        std::vector<SoundName> poor;        // for a stroke that missed the middle of the club; may be none
        std::vector<SoundClipTypes> types;  // alike ones share it
        static void describe(auto& f) {
            f("clip", &Entry::clip), f.optional("poor", &Entry::poor), f("types", &Entry::types);
        }
    };
    std::vector<Entry> clips;
    std::vector<SoundName> sfx_cheers, sfx_antiCheers;

    // Returns the first of several takes, or none. For a cheer or a groan, each call moves on to the next one.
    Clip getClip(SoundClipTypes type);

    // Plays one of its takes, a little higher or lower and softer each time: the same row of them in each game.
    enum class Stroke { Clean, Poor };
    void play(SoundManager& manager, SoundClipTypes type, float volume, Stroke stroke = Stroke::Clean);
    // The source that plays a take of this sound now, or else one that has played it; or none.
    AudioSource* sourceOf(const SoundManager& manager, SoundClipTypes type);
    static SoundManagerAssets* current();  // or none

    static void describe(Fields<SoundManagerAssets>& f);

private:
    void created() override;
    void started() override { startRoutine(readAll()); }
    Routine readAll();
    Clip read(const SoundName& name);
    Clip next(const std::vector<SoundName>& sounds, std::size_t& index);

    std::map<SoundClipTypes, std::size_t> places;  // in `clips`
    std::map<std::size_t, std::uint64_t> uses;     // of each place
    std::map<std::string, Clip> kept;
    std::size_t cheerSoundIndex = 0, antiCheerSoundIndex = 0;
};

}
