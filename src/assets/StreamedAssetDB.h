#pragma once
#include "engine/files/Folder.h"
#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// The name under which something from an address is kept: the MD5 digest of the address, written as a GUID.
std::string computeGuidHashFor(std::string_view input);

// When each cached file was last used, so that old ones can go. Kept in a small binary file beside them.
class StreamedAssetDB {
public:
    static constexpr std::string_view filename = "streamedAssetsDB.dat";

    explicit StreamedAssetDB(Folder folder);
    void update(const std::string& assetFile);  // used now
    bool exists(const std::string& assetFile) const { return db.contains(assetFile); }
    void prune(Duration unusedFor);  // also files that nobody knows
    void clear();                    // all files
    Instant lastPruned{};

private:
    void loadDB();
    void saveDB() const;

    Folder folder;
    OrderedMap<std::string, Instant> db;
};

}
