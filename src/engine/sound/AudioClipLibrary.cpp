#include <vorbis/vorbisfile.h>

#include <map>
#include <stdexcept>

#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/sound/AudioClip.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr double longestClip = 600;  // seconds; a damaged header must not fill the memory

struct OggMemory {
    std::string_view file;
    std::size_t place = 0;
};

std::size_t readOgg(void* to, std::size_t size, std::size_t count, void* source) {
    auto& memory = *static_cast<OggMemory*>(source);
    std::size_t bytes = std::min(size * count, memory.file.size() - memory.place);
    std::memcpy(to, memory.file.data() + memory.place, bytes);
    memory.place += bytes;
    return size ? bytes / size : 0;
}

int seekOgg(void* source, ogg_int64_t offset, int whence) {
    auto& memory = *static_cast<OggMemory*>(source);
    std::int64_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? std::int64_t(memory.place) : std::int64_t(memory.file.size());
    if (from + offset < 0 || from + offset > std::int64_t(memory.file.size())) return -1;
    memory.place = std::size_t(from + offset);
    return 0;
}

long tellOgg(void* source) { return long(static_cast<OggMemory*>(source)->place); }

struct LoadedClips {
    std::map<std::string, std::weak_ptr<const AudioClip>> clips;
};

}

std::shared_ptr<const AudioClip> AudioClip::decode(std::string name, std::string_view file) {
    OggMemory memory{file};
    OggVorbis_File ogg;
    if (ov_open_callbacks(&memory, &ogg, nullptr, 0, {readOgg, seekOgg, nullptr, tellOgg}) != 0)
        throw std::runtime_error("no Ogg Vorbis sound: " + name);
    std::unique_ptr<OggVorbis_File, int (*)(OggVorbis_File*)> closing(&ogg, ov_clear);
    auto clip = std::make_shared<AudioClip>();
    clip->name = std::move(name);
    clip->rate = int(ov_info(&ogg, -1)->rate);
    clip->channels = ov_info(&ogg, -1)->channels;
    double length = ov_time_total(&ogg, -1);
    if (clip->channels > 2 || clip->rate < 8000 || !(length >= 0 && length <= longestClip))
        throw std::runtime_error("more than two channels, or too long: " + clip->name);
    std::array<char, 16'384> part;
    for (int section = 0;;) {
        long bytes = ov_read(&ogg, part.data(), int(part.size()), 0, 2, 1, &section);
        if (bytes < 0) throw std::runtime_error("a damaged sound: " + clip->name);
        if (bytes == 0) return clip;
        std::size_t before = clip->samples.size();
        clip->samples.resize(before + std::size_t(bytes) / 2);
        std::memcpy(clip->samples.data() + before, part.data(), std::size_t(bytes));
        if (clip->length() > longestClip) throw std::runtime_error("too long: " + clip->name);
    }
}

std::shared_ptr<const AudioClip> AudioClip::load(World& world, const std::string& name) {
    auto& known = world.part<LoadedClips>().clips[name];
    if (auto clip = known.lock()) return clip;
    try {
        auto file = world.part<Content>().read("sounds/" + name + ".ogg");
        if (!file) throw std::runtime_error("no such sound: " + name);
        auto clip = decode(name, *file);
        known = clip;
        return clip;
    } catch (const std::exception& error) {
        logError(error.what());
        return nullptr;
    }
}

}
