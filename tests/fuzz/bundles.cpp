/*
 * Feeds each input to the readers of zip bundles, images, meshes and fonts. It also goes into a
 * file in memory, because the zip and font readers open a path while the others take the bytes. A
 * std::runtime_error counts as a refusal and is swallowed; a crash, a trap or an exception of
 * another kind ends the run.
 */
#include <sys/mman.h>
#include <unistd.h>

#include "engine/files/ZipFile.h"
#include "engine/picture/Image.h"
#include "engine/picture/Mesh.h"
#include "engine/text/FontFile.h"

namespace {

template <class Read>
void attempt(Read read) {
    try {
        read();
    } catch (const std::runtime_error&) {
    }
}

void readAs(std::string_view content) {
    attempt([content] { engine::decodeImage(content, 256 * 256); });
    attempt([content] { engine::readMeshes(content); });
}

}

// Whatever a server sends as a bundle, and what may lie in one: an error or files, never more.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
    static const int file = ::memfd_create("bundle", 0);
    static const std::string path = "/proc/self/fd/" + std::to_string(file);
    if (::ftruncate(file, 0) != 0 || ::pwrite(file, data, size, 0) != ssize_t(size)) return 0;
    attempt([] {
        engine::ZipFile bundle(path);
        for (auto& name : bundle.names()) {
            if (!engine::isPathInside(name)) __builtin_trap();
            // A refusal is caught for each entry, so the entries after it are still read.
            attempt([&] { readAs(bundle.read(name).value()); });
        }
    });
    readAs({reinterpret_cast<const char*>(data), size});
    if (auto font = engine::FontFile::open(path)) {
        font->shape(U"Ag", 0, 2, engine::FontFile::Direction::LeftToRight, true);
        font->draw(font->glyphOf(U'A'), 32, 4);
    }
    return 0;
}
