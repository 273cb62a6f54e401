/*
 * Lets a child process die just before a chosen change to the disk. The functions below replace
 * those of the C library in the whole program: each calls aboutToChange() and then makes the
 * system call itself, since the library's name would lead back here. runUntilChange() sets the
 * countdown in the forked child alone, so the parent lives on and reads the exit status.
 */
#include "KilledProcess.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/uio.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

static int changesUntilDeath = 0;  // 0: it lives on
static bool isDiskFull = false;

FullDisk::FullDisk() { isDiskFull = true; }
FullDisk::~FullDisk() { isDiskFull = false; }

// With 3, two changes are made and the process ends before the third. _exit runs no destructors
// and flushes no buffers, as in a real kill.
static void aboutToChange() {
    if (changesUntilDeath > 0 && --changesUntilDeath == 0) ::_exit(killed);
}

// These take the place of the C library's functions.
extern "C" {
int rename(const char* from, const char* to) noexcept {
    aboutToChange();
    // Only a file with content fails, and its target stays as it was; an empty one is still
    // renamed.
    if (struct stat file; isDiskFull && ::stat(from, &file) == 0 && file.st_size > 0) {
        errno = ENOSPC;
        return -1;
    }
    return int(::syscall(SYS_renameat, AT_FDCWD, from, AT_FDCWD, to));
}
int remove(const char* path) noexcept {
    aboutToChange();
    if (::syscall(SYS_unlinkat, AT_FDCWD, path, 0) == 0) return 0;
    // Linux answers EISDIR when a folder is unlinked like a file. The second call then removes it
    // as a folder, and both count as one change.
    return errno == EISDIR ? int(::syscall(SYS_unlinkat, AT_FDCWD, path, AT_REMOVEDIR)) : -1;
}
int unlinkat(int folder, const char* path, int flags) noexcept {
    aboutToChange();
    return int(::syscall(SYS_unlinkat, folder, path, flags));
}
ssize_t writev(int file, const iovec* parts, int count) {
    aboutToChange();
    return ::syscall(SYS_writev, file, parts, count);
}
ssize_t write(int file, const void* bytes, std::size_t size) {
    aboutToChange();
    return ::syscall(SYS_write, file, bytes, size);
}
ssize_t pwrite64(int file, const void* bytes, std::size_t size, off64_t at) {  // databases
    aboutToChange();
    return ::syscall(SYS_pwrite64, file, bytes, size, at);
}
int unlink(const char* path) noexcept {
    aboutToChange();
    return int(::syscall(SYS_unlinkat, AT_FDCWD, path, 0));
}
}

int runUntilChange(int change, const std::function<int()>& call) {
    namespace fs = std::filesystem;
    // A killed process clears nothing away: the temporary folders that it makes lie in one that is removed with it.
    std::string ownFolder = fs::temp_directory_path() / "killed-XXXXXX";
    if (!::mkdtemp(ownFolder.data())) return -1;
    const pid_t process = ::fork();
    if (process == 0) {
        ::setenv("TMPDIR", ownFolder.c_str(), 1);
        changesUntilDeath = change;
        ::_exit(call());
    }
    int status = -1;
    ::waitpid(process, &status, 0);
    fs::remove_all(ownFolder);
    // A status keeps only 8 bits, so the call should return 0 to 255, and not 9, which means
    // killed. A child that a signal ended gives -1.
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}
