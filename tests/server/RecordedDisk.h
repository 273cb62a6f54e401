#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

// Stands between the databases of this process and the disk, and remembers each change that they make to files below a
// folder. Afterwards it can tell what a power cut would have left at any of them.
//     RecordedDisk disk(folder);
//     ... { ServerStore store(Folder(folder)); ... }
//     disk.leave(disk.changes() / 2, RecordedDisk::Unflushed::Lost, otherFolder);
class RecordedDisk {
public:
    explicit RecordedDisk(std::filesystem::path folder);  // one at a time
    ~RecordedDisk();

    std::size_t changes() const;
    // What nobody had flushed to the disk may be there, missing, or there in part, by sectors and in any order.
    enum class Unflushed { Kept, Lost, Partly };
    void leave(std::size_t change, Unflushed unflushed, const std::filesystem::path& to, std::uint64_t seed = 1) const;

    bool isFull = false;  // from now on
    struct Record;

private:
    std::unique_ptr<Record> record;
};
