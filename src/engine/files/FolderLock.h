#pragma once
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

namespace engine {

// A lock that one process holds at a time, while the others wait. For files that several games or servers of one
// machine find missing at once. A folder that is not there, or cannot be locked, holds nobody up.
class FolderLock {
public:
    enum class Others { Wait, HearSo };
    explicit FolderLock(const std::filesystem::path& folder, Others others = Others::Wait)
        : file(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
        if (file >= 0 && ::flock(file, LOCK_EX | (others == Others::HearSo ? LOCK_NB : 0)) != 0)
            hasAnother = errno == EWOULDBLOCK;
    }
    ~FolderLock() {
        if (file >= 0) ::close(file);
    }
    FolderLock(const FolderLock&) = delete;
    bool isHeldByAnother() const { return hasAnother; }  // then this one has no lock

private:
    int file;
    bool hasAnother = false;
};

}
