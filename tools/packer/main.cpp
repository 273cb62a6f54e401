#include <cstdio>

#include "server/ContentPacker.h"

// packer [folder]: packs the content as the local game server hands it out, into build/bundles unless told otherwise.
int main(int count, char** arguments) {
    try {
        std::filesystem::path target = count > 1 ? arguments[1] : "build/bundles";
        int id = Game::ContentPacker({"content", "build/content"}, engine::Folder(target)).pack();
        std::printf("release %d in %s\n", id, target.c_str());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
