#pragma once
#include <filesystem>

namespace engine {

class World;

struct FileError : std::runtime_error {
    FileError(const std::string& what, std::error_code code)
        : runtime_error(what + ": " + code.message()), code(code) {}
    std::error_code code;  // std::errc::no_space_on_device when the disk is full
};

// A folder that is never left: every file is named by a path below it. From any thread.
class Folder {
public:
    explicit Folder(std::filesystem::path root) : root(std::move(root)) {}

    // Nothing absolute, no ".." and no NUL inside, or std::invalid_argument. An empty name is the folder itself.
    std::filesystem::path at(std::string_view name) const;
    Folder inside(std::string_view name) const { return Folder(at(name)); }

    bool exists(std::string_view name) const;
    std::uint64_t sizeOf(std::string_view name) const;  // 0 when there is none
    // Without the byte order mark that some editors put before a text. So the size may be 3 less than that of the file,
    // or than `atMost`. No binary file of ours begins with these bytes.
    std::optional<std::string> read(std::string_view name, std::size_t atMost = std::string::npos) const;
    // Replaces the file whole: at any moment, and after a killed process, there is the old or the new one. Makes the
    // folders on the way. Throws FileError, and then the old file is still there.
    enum class Flush { Later, First };  // First: also after a dead battery; takes milliseconds, at times many
    void write(std::string_view name, std::string_view content, Flush flush = Flush::Later) const;
    void flush(std::string_view name) const;   // what was written before, as far as the system can; takes as long
    bool remove(std::string_view name) const;  // a file or a whole folder; false when there was none
    void move(std::string_view from, std::string_view to) const;
    std::vector<std::string> files() const;  // right inside, by name

private:
    std::filesystem::path root;
};

// Where a game keeps what lasts. Without a folder in the world's settings it is a new one below the system's temporary
// folder, which is removed with the world. Clears away what killed processes left half written.
class DataFolder : public Folder {
public:
    explicit DataFolder(World& world);
    ~DataFolder();
    DataFolder& operator=(DataFolder&&) = delete;

private:
    bool isTemporary;
};

// A lock that one process holds at a time, while the others wait. For files that several games or servers of one
// machine find missing at once. A folder that is not there, or cannot be locked, holds nobody up.
class FolderLock {
public:
    enum class Others { Wait, HearSo };
    explicit FolderLock(const std::filesystem::path& folder, Others others = Others::Wait);
    ~FolderLock();
    FolderLock& operator=(FolderLock&&) = delete;
    bool isHeldByAnother() const { return hasAnother; }  // then this one has no lock

private:
    int file;
    bool hasAnother = false;
};

}
