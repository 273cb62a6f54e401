#pragma once
#include <set>

#include "engine/async/Promise.h"
#include "engine/files/ZipFile.h"
#include "engine/object/OrderedMap.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// The open bundles. Their files are a part of the content.
class LoadedBundles : public Object {
public:
    using Bundle = std::shared_ptr<const ZipFile>;

    explicit LoadedBundles(World& world);
    ~LoadedBundles() { closeAll(); }

    // `file` is relative to the data folder. Throws std::runtime_error if it cannot be read. If the bundle is already
    // being opened in the background, this finishes it.
    void open(const std::string& name, const std::string& file);
    Promise<> openAsync(const std::string& name, const std::string& file);
    void close(const std::string& name);
    void closeAll();
    Event<> onClosed;  // one, or all

private:
    // All bundles are one source of the content, so that others can read while bundles come and go.
    class Source;
    struct SharedSource;
    void put(const std::string& name, Bundle bundle);

    World& world;
    std::shared_ptr<Source> source;
    OrderedMap<std::string, Bundle> bundles;
    OrderedMap<std::string, Promise<>> opening;
};

}
