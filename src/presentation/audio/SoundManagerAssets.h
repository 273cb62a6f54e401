#pragma once
#include <map>
#include <vector>

#include "engine/sound/AudioSource.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

using namespace engine;

// Which sound stands for each type. Short ones are read beside the frames after the start, so that none holds up the
// frame in which it is first heard.
class SoundManagerAssets : public Component {
public:
    using Clip = std::shared_ptr<const AudioClip>;
    struct Entry {
        SoundName clip;
        std::vector<SoundClipTypes> types;  // alike ones share it
        static void describe(Fields<Entry>& f) { f("clip", &Entry::clip), f("types", &Entry::types); }
    };
    std::vector<Entry> clips;
    std::vector<SoundName> sfx_cheers, sfx_antiCheers;

    // Or none. Each look-up of a cheer or a groan moves on to the next.
    Clip getClip(SoundClipTypes type);

    static void describe(Fields<SoundManagerAssets>& f);

private:
    void created() override;
    void started() override { startRoutine(readAll()); }
    Routine readAll();
    Clip read(const SoundName& name);
    Clip next(const std::vector<SoundName>& sounds, std::size_t& index);

    std::map<SoundClipTypes, SoundName> names;
    std::map<std::string, Clip> kept;
    std::size_t cheerSoundIndex = 0, antiCheerSoundIndex = 0;
};

}
