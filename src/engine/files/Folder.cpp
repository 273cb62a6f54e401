/*
 * Turns names into paths below one root and reads, replaces, moves and removes what lies there.
 * Names go through `at`, which refuses those that would lead out. `write` fills a second file
 * beside the old one and renames it over, so a reader meets either content whole. `DataFolder`
 * sweeps up what such writes left behind, or removes its folder at the end if it made it itself.
 * `FolderLock` stands apart and lets processes take turns.
 */
#include "engine/files/Folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <fstream>

#include "engine/async/Background.h"
#include "engine/world/World.h"

namespace engine {

namespace fs = std::filesystem;

static constexpr std::string_view unfinished = ".part";  // ends the name of a file that is being written
static constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";

fs::path Folder::at(std::string_view name) const {
    fs::path path(name);
    // ".." is compared with whole parts of the path: "a/../b" is refused, "a..b" is an ordinary
    // name. A NUL would end the path early in system calls.
    bool isOutside = path.is_absolute() || name.find('\0') != name.npos || std::ranges::find(path, "..") != path.end();
    if (isOutside)
        throw std::invalid_argument("a path that leaves its folder: " + std::string(name.substr(0, name.find('\0'))));
    // Joining an empty name would add a slash to the end of the root.
    return name.empty() ? root : root / path;
}

bool Folder::exists(std::string_view name) const {
    std::error_code error;
    return fs::exists(at(name), error);
}

std::uint64_t Folder::sizeOf(std::string_view name) const {
    std::error_code error;
    auto size = fs::file_size(at(name), error);
    return error ? 0 : size;
}

std::optional<std::string> Folder::read(std::string_view name, std::size_t atMost) const {
    fs::path path = at(name);
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return std::nullopt;
    // The file was opened at its end, so `tellg` is its size, or -1 on failure, which counts as 0.
    std::string content(std::min(std::size_t(std::max<std::streamoff>(file.tellg(), 0)), atMost), '\0');
    file.seekg(0);
    file.read(content.data(), std::streamsize(content.size()));
    // A file that shrank since its size was taken gives fewer bytes than asked for, and so
    // nothing.
    if (!file) return std::nullopt;
    if (content.starts_with(byteOrderMark)) content.erase(0, byteOrderMark.size());
    return content;
}

void Folder::write(std::string_view name, std::string_view content, Flush flush) const {
    static std::atomic<unsigned> writes = 0;  // several threads may write the same file
    fs::path path = at(name), part = path;
    // Process and counter make the name unique, as in "a.json.4711-3.part". It stays in the same
    // folder because a rename cannot cross file systems.
    part += "." + std::to_string(::getpid()) + "-" + std::to_string(++writes) + std::string(unfinished);
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    std::FILE* file = std::fopen(part.c_str(), "wb");
    if (!file) throw FileError("cannot write " + std::string(name), {errno, std::generic_category()});
    int code = std::fwrite(content.data(), 1, content.size(), file) == content.size() ? 0 : errno;
    // `fflush` hands the buffer to the system and `fsync` brings it to the disk; without the
    // first, the second would miss bytes. Both come before the rename, so the name never points to
    // content that is not there yet.
    if (!code && flush == Flush::First && (std::fflush(file) != 0 || ::fsync(::fileno(file)) != 0)) code = errno;
    // Closing writes what is still buffered, so a full disk may show only here. The first error is
    // the one that is kept.
    if (std::fclose(file) != 0 && !code) code = errno;
    if (code)
        error = {code, std::generic_category()};
    else
        fs::rename(part, path, error);
    if (!error) return;
    std::error_code ignored;
    fs::remove(part, ignored);
    throw FileError("cannot write " + std::string(name), error);
}

void Folder::flush(std::string_view name) const {
    int file = ::open(at(name).c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    ::fsync(file);
    ::close(file);
}

bool Folder::remove(std::string_view name) const {
    std::error_code error;
    // On failure `remove_all` returns the largest number, which is also above 0, hence the second
    // test.
    return fs::remove_all(at(name), error) > 0 && !error;
}

void Folder::move(std::string_view from, std::string_view to) const {
    fs::path target = at(to);
    std::error_code error;
    fs::create_directories(target.parent_path(), error);
    fs::rename(at(from), target, error);
    if (error) throw FileError("cannot move " + std::string(from) + " to " + std::string(to), error);
}

std::vector<std::string> Folder::files() const {
    std::vector<std::string> names;
    std::error_code error;
    for (auto& entry : fs::directory_iterator(root, error))
        if (entry.is_regular_file(error)) names.push_back(entry.path().filename());
    std::ranges::sort(names);
    return names;
}

static fs::path newTemporaryFolder() {
    std::string name = (fs::temp_directory_path() / "golf-XXXXXX").string();
    // `mkdtemp` replaces the X's in `name` itself.
    if (!::mkdtemp(name.data())) throw FileError("cannot make a temporary folder", {errno, std::generic_category()});
    return name;
}

static void removeUnfinished(const fs::path& root) {
    constexpr auto longestWrite = std::chrono::minutes(1);  // a younger file may still be on its way
    // Collected first, because removing files during the walk could disturb it.
    std::vector<fs::path> left;
    std::error_code error;
    for (fs::recursive_directory_iterator at(root, error), end; !error && at != end; at.increment(error)) {
        // An error of its own: a file that vanishes during the walk must not end the loop, which
        // stops at `error`.
        std::error_code gone;
        if (!at->path().native().ends_with(unfinished) || !at->is_regular_file(gone)) continue;
        if (at->last_write_time(gone) < fs::file_time_type::clock::now() - longestWrite && !gone) left.push_back(*at);
    }
    for (auto& file : left) fs::remove(file, error);
}

DataFolder::DataFolder(World& world)
    : Folder(world.settings().dataFolder.empty() ? newTemporaryFolder() : world.settings().dataFolder),
      isTemporary(world.settings().dataFolder.empty()) {
    // The task gets a copy of the path and does not need this object. A new temporary folder has
    // nothing to clear.
    if (!isTemporary) inBackground(world, [root = at("")] { removeUnfinished(root); });
}

DataFolder::~DataFolder() {
    if (isTemporary) remove("");
}

FolderLock::FolderLock(const fs::path& folder, Others others)
    : file(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    // The lock belongs to the open descriptor, so closing it, or the end of the process, releases
    // it. Only EWOULDBLOCK means another holder; other failures leave `hasAnother` false.
    if (file >= 0 && ::flock(file, LOCK_EX | (others == Others::HearSo ? LOCK_NB : 0)) != 0)
        hasAnother = errno == EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    if (file >= 0) ::close(file);
}

}
