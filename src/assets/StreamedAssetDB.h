#pragma once
#include "engine/files/Folder.h"
#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// The name of the file in which the content of an address is stored: the MD5 digest of the address, written as a GUID.
std::string computeGuidHashFor(std::string_view input);

// Remembers when each cached file was last used, so that old files can be deleted. It is stored in a small binary file
// beside them.
class StreamedAssetDB {
public:
    static constexpr std::string_view filename = "streamedAssetsDB.dat";

    explicit StreamedAssetDB(Folder folder);
    void update(const std::string& assetFile);  // the file was used now
    bool exists(const std::string& assetFile) const { return db.contains(assetFile); }
    void prune(Duration unusedFor);  // also deletes files that are not in the list
    void clear();                    // deletes all files
    Instant lastPruned{};

private:
    void loadDB();
    void saveDB() const;

    Folder folder;
    OrderedMap<std::string, Instant> db;
};

}
