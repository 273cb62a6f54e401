/*
 * Packs all the content into a folder, serves that folder from the same process to a second world,
 * and measures packing, opening a bundle and loading. One bundle per kind (blueprints, sounds,
 * pictures) is added to the manifest by `packKind`, and the manifest is saved before the second
 * world starts up and asks for it. A hole is downloaded once, so that the figures after it come
 * from bundles on disk. Each kind of load then goes through `longestFrame` as a function that gets
 * a callback for its end.
 */
#include <thread>

#include "Bench.h"
#include "assets/AssetManager.h"
#include "assets/CourseContent.h"
#include "core/events/EventHub.h"
#include "engine/net/LocalLink.h"
#include "engine/text/PlainText.h"
#include "physics/course/Hole.h"
#include "server/ContentPacker.h"
#include "server/ContentPage.h"

using namespace Game;

namespace {

// Answers each request at once, within the call, from the packed folder. Sockets do nothing here,
// since the content needs only requests.
struct ContentPeer final : Peer {
    explicit ContentPeer(Folder folder) : content(std::move(folder)) {}
    void step(Instant) override {}
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        answer({content.answer(request), {}});
    }
    void opened(Client&, const SocketRequest&) override {}
    void received(Client&, std::string) override {}
    void closed(Client&) override {}
    PackedContent content;
};

double secondsNow() { return SystemClock().monotonic(); }

// All files of a kind in one bundle, which is more than an artist would put there. Gives the path of the largest one.
std::string packKind(const Folder& target, Game::BundleManifest& manifest, const std::string& kind) {
    namespace fs = std::filesystem;
    // Each file is kept as its path below the root and its bytes, so that both roots give paths of
    // the same form. A root without this kind is passed over.
    std::vector<std::pair<std::string, std::string>> files;
    for (fs::path root : {"content", "build/content"}) {
        if (!fs::exists(root / kind)) continue;
        for (auto& file : fs::recursive_directory_iterator(root / kind))
            if (file.is_regular_file())
                files.emplace_back(file.path().lexically_relative(root).generic_string(),
                                   *Folder(root).read(file.path().lexically_relative(root).generic_string()));
    }
    auto isAsset = [](auto& file) {  // holes have bundles of their own
        return !file.first.ends_with(".json") && !file.first.ends_with(".txt") &&
               file.first.find("/Courses/") == std::string::npos && file.first.find("/courses/") == std::string::npos;
    };
    std::erase_if(files, std::not_fn(isAsset));
    // At least one asset must be left here, because the largest is read without a check. The kind
    // and its slash are cut off: "sounds/a/b" becomes "a/b".
    const std::string largest = std::ranges::max_element(files, {}, [](auto& file) {
                                    return file.second.size();
                                })->first.substr(kind.size() + 1);
    const std::string zip = makeZip(files);
    target.write(kind, zip);
    manifest.deployedBundles[kind] = {kind, std::int64_t(zip.size()), {}, {}};
    const std::string asset = std::string(Game::AssetSettings::rootSrcDlcAssetPath) + largest;
    // Only the largest asset is entered, so it is the only one of the bundle that this manifest
    // can find. The key is in lower case, while the path that is returned keeps its case.
    manifest.assetToBundleMap[inLowerCase(asset)] = kind;
    return asset;
}

// The longest frame while something loads beside the frames. The best of some rounds: what the load itself needs, not
// its neighbours.
double longestFrame(World& world, Game::AssetManager& manager, const std::function<void(std::function<void()>)>& load) {
    double longest = 0;
    for (int round = 0; round < 5; ++round) {
        // Without this, later rounds would find the bundle of the first one still loaded.
        manager.unloadAllAssetBundles();
        bool isOver = false;
        double worst = 0;
        // A load that never calls back ends in an exception after 20 seconds instead of an endless
        // loop.
        const double latest = secondsNow() + 20;
        load([&] { isOver = true; });
        while (!isOver) {
            double start = secondsNow();
            if (start > latest) throw std::runtime_error("it does not load");
            world.frame();
            worst = std::max(worst, secondsNow() - start);
            // The pause lies outside the measured span. It leaves time for the work beside the
            // frames.
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        // The first round has to set the value, as the minimum with the initial 0 would stay 0.
        // Rounds whose worst frames took 9, 6 and 7 ms give 6.
        longest = round == 0 ? worst : std::min(longest, worst);
    }
    return longest;
}

Bench assets("assets", [] {
    World disk;
    const Folder& packed = disk.part<DataFolder>();
    double begin = secondsNow();
    ContentPacker packer({"content", "build/content"}, packed);
    const int release = packer.pack();
    report("assets.pack_all", secondsNow() - begin, "s");
    // The content is the same as in the call above, so this is the cost of finding that out.
    report("assets.pack_nothing_new", secondsPerCall([&] { packer.pack(); }) * 1000, "ms");
    auto manifest = Game::BundleManifest::loadManifestFile(packed, ContentPacker::manifestName(release));
    // Chosen before `packKind` adds its bundles: their names, such as "sounds", have no course and
    // number to cut out below.
    auto largestBundle =
        std::ranges::max_element(manifest.deployedBundles, {}, [](auto& bundle) { return bundle.second.size; })->first;
    const std::string blueprint = packKind(packed, manifest, "blueprints"),
                      sound = packKind(packed, manifest, "sounds"), picture = packKind(packed, manifest, "pictures");
    // Saved under the name of the same release, so that the server hands out the manifest with the
    // added bundles.
    manifest.saveManifest(packed, ContentPacker::manifestName(release));

    World world;
    World::Scope scope(world);
    ContentPeer server(packed);
    world.part<Network>().use(std::make_shared<LocalLink>(world, server));
    auto& settings = world.part<Game::AssetSettings>();
    settings.assetUrlBase = "http://server/content/";
    settings.assetUrlManifestBase = "http://server/released/";
    // The first `instantiateBlueprint` below returns its node directly, so the download has to
    // happen within that call.
    settings.allowBlockingDownloading = true;
    Node& managers = Node::create("managers");
    managers.add<Game::EventHub>();
    auto& manager = managers.add<Game::AssetManager>();
    connectCourses(manager);
    RoutineId startup = manager.startRoutine(manager.startupInitializer());
    while (manager.isRunning(startup)) world.frame();

    // "courses/heron_04_<hash>"
    const std::string course = largestBundle.substr(8, largestBundle.find('_') - 8),
                      number = largestBundle.substr(largestBundle.find('_') + 1, 2);
    // With "courses/heron_04_..." the underscore is at 13, so the course is the 5 characters from
    // 8, "heron", and the number is "04". The path then ends in "heron/Hole04".
    const std::string hole =
        manager.constructAssetPath(false, "Blueprints/Courses/" + course + "/Hole" + number, ".blueprint");
    Node* first = manager.instantiateBlueprint(hole);  // downloads it
    if (!first) throw std::runtime_error("the hole does not load");
    first->destroy();
    world.frame();
    auto file = world.part<DataFolder>().at(Game::BundleDownloads::getDownloadedBundlePath(largestBundle));
    report("assets.open_bundle", secondsPerCall([&] { ZipFile open(file); }) * 1000, "ms");
    // Unloading drops the open bundle but the file stays on disk. The figure includes destroying
    // the hole and the frame after it.
    report("assets.load_hole_warm", secondsPerCall([&] {
                                        manager.unloadAllAssetBundles();
                                        manager.instantiateBlueprint(hole)->destroy();
                                        world.frame();
                                    }) * 1000,
           "ms");

    // Makes a load for `longestFrame`. The path is copied into the inner function, which is called
    // after this one has returned.
    auto object = [&](const std::string& path) {
        return [&manager, path](std::function<void()> over) {
            manager.instantiateBlueprintAsync(path).then(&manager, [over](const Ref<Node>& made) {
                made->destroy();
                over();
            });
        };
    };
    // The pointer only tells the type to load and is never read, so null will do. If nothing was
    // loaded, `over` is not called, and `longestFrame` gives up at its time limit.
    auto asset = [&]<class T>(const std::string& path, T*) {
        return [&manager, path](std::function<void()> over) {
            manager.loadAsync<T>(path, [over](const auto& loaded) {
                if (loaded) over();
            });
        };
    };
    auto measure = [&](const std::string& kind, const std::function<void(std::function<void()>)>& load) {
        report("assets.longest_frame_of_" + kind, longestFrame(world, manager, load) * 1000, "ms");
    };
    measure("hole", object(hole));
    measure("blueprint", object(blueprint));
    measure("sound", asset(sound, static_cast<AudioClip*>(nullptr)));
    measure("picture", asset(picture, static_cast<Image*>(nullptr)));
});

}
