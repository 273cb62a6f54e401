/*
 * Puts a copy of SQLite's default file system in front of the real one. Calls are passed on,
 * except that flushes are only noted and writes can be refused, and those that change a file below
 * the folder go into one list. leave() replays the start of that list in memory, holding for each
 * file the flushed content and the queue of later changes, and writes the outcome elsewhere.
 * SQLite finds its way back to the list through pAppData and through a pointer in each open file,
 * so the record must keep its address and outlive the connections opened on it.
 */
#include <sqlite3.h>

#include <cstring>
#include <map>
#include <vector>

#include "RecordedDisk.h"
#include "engine/files/Folder.h"
#include "engine/random/Random.h"

namespace {

constexpr std::size_t sector = 512;  // bytes that a disk writes whole or not at all

// One entry of the list. Make, Flush and Remove need only the file; a Write has an offset and
// bytes, a Truncate a new length.
struct Change {
    enum class Kind { Make, Write, Truncate, Flush, Remove } kind;
    std::string file;  // below the folder
    // The offset of a Write, but the new length of a Truncate.
    std::size_t at = 0;
    std::string bytes{};
};

// Make, Flush and Remove leave the content as it is, so callers may pass them too.
void apply(const Change& change, std::string& content) {
    if (change.kind == Change::Kind::Truncate) content.resize(change.at);
    if (change.kind != Change::Kind::Write) return;
    // A write inside the file must not shorten it, and one beyond the end leaves zeros in the gap:
    // 10 bytes at 200 in a file of 100 make it 210 long.
    content.resize(std::max(content.size(), change.at + change.bytes.size()));
    change.bytes.copy(content.data() + change.at, change.bytes.size());
}

// Decides by chance for each sector of a write whether it arrived. A change of length happens as a
// whole or not at all.
void applyInPart(const Change& change, std::string& content, engine::Random& random) {
    if (change.kind != Change::Kind::Write) return random.next() % 2 ? apply(change, content) : void();
    for (std::size_t from = 0; from < change.bytes.size();) {
        // A piece ends at the next sector boundary of the file, not of the write: 1000 bytes at
        // 500 fall into pieces of 12, 512 and 476.
        const std::size_t size = std::min(sector - (change.at + from) % sector, change.bytes.size() - from);
        if (random.next() % 2)
            apply({Change::Kind::Write, "", change.at + from, change.bytes.substr(from, size)}, content);
        from += size;
    }
}

}

// The list, and the table of functions given to SQLite. The table starts as a copy of the real
// one, which therefore has to be declared first; what the constructor does not replace goes
// straight to the real system.
struct RecordedDisk::Record {
    RecordedDisk& disk;
    std::string folder;
    std::vector<Change> changes{};
    sqlite3_vfs* real = sqlite3_vfs_find(nullptr);
    sqlite3_vfs own = *real;

    // The folder ends in a slash, so a neighbour whose name merely begins alike is not taken for
    // it. SQLite opens some temporary files without a path.
    bool holds(const char* path) const { return path && std::string_view(path).starts_with(folder); }
    // An empty name marks a file outside the folder, so callers need not ask before they add.
    void add(Change::Kind kind, const std::string& file, std::size_t at = 0, std::string bytes = {}) {
        if (!file.empty()) changes.push_back({kind, file, at, std::move(bytes)});
    }
};

namespace {

using Kind = Change::Kind;

// SQLite gives the room for it, with that for the system's own file behind.
struct RecordedFile {
    // Must stay first, since SQLite knows the file by a pointer to this member.
    sqlite3_file base;
    RecordedDisk::Record* record;
    // A pointer, since SQLite hands over raw memory in which no constructor has run. Made in open
    // and deleted in close.
    std::string* name;  // empty when it is of no interest
};
// The real system's file begins right behind ours, in the room that the constructor adds to
// szOsFile.
sqlite3_file* realOf(sqlite3_file* file) {
    return reinterpret_cast<sqlite3_file*>(reinterpret_cast<RecordedFile*>(file) + 1);
}

// The functions that SQLite calls, with plain signatures as its C tables demand. They find their
// state through the file or the system passed in.
struct Methods {
    static RecordedDisk::Record& recordOf(sqlite3_file* file) { return *reinterpret_cast<RecordedFile*>(file)->record; }
    static const std::string& nameOf(sqlite3_file* file) { return *reinterpret_cast<RecordedFile*>(file)->name; }

    static int close(sqlite3_file* file) {
        delete reinterpret_cast<RecordedFile*>(file)->name;
        return realOf(file)->pMethods->xClose(realOf(file));
    }
    static int read(sqlite3_file* file, void* to, int size, sqlite3_int64 at) {
        return realOf(file)->pMethods->xRead(realOf(file), to, size, at);
    }
    static int write(sqlite3_file* file, const void* from, int size, sqlite3_int64 at) {
        // Refused before it is recorded, so the list holds no write that a full disk turned down.
        // Files outside the folder still have room.
        if (recordOf(file).disk.isFull && !nameOf(file).empty()) return SQLITE_FULL;
        recordOf(file).add(Kind::Write, nameOf(file), std::size_t(at),
                           {static_cast<const char*>(from), std::size_t(size)});
        return realOf(file)->pMethods->xWrite(realOf(file), from, size, at);
    }
    static int truncate(sqlite3_file* file, sqlite3_int64 size) {
        recordOf(file).add(Kind::Truncate, nameOf(file), std::size_t(size));
        return realOf(file)->pMethods->xTruncate(realOf(file), size);
    }
    // The entry is what counts: in leave() it makes all earlier changes to this file lasting.
    static int flush(sqlite3_file* file, int) {  // the real disk need not
        recordOf(file).add(Kind::Flush, nameOf(file));
        return SQLITE_OK;
    }
    static int size(sqlite3_file* file, sqlite3_int64* size) {
        return realOf(file)->pMethods->xFileSize(realOf(file), size);
    }
    static int lock(sqlite3_file* file, int level) { return realOf(file)->pMethods->xLock(realOf(file), level); }
    static int unlock(sqlite3_file* file, int level) { return realOf(file)->pMethods->xUnlock(realOf(file), level); }
    static int isLocked(sqlite3_file* file, int* is) {
        return realOf(file)->pMethods->xCheckReservedLock(realOf(file), is);
    }
    static int control(sqlite3_file* file, int what, void* value) {
        return realOf(file)->pMethods->xFileControl(realOf(file), what, value);
    }
    static int sectorSize(sqlite3_file* file) { return realOf(file)->pMethods->xSectorSize(realOf(file)); }
    static int traits(sqlite3_file* file) { return realOf(file)->pMethods->xDeviceCharacteristics(realOf(file)); }

    static int open(sqlite3_vfs* system, const char* path, sqlite3_file* file, int flags, int* outcome) {
        // Version 1 tells SQLite that there is no shared memory and no mapping of files. Content
        // thus passes through write, and a database with a write-ahead log has to be locked
        // exclusively.
        static constexpr sqlite3_io_methods methods = {1,    close,  read,     write,   truncate,   flush, size,
                                                       lock, unlock, isLocked, control, sectorSize, traits};
        auto& record = *static_cast<RecordedDisk::Record*>(system->pAppData);
        auto* made = reinterpret_cast<RecordedFile*>(file);
        // SQLite closes a file whose methods are set even when opening it failed, so they stay
        // null until the name exists for close to delete.
        made->base.pMethods = nullptr;
        // Has to be asked before the real open, which may create the file.
        const bool isNew = path && !std::filesystem::exists(path);
        const int code = record.real->xOpen(record.real, path, realOf(file), flags, outcome);
        if (code != SQLITE_OK) return code;
        made->base.pMethods = &methods;
        made->record = &record;
        // Kept without the folder, so that leave() can write the file below another one.
        made->name = new std::string(record.holds(path) ? path + record.folder.size() : "");
        if (isNew) record.add(Kind::Make, *made->name);
        return code;
    }
    static int remove(sqlite3_vfs* system, const char* path, int flushesFolder) {
        auto& record = *static_cast<RecordedDisk::Record*>(system->pAppData);
        // Harmless for a file that leave() does not know, as it then erases nothing.
        if (record.holds(path)) record.add(Kind::Remove, path + record.folder.size());
        return record.real->xDelete(record.real, path, flushesFolder);
    }
};

}

// Only databases opened from here on are recorded, because a connection keeps the file system it
// was opened with.
RecordedDisk::RecordedDisk(std::filesystem::path folder)
    : record(std::make_unique<Record>(Record{*this, folder.string() + "/"})) {
    record->own.szOsFile += sizeof(RecordedFile);
    record->own.zName = "recorded";
    record->own.pAppData = record.get();
    record->own.xOpen = Methods::open;
    record->own.xDelete = Methods::remove;
    sqlite3_vfs_register(&record->own, 1);
}

// Databases opened meanwhile must be closed by now, as their files point into the record.
RecordedDisk::~RecordedDisk() { sqlite3_vfs_unregister(&record->own), sqlite3_vfs_register(record->real, 1); }

// Given to leave(), this number replays everything so far; a smaller one stops just before the
// entry with that index.
std::size_t RecordedDisk::changes() const { return record->changes.size(); }

// Files come and go in order and at once, since the system flushes a folder with the first new file in it.
void RecordedDisk::leave(std::size_t change, Unflushed unflushed, const std::filesystem::path& to,
                         std::uint64_t seed) const {
    // Starts empty, so the list has to cover a file's whole life: one that was there before the
    // recording would lack its earlier content.
    struct File {
        std::string content;
        std::vector<const Change*> unflushed;
        bool isFlushed = false;
    };
    // Sorted by name, so that the same seed meets the files in the same order and gives the same
    // damage again.
    std::map<std::string, File> files;
    for (std::size_t i = 0; i < change; ++i) {
        const Change& each = record->changes[i];
        if (each.kind == Kind::Remove) {
            // Drops the waiting changes as well; a later file of that name starts anew.
            files.erase(each.file);
            continue;
        }
        File& file = files[each.file];
        if (each.kind == Kind::Flush) {
            // Applied in the order in which they were made, and the queue is empty afterwards, so
            // nothing is applied twice.
            for (auto* earlier : std::exchange(file.unflushed, {})) apply(*earlier, file.content);
            file.isFlushed = true;
        } else {
            file.unflushed.push_back(&each);
        }
    }
    engine::Random random(seed);
    const engine::Folder folder(to);
    for (auto& [name, file] : files) {
        // A file that was never flushed is missing altogether. Another one keeps what it had at
        // its last flush.
        if (!file.isFlushed && unflushed == Unflushed::Lost) continue;
        for (auto* each : file.unflushed) {
            if (unflushed == Unflushed::Kept) apply(*each, file.content);
            if (unflushed == Unflushed::Partly) applyInPart(*each, file.content, random);
        }
        folder.write(name, file.content);
    }
}
