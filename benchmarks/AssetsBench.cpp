#include <thread>

#include "Bench.h"
#include "assets/CourseContent.h"
#include "core/events/EventHub.h"
#include "engine/net/LocalLink.h"
#include "physics/course/Hole.h"
#include "server/ContentPacker.h"
#include "server/ContentPage.h"

using namespace Game;

namespace {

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

Bench assets("assets", [] {
    World disk;
    const Folder& packed = disk.part<DataFolder>();
    double begin = secondsNow();
    ContentPacker packer({"content", "build/content"}, packed);
    packer.pack();
    report("assets.pack_all", secondsNow() - begin, "s");
    report("assets.pack_nothing_new", secondsPerCall([&] { packer.pack(); }) * 1000, "ms");

    World world;
    World::Scope scope(world);
    ContentPeer server(packed);
    world.part<Network>().use(std::make_shared<LocalLink>(world, server));
    auto& settings = world.part<Qorvane::AssetSettings>();
    settings.assetUrlBase = "http://server/content/";
    settings.assetUrlManifestBase = "http://server/released/";
    settings.allowBlockingDownloading = true;
    Node& managers = Node::create("managers");
    managers.add<Qorvane::EventHub>();
    auto& manager = managers.add<Qorvane::AssetManager>();
    connectCourses(manager);
    RoutineId startup = manager.startRoutine(manager.startupInitializer());
    while (manager.isRunning(startup)) world.frame();

    const std::string hole = manager.constructAssetPath(false, "Blueprints/Courses/heron/Hole04", ".blueprint");
    Node* first = manager.instantiateBlueprint(hole);  // downloads it
    if (!first) throw std::runtime_error("the hole does not load");
    first->destroy();
    world.frame();
    const std::string bundle = *settings.loadedBundleManifest->getBundlePath(hole);
    auto file = world.part<DataFolder>().at(Qorvane::BundleDownloads::getDownloadedBundlePath(bundle));
    report("assets.open_bundle", secondsPerCall([&] { ZipFile open(file); }) * 1000, "ms");
    report("assets.load_hole_warm", secondsPerCall([&] {
                                        manager.unloadAllAssetBundles();
                                        manager.instantiateBlueprint(hole)->destroy();
                                        world.frame();
                                    }) * 1000,
           "ms");

    double longest = 0;
    for (int round = 0; round < 5; ++round) {
        manager.unloadAllAssetBundles();
        auto loading = manager.instantiateBlueprintAsync(hole);
        double worst = 0;
        while (loading.isPending()) {
            double start = secondsNow();
            world.frame();
            worst = std::max(worst, secondsNow() - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        longest = round == 0 ? worst : std::min(longest, worst);  // what the load itself needs, not its neighbours
        loading.value()->destroy();
        world.frame();
    }
    report("assets.longest_frame_of_async_load", longest * 1000, "ms");
});

}
