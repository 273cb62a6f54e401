#pragma once
#include <filesystem>

#include "assets/BundleManifest.h"
#include "engine/time/Clock.h"

namespace Game {

// Packs the content that players download. Each hole of a course and each ball is a bundle of its own; all other
// content comes with the game. A changed bundle gets a new name, because a file that is already on a device counts as
// complete.
class ContentPacker {
public:
    // The game reads the same folders; files in the first one hide those in the others. `target` is kept between
    // starts, so that only changed bundles are packed again.
    ContentPacker(std::vector<std::filesystem::path> contentFolders, engine::Folder target);

    // Returns the id of the release. It grows with each change of the content, even after `target` was deleted. Throws
    // FileError.
    int pack(engine::Instant now = engine::SystemClock().utc());

    std::string state() const;  // another text once any file was written, or has come or gone

    static std::string manifestName(int id) { return "manifest_" + std::to_string(id) + ".json"; }

private:
    struct Bundle {
        std::string name;  // without its hash
        // With their paths in the content.
        std::vector<std::pair<std::string, std::filesystem::path>> files;
    };
    std::vector<Bundle> findBundles() const;

    std::vector<std::filesystem::path> folders;
    engine::Folder target;
};

}
