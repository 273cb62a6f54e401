#include <thread>

#include "../tests/account/SkipTutorial.h"
#include "Bench.h"
#include "app/BootFlowManager.h"
#include "app/FlowManager.h"
#include "app/StartupManager.h"
#include "engine/interface/Group.h"
#include "engine/interface/Pictures.h"
#include "engine/interface/ScrollView.h"
#include "engine/net/ServerPort.h"
#include "engine/picture/GraphicsDevice.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreView.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

constexpr auto frameTime = std::chrono::microseconds(16'667);

// A player in the main menu, on a real server, at 60 frames a second.
struct Shopping {
    GameServer server;
    World disk;
    engine::ServerPort port{server, 0};
    std::thread serving{[this] { port.run(); }};
    World world{{.dataFolder = disk.part<DataFolder>().at("player")}};
    World::Scope scope{world};
    std::shared_ptr<GraphicsDevice> device =
        std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 540, .height = 960});

    Shopping() {
        skipTutorial(server);
        world.part<BuildSettings>().useServer("http://127.0.0.1:" + std::to_string(port.port()));
        world.part<Pictures>().areReadBesideFrames = true;
        world.part<Graphics>().use(device);
        BootFlowManager::loadBootScene(world);
        while (!Game::StartupManager::gameReady()) frame();
        frames(60);
    }
    ~Shopping() {
        port.stop();
        serving.join();
    }
    double frame() {  // seconds that its own thread has worked
        const auto next = std::chrono::steady_clock::now() + frameTime;
        const double begin = secondsWorked();
        world.frame();
        const double worked = secondsWorked() - begin;
        device->show();
        std::this_thread::sleep_until(next);
        return worked;
    }
    double frames(int count) {  // the longest of them
        double longest = 0;
        while (count--) longest = std::max(longest, frame());
        return longest;
    }
};

Bench storeBench("store", [] {
    Shopping player;
    UILayer& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
    auto& service = getService<StoreServiceApi>();
    report("store.items", double(service.getStoreItems().size()), "");

    double opened = 1e9, longestOpening = 1e9, newList = 1e9, scrolling = 1e9;
    for (int again = 0; again < 5; ++again) {
        const double began = player.world.time.real;
        FlowManager::instance()->openStore();
        const auto isSeen = [&] {  // it still comes in, and can be read
            const UIView* view = popups.getCurrentView();
            return view && view->canvasGroup && view->canvasGroup->alpha() > 0.5f;
        };
        double longest = 0;
        while (!isSeen()) longest = std::max(longest, player.frame());
        longestOpening = std::min(longestOpening, longest);
        opened = std::min(opened, player.world.time.real - began);
        player.frames(30);

        // At another price nothing is sold, and the answer brings the whole list anew.
        const StoreItemDefn& item = *service.getStoreItems().front();
        service.purchaseItem(item, item.costs.front().currency, item.costs.front().price + 1)
            .catchError([](const Failure&) { return PurchaseItemCommand::Result(); });
        newList = std::min(newList, player.frames(30));

        ScrollView& list = *popups.getCurrentView()->node().findBelow<ScrollView>();
        (void)list.scrollTo({0, 0}, Seconds(0));
        player.frames(5);
        double spent = 0;
        constexpr int steps = 90;
        for (int step = 0; step < steps; ++step) {
            (void)list.scrollTo({0, float(step) * 40}, Seconds(0));
            spent += player.frame();
        }
        scrolling = std::min(scrolling, spent / steps);
        popups.unloadAndHideAllViews();
        player.frames(40);
    }
    report("store.open", opened * 1000, "ms");
    report("store.longest_frame_opening", longestOpening * 1000, "ms");
    report("store.longest_frame_new_list", newList * 1000, "ms");
    report("store.scroll_frame", scrolling * 1000, "ms");
});

}
