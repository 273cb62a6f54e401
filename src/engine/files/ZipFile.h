#pragma once
#include "engine/files/Content.h"

namespace engine {

// A zip archive, read from any thread. Its files are unpacked one by one, as they are asked for.
class ZipFile final : public ContentSource {
public:
    static constexpr std::size_t mostFiles = 50'000, largestFile = 256 << 20;  // bytes unpacked

    // Throws std::runtime_error for what is no whole archive, for files that leave the folder they would be unpacked
    // to, and beyond the limits.
    explicit ZipFile(const std::filesystem::path& file);
    ~ZipFile() override;
    ZipFile& operator=(ZipFile&&) = delete;

    // Throws std::runtime_error when the file inside is damaged.
    std::optional<std::string> read(std::string_view path) const override;
    bool exists(std::string_view path) const override { return entries.contains(path); }
    std::vector<std::string> names() const;

private:
    struct Entry {
        std::uint64_t offset = 0, packed = 0, unpacked = 0;
        std::uint32_t check = 0;
        bool isDeflated = false;
    };
    void readDirectory();
    std::string bytes(std::uint64_t offset, std::uint64_t count) const;

    int descriptor;
    std::uint64_t length = 0;
    std::string name;  // for messages
    std::map<std::string, Entry, std::less<>> entries;
};

// Packs files under their paths. The same files give the same bytes: no times, the order as given.
std::string makeZip(const std::vector<std::pair<std::string, std::string>>& files);

// Whether a path from elsewhere stays below the folder that it is joined to: not absolute, no empty part, "." or "..",
// no backslash, no control character.
bool isPathInside(std::string_view path);

}
