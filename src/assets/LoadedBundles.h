#pragma once
#include <set>

#include "engine/async/Promise.h"
#include "engine/files/ZipFile.h"
#include "engine/object/OrderedMap.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// The bundles that are open. What lies in them is part of the content from then on.
class LoadedBundles : public Object {
public:
    using Bundle = std::shared_ptr<const ZipFile>;

    explicit LoadedBundles(World& world);
    ~LoadedBundles() { closeAll(); }

    // `file` lies in the data folder. Throws std::runtime_error for one that cannot be read. One that is being opened
    // beside the frames is finished here.
    void open(const std::string& name, const std::string& file);
    Promise<> openAsync(const std::string& name, const std::string& file);
    void close(const std::string& name);
    void closeAll();

private:
    // One source of the content for all of them: others may read while they come and go.
    class Source;
    struct SharedSource;
    void put(const std::string& name, Bundle bundle);

    World& world;
    std::shared_ptr<Source> source;
    OrderedMap<std::string, Bundle> bundles;
    OrderedMap<std::string, Promise<>> opening;
};

}
