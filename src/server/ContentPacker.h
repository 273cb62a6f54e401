#pragma once
#include <filesystem>
#include <set>

#include "assets/BundleManifest.h"
#include "engine/time/Time.h"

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
    // FileError. After `most` changed bundles it returns 0 and has released nothing: the next call goes on from there.
    int pack(engine::Instant now = engine::SystemClock().utc(), int most = std::numeric_limits<int>::max());
    void removeOldReleases(std::set<int> inUse) const;  // those in use stay, and the latest ones

    std::string state() const;  // another text once any file was written, or has come or gone

    static constexpr std::string_view releaseFile = "released.txt";
    static int released(const engine::Folder& target);  // the id of the newest release; 0: there is none
    static std::string manifestName(int id) { return "manifest_" + std::to_string(id) + ".json"; }
    // The folder with what the server itself needs of a release's holes, to judge shots and to let residents play. It
    // never changes. There is none for a release without holes.
    static std::string groundName(int id) { return "ground/" + std::to_string(id); }

private:
    std::vector<std::filesystem::path> folders;
    engine::Folder target;
};

}
