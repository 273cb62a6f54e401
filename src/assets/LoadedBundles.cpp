/*
 * Keeps the opened bundles by name and makes their files readable as one content source. The
 * manager's side changes its own map, then show() copies that map into a list that other threads
 * read under a lock. The source belongs to the world and outlives a single LoadedBundles, whose
 * destructor empties it.
 */
#include "assets/LoadedBundles.h"

#include "engine/async/Background.h"
#include "engine/files/Folder.h"

namespace Game {

class LoadedBundles::Source final : public ContentSource {
public:
    std::optional<std::string> read(std::string_view path) const override {
        // all() returns a copy, so the lock is not held while files are read. The shared pointers
        // in the copy keep a bundle usable even if it is closed meanwhile. The first bundle that
        // has the path wins.
        for (auto& bundle : all())
            if (auto content = bundle->read(path)) return content;
        return std::nullopt;
    }
    bool exists(std::string_view path) const override {
        return std::ranges::any_of(all(), [path](auto& bundle) { return bundle->exists(path); });
    }
    void show(const OrderedMap<std::string, Bundle>& bundles) {
        std::lock_guard lock(mutex);
        open.clear();
        for (auto& [name, bundle] : bundles) open.push_back(bundle);
    }

private:
    std::vector<Bundle> all() const {
        std::lock_guard lock(mutex);
        return open;
    }
    mutable std::mutex mutex;
    std::vector<Bundle> open;
};

// Belongs to the world. A soft restart makes a new manager, while work that the old one began may still be reading.
struct LoadedBundles::SharedSource {
    explicit SharedSource(World& world) { world.part<Content>().add(source); }
    std::shared_ptr<Source> source = std::make_shared<Source>();
};

LoadedBundles::LoadedBundles(World& world) : world(world), source(world.part<SharedSource>().source) {}

void LoadedBundles::put(const std::string& name, Bundle bundle) {
    if (bundles.contains(name)) return;  // already opened by code that could not wait
    bundles[name] = std::move(bundle);
    source->show(bundles);
}

void LoadedBundles::open(const std::string& name, const std::string& file) {
    if (!bundles.contains(name)) put(name, std::make_shared<const ZipFile>(world.part<DataFolder>().at(file)));
}

Promise<> LoadedBundles::openAsync(const std::string& name, const std::string& file) {
    if (bundles.contains(name)) return Promise<>::resolved();
    // A second request for the same bundle joins the running one, so the file is not opened twice.
    if (auto* running = opening.get(name)) return *running;
    auto opened = inBackground(world, [path = world.part<DataFolder>().at(file)]() -> Bundle {
                      return std::make_shared<const ZipFile>(path);
                  }).then(this, [this, name](const Bundle& bundle) { put(name, bundle); });
    opening[name] = opened;
    // The entry goes away on success and on failure alike, so a failed bundle can be tried again.
    opened.finally(this, [this, name] { opening.erase(name); }).orTold();
    return opened;
}

void LoadedBundles::close(const std::string& name) {
    bundles.erase(name);
    // The source is updated before onClosed, so that listeners no longer find the closed files.
    source->show(bundles);
    onClosed();
}

void LoadedBundles::closeAll() {
    bundles.clear();
    source->show(bundles);
    onClosed();
}

}
