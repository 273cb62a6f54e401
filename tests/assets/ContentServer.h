/*
 * Runs a content server and a player's device in one process, so that tests can play whole
 * downloads. put() writes a bundle and notes it in the coming manifest, release() writes that
 * manifest out under its id. A request that reaches the server through the LocalLink is noted,
 * answered from a temporary folder and then changed by a waiting fault. ContentPlayer builds a
 * World with an asset manager on that link and turns its frames by hand until a load or the
 * startup is over. Two players given the same data folder one after the other act as one device
 * that was restarted.
 */
#pragma once
#include <deque>

#include "../WaitFor.h"
#include "assets/AssetManager.h"
#include "core/CoreFixture.h"
#include "engine/describe/Json.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "engine/net/LocalLink.h"
#include "engine/text/PlainText.h"
#include "server/ContentPacker.h"
#include "server/ContentPage.h"

namespace Game {

// The content's side of a server, with releases made by hand and faults on demand.
class ContentServer : public Peer {
public:
    using Files = std::vector<std::pair<std::string, std::string>>;

    // A release has all bundles put since the last one. Their pictures and blueprints are its
    // assets.
    void put(const std::string& bundle, const Files& files, std::vector<std::string> dependencies = {}) {
        // The zip is on the server at once, but the manifest that gives its size comes with
        // release(). A second put() under the same name replaces both the file and the entry.
        std::string zip = makeZip(files);
        folder().write(bundle, zip);
        BundleEntry entry{bundle, std::int64_t(zip.size()), {}, std::move(dependencies)};
        for (auto& [path, content] : files)
            if (path.ends_with(".png") || path.ends_with(".blueprint")) {
                // The first folder of the path is cut off and the rest put in lower case:
                // "pictures/Images/lake.png" becomes ".../_resources/images/lake.png". The path
                // needs a slash, as substr() throws without one.
                next.assetToBundleMap[inLowerCase("assets/postlaunchresources/ondemand/_resources" +
                                                  path.substr(path.find('/')))] = bundle;
            }
        next.deployedBundles[bundle] = std::move(entry);
    }
    // Bundles are named after their hole, as "courses/lake_01_a".
    void putHole(const std::string& bundle, const Files& files) {
        put(bundle, files);
        // "courses/" has 8 characters and the first underscore ends the course, so
        // "courses/lake_01_a" gives "lake" and "01". A course with an underscore in its own name
        // would be cut short.
        const std::string course = bundle.substr(8, bundle.find('_') - 8),
                          hole = bundle.substr(bundle.find('_') + 1, 2);
        next.assetToBundleMap["assets/postlaunchresources/ondemand/_resources/blueprints/courses/" + course + "/hole" +
                              hole + ".blueprint"] = bundle;
    }
    void release(int id) {
        // The id goes in before the manifest is written, and the manifest is cleared last. An
        // unchanged bundle must therefore be put again to be in the next release.
        next.manifestId = id;
        folder().write(ContentPacker::manifestName(id), writeJson(next));
        folder().write("released.txt", std::to_string(id) + "\n");
        next.clearManifest();
    }
    void forgetAnswers() { asked.clear(); }
    int timesAsked(std::string_view part) const {
        return int(std::ranges::count_if(asked, [part](auto& url) { return url.find(part) != url.npos; }));
    }
    // An entry with a range keeps the space before it, as " bytes=300-". Without a space the cut
    // begins at the end of the text and gives "".
    std::vector<std::string> rangesAsked(std::string_view part) const {  // "" for a whole file
        std::vector<std::string> ranges;
        for (auto& url : asked)
            if (url.find(part) != url.npos) ranges.push_back(url.substr(std::min(url.find(' '), url.size())));
        return ranges;
    }

    void step(Instant) override {}
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        auto* range = request.headers.find("Range");
        // Noted before any fault has its turn, so transfers that break are counted as well.
        asked.push_back(request.url + (range ? " " + *range : ""));
        Reply reply{content.answer(request), {}};
        std::size_t begin = 0;
        // Only the beginning of a range is used: "bytes=300-" on a body of 1000 bytes leaves the
        // last 700. A beginning past the end of the body makes erase() throw.
        if (range && reply.response.status == 200 && std::sscanf(range->c_str(), "bytes=%zu-", &begin) == 1) {
            reply.response.status = 206;
            reply.response.body.erase(0, begin);
        }
        for (auto& [part, queue] : faults)
            if (request.url.find(part) != std::string::npos && !queue.empty()) {
                // The fault sees the reply after the range was cut out of it. If several parts
                // match one address, each of them gives up a fault, in the order of the map's
                // keys.
                queue.front()(request, reply);
                queue.pop_front();
            }
        answer(std::move(reply));
    }
    void opened(Client&, const SocketRequest&) override {}
    void received(Client&, std::string) override {}
    void closed(Client&) override {}

    using Fault = std::function<void(const HttpRequest&, Reply&)>;
    std::map<std::string, std::deque<Fault>> faults;  // by a part of the address; each answer takes one
    std::vector<std::string> asked;
    const Folder& folder() const { return files; }

private:
    // Declared first because the two members below are made from it, and destroyed after them.
    World disk;  // owns a temporary folder
    const Folder& files = disk.part<DataFolder>();
    PackedContent content{files};
    BundleManifest next;
};

// A player's device: starts, ends, and starts again with what it has stored.
struct ContentPlayer {
    explicit ContentPlayer(ContentServer& server, const std::filesystem::path& data, Instant now = ManualClock().utc(),
                           bool usesThreads = false)
        : world{{.clock = clock, .dataFolder = data, .device = screen, .usesThreads = usesThreads}},
          link(std::make_shared<LocalLink>(world, server)) {
        clock->set(now);
        world.part<Network>().use(link);
        auto& settings = world.part<AssetSettings>();
        settings.assetUrlBase = "http://content/content/";
        settings.assetUrlManifestBase = "http://content/released/";
        settings.bundleName = "golf";
        settings.allowBlockingDownloading = true;
        Node& managers = Node::create("managers");
        managers.add<EventHub>();
        assets = managers.add<AssetManager>();
        // The callback keeps this player's address, so the player must stay where it was
        // constructed.
        assets->onDLCFailedToDownload.subscribe(
            assets.get(), [this](const Failure& failure) { failures.push_back(failure.message()); });
    }
    void start() {
        startup = assets->startRoutine(assets->startupInitializer());
        runUntil([this] { return !assets->isRunning(startup); });
    }
    // Without threads the condition is tested before each frame and once more after the last one,
    // so something already true costs no frame.
    template <class F>
    bool runUntil(F isOver, int frames = 2000) {
        if (world.settings().usesThreads) return waitFor(isOver, [this] { world.frame(); });
        for (int i = 0; i < frames && !isOver(); ++i) world.frame();
        return isOver();
    }
    // A picture's width, 0 without one.
    int loadNow(const std::string& name) {
        auto image = assets->load<Image>(pathOf(name));
        return image ? image->width : 0;
    }
    int loadLater(const std::string& name) {
        // Tells two failures apart: 0 is an answer without a picture, -1 is no answer before
        // runUntil() gave up.
        std::optional<int> width;
        assets->loadAsync<Image>(pathOf(name), [&](const Texture2D& image) { width = image ? image->width : 0; });
        runUntil([&] { return width.has_value(); });
        return width.value_or(-1);
    }
    std::string pathOf(const std::string& name) { return assets->constructAssetPath(false, "Images/" + name, ".png"); }

    struct Screen final : Device {
        bool isOn = false;
        void setAwake(bool isAwake) override { isOn = isAwake; }
    };
    // The clock and the screen come before the world because its constructor is given both. The
    // scope is open before the constructor's body calls Node::create, which names no world.
    std::shared_ptr<ManualClock> clock = std::make_shared<ManualClock>();
    std::shared_ptr<Screen> screen = std::make_shared<Screen>();
    World world;
    World::Scope scope{world};
    std::shared_ptr<LocalLink> link;
    Ref<AssetManager> assets;
    RoutineId startup = 0;
    std::vector<std::string> failures;
};

}
