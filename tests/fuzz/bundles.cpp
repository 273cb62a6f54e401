#include <sys/mman.h>
#include <unistd.h>

#include "engine/files/ZipFile.h"
#include "engine/picture/Image.h"

// Whatever a server sends as a bundle: an error or files, never more.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
    static const int file = ::memfd_create("bundle", 0);
    if (::ftruncate(file, 0) != 0 || ::pwrite(file, data, size, 0) != ssize_t(size)) return 0;
    try {
        engine::ZipFile bundle("/proc/self/fd/" + std::to_string(file));
        for (auto& name : bundle.names()) {
            if (!engine::isPathInside(name)) __builtin_trap();
            try {
                auto content = bundle.read(name);
                if (content) engine::decodeImage(*content, 256 * 256);
            } catch (const std::runtime_error&) {
            }
        }
    } catch (const std::runtime_error&) {
    }
    return 0;
}
