#pragma once
#include <filesystem>

#include "assets/BundleManifest.h"
#include "engine/time/Clock.h"

namespace Game {

// Packs what players download: each hole of a course, and each ball, is a bundle of its own. Whatever else lies in the
// content comes with the game. A changed bundle gets another name, since a file on a device counts as present.
class ContentPacker {
public:
    // The folders are those that the game reads; the first counts before the others. `target` is kept from one start to
    // the next: only what has changed is packed again.
    ContentPacker(std::vector<std::filesystem::path> contentFolders, engine::Folder target);

    // Gives the id of the release. It grows with each change of the content, also after `target` was deleted. Throws
    // FileError.
    int pack(engine::Instant now = engine::SystemClock().utc());

    static std::string manifestName(int id) { return "manifest_" + std::to_string(id) + ".json"; }

private:
    struct Bundle {
        std::string name;                                                  // without its hash
        std::vector<std::pair<std::string, std::filesystem::path>> files;  // by their path in the content
    };
    std::vector<Bundle> findBundles() const;

    std::vector<std::filesystem::path> folders;
    engine::Folder target;
};

}
