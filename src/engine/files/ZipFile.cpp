/*
 * Reads zip archives and makes them. The constructor finds the end record, reads the directory
 * into `entries` and refuses the archive if any entry breaks a rule; file contents stay on disk
 * until `read` fetches and checks one. After that nothing in the object changes, and reads name
 * their own offset, so threads do not disturb each other. `makeZip` builds local headers with
 * contents and the directory side by side and joins them at the end.
 */
#include "engine/files/ZipFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include "engine/files/Deflate.h"
#include "engine/files/LittleEndian.h"

namespace engine {

namespace {

constexpr std::uint32_t localMark = 0x04034b50, entryMark = 0x02014b50, endMark = 0x06054b50;
// Sizes of the headers without the names and other variable parts that follow them. The end record
// may be followed by a comment of up to `longestComment` bytes.
constexpr std::size_t localSize = 30, entrySize = 46, endSize = 22, longestComment = 65535;

std::uint32_t checkSum(std::string_view bytes) {
    return std::uint32_t(crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size())));
}

}

bool isPathInside(std::string_view path) {
    if (path.empty()) return false;
    // With `<=` a slash at the end leaves one more, empty part: "a/" is refused, as is "/a" for
    // its empty first part.
    for (std::size_t begin = 0; begin <= path.size();) {
        std::size_t end = std::min(path.find('/', begin), path.size());
        std::string_view part = path.substr(begin, end - begin);
        if (part.empty() || part == "." || part == "..") return false;
        begin = end + 1;
    }
    // As unsigned, the bytes of UTF-8 letters are above 127 and pass; as signed ones they would be
    // negative and count as below 32.
    return std::ranges::none_of(path, [](unsigned char c) { return c < 32 || c == '\\' || c == 127; });
}

ZipFile::ZipFile(const std::filesystem::path& file)
    : descriptor(::open(file.c_str(), O_RDONLY | O_CLOEXEC)), name(file.filename()) {
    try {
        struct stat state {};
        if (descriptor < 0 || ::fstat(descriptor, &state) != 0) throw std::runtime_error("cannot be opened");
        length = std::uint64_t(state.st_size);
        readDirectory();
    } catch (const std::exception& error) {
        // The destructor does not run when a constructor throws, so the descriptor must be closed
        // here.
        if (descriptor >= 0) ::close(descriptor);
        throw std::runtime_error("archive " + name + ": " + error.what());
    }
}

ZipFile::~ZipFile() { ::close(descriptor); }

std::string ZipFile::bytes(std::uint64_t offset, std::uint64_t count) const {
    // Written as a subtraction because `offset + count` could overflow. Of 100 bytes, 20 from
    // offset 90 are refused, since only 10 are left. The check also comes before the memory is
    // taken, which thus never exceeds the size of the file.
    if (offset > length || count > length - offset) throw std::runtime_error("its parts do not fit into it");
    std::string read(count, '\0');
    for (std::size_t done = 0; done < count;) {
        // `pread` leaves the shared file position alone. It may return less than was asked for,
        // hence the loop; 0 means that the file has become shorter.
        ssize_t got = ::pread(descriptor, read.data() + done, count - done, off_t(offset + done));
        if (got <= 0) throw std::runtime_error("cannot be read");
        done += std::size_t(got);
    }
    return read;
}

void ZipFile::readDirectory() {
    std::uint64_t tailSize = std::min<std::uint64_t>(length, endSize + longestComment);
    std::string tail = bytes(length - tailSize, tailSize);
    // Searched backwards from the last place where a whole end record fits, as a comment may
    // follow it.
    std::size_t end = tail.size() < endSize ? tail.npos : tail.size() - endSize;
    while (end != tail.npos && readLittle<std::uint32_t>(tail, end) != endMark) end = end == 0 ? tail.npos : end - 1;
    if (end == tail.npos) throw std::runtime_error("no archive, or cut short");

    // In the end record the number of entries is at 10, the size of the directory at 12 and its
    // offset at 16.
    std::size_t count = readLittle<std::uint16_t>(tail, end + 10);
    std::string directory = bytes(readLittle<std::uint32_t>(tail, end + 16), readLittle<std::uint32_t>(tail, end + 12));
    if (count > mostFiles) throw std::runtime_error("too many files");
    for (std::size_t at = 0; count > 0; --count) {
        // `at` never passes the end, because `whole` is checked before it is added; so the
        // subtraction cannot wrap around.
        if (directory.size() - at < entrySize || readLittle<std::uint32_t>(directory, at) != entryMark)
            throw std::runtime_error("a damaged directory");
        std::size_t nameSize = readLittle<std::uint16_t>(directory, at + 28);
        // Name, extra field and comment follow the fixed part: a name of 5 bytes and nothing else
        // makes 46 + 5 = 51.
        std::size_t whole = entrySize + nameSize + readLittle<std::uint16_t>(directory, at + 30) +
                            readLittle<std::uint16_t>(directory, at + 32);
        if (directory.size() - at < whole) throw std::runtime_error("a damaged directory");
        std::string path = directory.substr(at + entrySize, nameSize);
        int flags = readLittle<std::uint16_t>(directory, at + 8),
            method = readLittle<std::uint16_t>(directory, at + 10);
        // In the order of the members of `Entry`: offset, packed size, unpacked size, check sum.
        Entry entry{readLittle<std::uint32_t>(directory, at + 42), readLittle<std::uint32_t>(directory, at + 20),
                    readLittle<std::uint32_t>(directory, at + 24), readLittle<std::uint32_t>(directory, at + 16),
                    method == 8};
        at += whole;
        // Comes before the path check, which would refuse the slash at the end, and after `at` has
        // moved on.
        if (path.ends_with('/')) continue;  // a folder
        if (!isPathInside(path)) throw std::runtime_error("refused: a file that leaves its folder: " + path);
        // Bit 0 marks an encrypted file. Method 0 is stored as it is, 8 is deflated.
        if (flags & 1 || (method != 0 && method != 8)) throw std::runtime_error("packed in an unknown way: " + path);
        if (entry.unpacked > largestFile || entry.packed > length) throw std::runtime_error("too large: " + path);
        // If a path occurs twice, the later entry counts.
        entries[path] = entry;
    }
}

std::optional<std::string> ZipFile::read(std::string_view path) const {
    auto found = entries.find(path);
    if (found == entries.end()) return std::nullopt;
    const Entry& entry = found->second;
    auto damaged = [&] { return std::runtime_error("archive " + name + ": damaged: " + found->first); };
    try {
        std::string local = bytes(entry.offset, localSize);
        if (readLittle<std::uint32_t>(local, 0) != localMark) throw damaged();
        // The lengths come from the local header, because its extra field may differ from that in
        // the directory. At offset 0, with a name of 5 bytes and no extra field, the content
        // begins at 35.
        std::uint64_t begin =
            entry.offset + localSize + readLittle<std::uint16_t>(local, 26) + readLittle<std::uint16_t>(local, 28);
        std::string content = bytes(begin, entry.packed);
        // The size promised by the directory is the limit, so unpacking stops with an error if
        // there is more.
        if (entry.isDeflated) content = inflated(content, Wrapping::None, entry.unpacked);
        if (content.size() != entry.unpacked || checkSum(content) != entry.check) throw damaged();
        return content;
    } catch (const std::runtime_error&) {
        // Errors from `bytes` and `inflated` do not name the file; this gives them all the same
        // message with archive and path.
        throw damaged();
    }
}

std::vector<std::string> ZipFile::names() const {
    std::vector<std::string> names;
    for (auto& [name, entry] : entries) names.push_back(name);
    return names;
}

std::string makeZip(const std::vector<std::pair<std::string, std::string>>& files) {
    std::string archive, directory;
    for (auto& [path, content] : files) {
        std::string packed = deflated(content, Wrapping::None);
        // Of 1000 bytes at least 51 must be saved, or the content is stored as it is. Empty
        // content is always stored.
        bool isDeflated = packed.size() < content.size() * 95 / 100;  // pictures and sounds are packed already
        const std::string& stored = isDeflated ? packed : content;
        // 26 bytes: with the mark in front they are the 30 of a local header. The directory adds a
        // version, ten zeros and an offset, which makes 46.
        std::string about;  // what both headers have in common
        putLittle<std::uint16_t>(about, 20), putLittle<std::uint16_t>(about, 1 << 11);  // version; names are UTF-8
        putLittle<std::uint16_t>(about, isDeflated ? 8 : 0);
        putLittle<std::uint32_t>(about, 0x00210000);  // 1980-01-01
        putLittle<std::uint32_t>(about, checkSum(content));
        putLittle<std::uint32_t>(about, std::uint32_t(stored.size())),
            putLittle<std::uint32_t>(about, std::uint32_t(content.size()));
        putLittle<std::uint16_t>(about, std::uint16_t(path.size())), putLittle<std::uint16_t>(about, 0);
        putLittle<std::uint32_t>(directory, entryMark), putLittle<std::uint16_t>(directory, 20);
        directory += about + std::string(10, '\0');
        // The offset of the local header, so it must be taken before that header is appended to
        // `archive`.
        putLittle<std::uint32_t>(directory, std::uint32_t(archive.size()));
        directory += path;
        putLittle<std::uint32_t>(archive, localMark);
        archive += about + path + stored;
    }
    std::string end;
    putLittle<std::uint32_t>(end, endMark), putLittle<std::uint32_t>(end, 0);
    // The count stands twice: entries on this disk, and entries in all.
    putLittle<std::uint16_t>(end, std::uint16_t(files.size())),
        putLittle<std::uint16_t>(end, std::uint16_t(files.size()));
    putLittle<std::uint32_t>(end, std::uint32_t(directory.size())),
        putLittle<std::uint32_t>(end, std::uint32_t(archive.size()));
    putLittle<std::uint16_t>(end, 0);
    return archive + directory + end;
}

}
