/*
 * Turns Ogg Vorbis files into 16-bit samples and shares the clips by name. load() decodes a small,
 * short file at once; for another it hands out a clip without samples and fills that same object
 * when the background read is done. loadAhead() reads in the background whatever the size and
 * promises the clip. Both look first into the world's LoadedClips, and both end in decode(), where
 * an OggReader feeds the library from memory. Failures travel as exceptions up to the place that
 * logs them.
 */
#include <vorbis/vorbisfile.h>

#include "engine/async/Background.h"
#include "engine/files/Content.h"
#include "engine/log/ContentMistake.h"
#include "engine/object/LoadedThing.h"
#include "engine/sound/AudioClip.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr double longestClip = 600;              // seconds; a damaged header must not fill the memory
constexpr double longestAtOnce = 5;              // seconds; what is longer would hold up a frame
constexpr std::size_t largestAtOnce = 64 << 10;  // bytes; nothing longer is worth reading to its end for that

// The file as the library sees it through the callbacks below. `place` stays between 0 and the
// size of the file, which the subtraction in readOgg relies on.
struct OggMemory {
    std::string_view file;
    std::size_t place = 0;
};

// Works like fread: it copies what is left at most and returns whole items, so that 0 tells the
// library that the file ends.
std::size_t readOgg(void* to, std::size_t size, std::size_t count, void* source) {
    auto& memory = *static_cast<OggMemory*>(source);
    std::size_t bytes = std::min(size * count, memory.file.size() - memory.place);
    std::memcpy(to, memory.file.data() + memory.place, bytes);
    memory.place += bytes;
    return size ? bytes / size : 0;
}

// A place outside the file is refused and leaves the old one as it was; the very end is allowed,
// since seeking there and asking tellOgg gives the size.
int seekOgg(void* source, ogg_int64_t offset, int whence) {
    auto& memory = *static_cast<OggMemory*>(source);
    std::int64_t from = whence == SEEK_SET   ? 0
                        : whence == SEEK_CUR ? std::int64_t(memory.place)
                                             : std::int64_t(memory.file.size());
    if (from + offset < 0 || from + offset > std::int64_t(memory.file.size())) return -1;
    memory.place = std::size_t(from + offset);
    return 0;
}

long tellOgg(void* source) { return long(static_cast<OggMemory*>(source)->place); }

// Weak pointers, so that the list keeps no clip in memory. The entry of a name outlives its clip,
// and the next load() fills it again.
struct LoadedClips {
    std::map<std::string, std::weak_ptr<const AudioClip>> clips;
};

std::string fileOf(const std::string& name) { return "sounds/" + name + ".ogg"; }

std::shared_ptr<AudioClip> readWhole(World& world, const std::string& name) {
    auto file = world.part<Content>().read(fileOf(name));
    if (!file) throw std::runtime_error("is missing");
    return AudioClip::decode(name, *file);
}

// In the list of what is loaded while somebody has it. Its samples change on the game's thread only.
std::shared_ptr<AudioClip> listed(AudioClip made) {
    // The deleter takes the clip off the list of loaded things while its address is still valid,
    // and only then frees it.
    std::shared_ptr<AudioClip> clip(new AudioClip(std::move(made)), [](AudioClip* gone) {
        LoadedThing::ends(gone);
        delete gone;
    });
    LoadedThing::begins(
        clip.get(), LoadedThing::Kind::Sound,
        [](const void* thing) {
            // A function and not a number, because a clip from load() may get its samples long
            // after it was listed.
            return std::int64_t(static_cast<const AudioClip*>(thing)->samples.size() * sizeof(std::int16_t));
        },
        clip->name);
    return clip;
}

// The words of the exceptions are written to follow the file's name: "sounds/ball/hit.ogg: is
// missing".
void tellMistake(const std::string& name, const std::string& mistake) {
    tellContentMistake(fileOf(name) + ": " + mistake);
}

}

// What the head of a file says, and the way to the rest.
struct OggReader {
    // The library keeps the address of `memory`, so a reader must stay where it was made; the
    // deleted assignment below rules out copying and moving altogether. The bytes behind `file`
    // must outlive it.
    explicit OggReader(std::string_view file) : memory{file} {
        if (ov_open_callbacks(&memory, &ogg, nullptr, 0, {readOgg, seekOgg, nullptr, tellOgg}) != 0)
            throw std::runtime_error("no Ogg Vorbis sound");
    }
    ~OggReader() { ov_clear(&ogg); }
    OggReader& operator=(OggReader&&) = delete;

    double length() { return ov_time_total(&ogg, -1); }  // seconds

    void readInto(AudioClip& clip) {
        clip.rate = int(ov_info(&ogg, -1)->rate);
        clip.channels = ov_info(&ogg, -1)->channels;
        // Written as a negated range, so that the negative length that the library gives for an
        // error is refused as well.
        if (clip.channels > 2 || clip.rate < 8000 || !(length() >= 0 && length() <= longestClip))
            throw std::runtime_error("more than two channels, or too long");
        clip.samples = samples();
    }

    std::vector<std::int16_t> samples() {
        std::vector<std::int16_t> all;
        // In samples of all channels: 600 seconds at 48,000 with two channels are 57,600,000.
        const std::size_t most =
            std::size_t(longestClip) * std::size_t(ov_info(&ogg, -1)->rate * ov_info(&ogg, -1)->channels);
        // The total comes from the file and may be wrong or negative, so it only sizes the
        // reservation, and never beyond `most`.
        all.reserve(std::min(most, std::size_t(std::max<ogg_int64_t>(ov_pcm_total(&ogg, -1), 0)) *
                                       std::size_t(ov_info(&ogg, -1)->channels)));
        std::array<char, 16'384> part;
        for (int section = 0;;) {
            // Asks for signed 16-bit little-endian samples. A full part of 16,384 bytes makes
            // 8,192 of them.
            const long bytes = ov_read(&ogg, part.data(), int(part.size()), 0, 2, 1, &section);
            if (bytes < 0) throw std::runtime_error("damaged");
            if (bytes == 0) return all;
            const std::size_t before = all.size();
            all.resize(before + std::size_t(bytes) / 2);
            std::memcpy(all.data() + before, part.data(), std::size_t(bytes));
            // Counts what was really decoded, whatever length the file claimed. The excess is at
            // most one part.
            if (all.size() > most) throw std::runtime_error("too long");
        }
    }

    OggMemory memory;
    OggVorbis_File ogg;
};

std::shared_ptr<AudioClip> AudioClip::decode(std::string name, std::string_view file) {
    // Filled before it is listed, so that a file that throws leaves no entry among the loaded
    // things.
    AudioClip clip;
    clip.name = std::move(name);
    OggReader(file).readInto(clip);
    return listed(std::move(clip));
}

std::shared_ptr<const AudioClip> AudioClip::load(World& world, const std::string& name) {
    auto& known = world.part<LoadedClips>().clips[name];
    if (auto clip = known.lock()) return clip;
    try {
        // The one byte more tells a file of exactly 64 KiB, which may be decoded here, from a
        // longer one, of which this is only the beginning.
        auto file = world.part<Content>().readBeginning(fileOf(name), largestAtOnce + 1);
        if (!file) throw std::runtime_error("is missing");
        if (file->size() <= largestAtOnce && OggReader(*file).length() <= longestAtOnce) {
            auto clip = decode(name, *file);
            known = clip;
            return clip;
        }
    } catch (const std::exception& error) {
        tellMistake(name, error.what());
        return nullptr;
    }
    AudioClip coming;
    coming.name = name;
    // Keeps a source that waits for this clip from reaching the end of it before the samples are
    // there.
    coming.announced = std::numeric_limits<double>::infinity();
    auto clip = listed(std::move(coming));
    known = clip;
    // The callbacks hold the clip, so it lives until the reading ends, even if everybody else has
    // let go of it.
    inBackground(world, [&world, name] { return readWhole(world, name); })
        .then(detached([clip](const std::shared_ptr<AudioClip>& read) { *clip = std::move(*read); }))
        .catchError(detached([clip](const Failure& failure) {
            // With infinity left here, a source would wait for good. With 0, one that does not
            // loop ends at its next update.
            clip->announced = 0;
            tellMistake(clip->name, failure.message());
        }));
    return clip;
}

Promise<std::shared_ptr<const AudioClip>> AudioClip::loadAhead(World& world, const std::string& name) {
    using Clip = std::shared_ptr<const AudioClip>;
    if (auto clip = world.part<LoadedClips>().clips[name].lock()) return Promise<Clip>::resolved(clip);
    return inBackground(world, [&world, name]() -> Clip { return readWhole(world, name); })
        .then(detached([&world, name](const Clip& clip) {
            // Looked up again, because load() may have listed a clip of this name in the meantime.
            // That one wins, so that all share one object, and the one just read is dropped.
            auto& known = world.part<LoadedClips>().clips[name];
            if (auto other = known.lock()) return other;  // somebody could not wait
            known = clip;
            return clip;
        }))
        .catchError(detached([name](const Failure& failure) {
            tellMistake(name, failure.message());
            return Clip();
        }));
}

}
