/*
 * Plays a client with about 300 clubs, balls and pins against a real server in the same process,
 * and measures the frames at home and in the bag. `Player` starts the server on its own thread,
 * boots the client, enlarges its data and then drives it frame by frame. Every frame adds to
 * `longest` and `worked`, and the benchmark resets these between its steps, so each figure covers
 * only the frames since the last reset. The times of frames are processor time of the client's
 * thread, while waiting times are counted in frames.
 */
#include <ctime>
#include <filesystem>
#include <thread>

#include "../tests/account/SkipTutorial.h"
#include "Bench.h"
#include "account/UserServiceApi.h"
#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Button.h"
#include "engine/interface/Pictures.h"
#include "engine/interface/ScrollView.h"
#include "engine/net/Peer.h"
#include "engine/text/PlainText.h"
#include "features/equipment/bag/InventoryList.h"
#include "features/equipment/balls/BallInventorySortController.h"
#include "models/GameDataServiceApi.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/ViewExample.h"

using namespace Game;

namespace {

constexpr int manyOfEach = 300;
// Owned at level 1 with upgrade points from the start, so that the benchmark can raise it to level
// 2.
constexpr const char* upgradedClub = "driver_long_morning";

// Processor time of the calling thread: neither the server's thread nor the sleep between frames
// counts.
double secondsOfThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

std::string numbered(const std::string& id, int number) { return id + "_" + std::to_string(number); }

// As many as `manyOfEach` in a table, made from those that there are; `copy` names a new one.
template <class Table, class Copy>
void fill(Table& table, const std::string& pictures, Copy copy) {
    // The originals are gathered first, because `copy` adds to the table while the second loop
    // runs. It also means that copies are never copied again.
    std::vector<typename Table::mapped_type> models;
    for (auto& [id, item] : table)
        if (pictures.empty() ||
            std::filesystem::exists("content/pictures/" + engine::formatted(pictures.c_str(), id.c_str())))
            models.push_back(item);
    // Goes round the originals: with three of them, numbers 0 to 3 take models 0, 1, 2 and 0. The
    // number keeps rising, so ids differ even for the same model. Each `copy` must add an entry or
    // the loop does not end, and there must be at least one original.
    for (int i = 0; int(table.size()) < manyOfEach; ++i) copy(models[std::size_t(i) % models.size()], i);
}

// A player who owns nearly everything, at home. Frames come at their pace; the server works on a thread of its own.
struct Player {
    GameServer server;
    World disk;
    std::unique_ptr<engine::ServerPort> port;
    std::thread serving;
    // Optional, because the world is made only after the server has its port, and must go before
    // the server stops.
    std::optional<World> world;
    std::optional<World::Scope> scope;
    double longest = 0, worked = 0;

    Player() {
        skipTutorial(server);
        // Wraps the server's own function, of which it keeps a copy; calling the member instead
        // would call this wrapper again. Unknown clients pass through unchanged. For known ones
        // the coins and the club are written at each call.
        server.identify = [this, known = server.identify](const engine::HttpHeaders& client) {
            const auto id = known(client);
            if (!id) return id;
            auto& user = server.player(*id).change<User>();
            user.globalProgress->virtualCoins = 1'000'000;
            user.inventory->clubs[upgradedClub] = std::make_shared<InventoryClub>(
                InventoryClub{.clubId = upgradedClub, .level = 1, .upgradePoints = 500});
            return id;
        };
        // With port 0 the system picks a free one, which `port()` tells below.
        port = std::make_unique<engine::ServerPort>(server, 0);
        serving = std::thread([this] { port->run(); });
        // The copied pictures of `own` go here. The folder is named to the world now, though it is
        // filled only after the boot.
        const auto pictures = disk.part<DataFolder>().at("pictures");
        world.emplace(World::Settings{.dataFolder = disk.part<DataFolder>().at("player"),
                                      .contentFolders = {pictures, "content", "build/content"}});
        scope.emplace(*world);
        world->part<BuildSettings>().useServer("http://127.0.0.1:" + std::to_string(port->port()));
        world->part<FirstView>().path = mainMenuScreen.path;
        world->part<Pictures>().areReadBesideFrames = true;
        BootFlowManager::loadBootScene(*world);
        runUntil([] { return Game::StartupManager::gameReady(); }, 60);
        // Needs the user and the game data, which are there only once the game is ready.
        own(pictures);
        run(2);
    }
    // The order matters: the scope refers to the world, and the world still talks to the server.
    // `stop` lets `run` return, without which `join` would wait forever, and a thread that is not
    // joined would end the program.
    ~Player() {
        scope.reset();
        world.reset();
        port->stop();
        serving.join();
    }

    // Enlarges the client's cached data and inventory in place, hence the cast. The server is not
    // told of the copies.
    void own(const std::filesystem::path& pictures) {
        auto& data = const_cast<GlobalGameData&>(*getService<GameDataServiceApi>().getCachedGlobalGameData());
        Inventory& inventory = *getService<UserServiceApi>().getUser()->inventory;
        // `copy_file` throws if the target exists, so each copy needs a name of its own.
        auto picture = [&](const std::string& of, const std::string& copy) {
            const auto target = pictures / "pictures" / (copy + ".png");
            std::filesystem::create_directories(target.parent_path());
            std::filesystem::copy_file("content/pictures/" + of + ".png", target);
        };
        fill(data.clubProgressionConfig, "Images/clubs/%s.png", [&](const auto& levels, int number) {
            const std::string id = numbered(levels.front()->clubId, number);
            picture("Images/clubs/" + levels.front()->clubId, "Images/clubs/" + id);
            auto& copies = data.clubProgressionConfig[id];
            // Each level is copied as an object, not just as a pointer; otherwise the new id would
            // rename the original club too.
            for (auto& level : levels) {
                copies.push_back(std::make_shared<ClubProgressionItem>(*level));
                copies.back()->clubId = id;
            }
        });
        // Clubs that the player has already keep their state, among them the one to be upgraded.
        for (auto& [id, levels] : data.clubProgressionConfig)
            if (!inventory.clubs.contains(id))
                inventory.clubs[id] = std::make_shared<InventoryClub>(InventoryClub{.clubId = id, .level = 1});
        fill(data.ballProgressionConfig, "Blueprints/GolfBalls/%s/Images/ball.png", [&](const auto& ball, int number) {
            const std::string id = numbered(ball->ballId, number);
            picture("Blueprints/GolfBalls/" + ball->ballId + "/Images/ball",
                    "Blueprints/GolfBalls/" + id + "/Images/ball");
            auto& copy = data.ballProgressionConfig[id] = std::make_shared<BallProgressionItem>(*ball);
            copy->ballId = id;
            inventory.balls[id] = std::make_shared<InventoryBall>(InventoryBall{.ballId = id, .quantity = number + 1});
        });
        // The empty pattern accepts pins without looking for a picture. They share the original's
        // model instead of copying it.
        fill(data.pinProgressionConfig, "", [&](const auto& pin, int number) {
            const std::string id = numbered(pin->pinId, number);
            data.pinProgressionConfig[id] = pin;
            inventory.pins[id] = std::make_shared<InventoryPin>(InventoryPin{.pinId = id, .quantity = number + 1});
        });
        // Comes last, when the inventory and the tables hold all their entries.
        getService<InventoryServiceApi>().updateInventoryReferences(inventory);
    }

    void frame() {
        constexpr auto length = std::chrono::microseconds(16'667);
        // Counted from the start of this frame: one that takes longer than 16.667 ms is followed
        // by the next at once, and the lost time is not made up.
        const auto next = std::chrono::steady_clock::now() + length;
        const double begin = secondsOfThread();
        world->frame();
        longest = std::max(longest, secondsOfThread() - begin);
        worked += secondsOfThread() - begin;
        std::this_thread::sleep_until(next);
    }
    // In frames of their length: what others on the machine add is not the game's.
    double runUntil(const std::function<bool()>& isTrue, double atMost) {
        // Returns 0 if it is true already, and 0.5 after 30 frames. If it never becomes true, the
        // result is about `atMost`, and nothing else tells of it.
        int frames = 0;
        for (; !isTrue() && frames < atMost * 60; ++frames) frame();
        return frames / 60.0;
    }
    void run(double seconds) {
        runUntil([] { return false; }, seconds);
    }
    template <class T>
    T* seen(std::string_view name) {
        for (T* part : world->findAll<T>())
            if (part->node().name() == name) return part;
        return nullptr;
    }
    void press(const char* name) {
        runUntil([&] { return seen<Button>(name) && !InputLockManager::instance()->isLocked(); }, 5);
        if (auto* button = seen<Button>(name)) button->click();
    }
    bool seesCards() {
        for (auto* list : world->findAll<InventoryList>())
            for (auto& row : list->getData())
                if (row->inView && list->isActive()) return true;
        return false;
    }
    // The longest frame since the last call.
    void tell(const char* name) { report(name, std::exchange(longest, 0) * 1000, "ms"); }
    void scroll(const char* name) {
        // Drops what came before, so that the figure holds frames of scrolling only. Each run
        // lasts 0.2 seconds longer than the scroll before it is given.
        longest = 0;
        for (auto* list : world->findAll<InventoryList>())
            if (list->isActive()) {
                list->verticalScrollTo(1e6f, Scrolling::Smoothly, 3);
                run(3.2);
                list->verticalScrollTo(0, Scrolling::Smoothly, 1);
                run(1.2);
            }
        tell(name);
    }
};

Bench bag("bag", [] {
    Player player;
    constexpr double restingFor = 12;  // the strip changes meanwhile
    // The frames of the boot would count otherwise. The sum is then divided by the 12 * 60 = 720
    // frames of the rest.
    player.worked = 0;
    player.run(restingFor);
    report("home.frame_at_rest", player.worked / (restingFor * 60) * 1000, "ms");
    player.longest = 0;
    PointerEvent toBag{};
    if (auto* tab = player.seen<Toggle>("bag")) tab->pointerClicked(toBag);
    // Cards seen after 12 frames give 200 ms. If none appear, it reports the limit, 5000 ms.
    report("bag.first_cards_after", player.runUntil([&] { return player.seesCards(); }, 5) * 1000, "ms");
    player.run(1);
    player.tell("bag.longest_frame_opened");
    player.scroll("bag.longest_frame_scrolled");

    getService<InventoryServiceApi>().upgradeClub(*getService<UserServiceApi>().getUser(), upgradedClub, 2);
    player.run(1);
    player.tell("bag.longest_frame_upgraded");

    if (auto* tabs = player.seen<ToggleGroup>("tabs")) {
        PointerEvent tap{};
        // Indexed by the place of the tab. The first is empty as the loop starts at 1, the clubs
        // having been measured above. Another tab in the group needs a name in both arrays.
        const char* names[] = {"", "bag.longest_frame_balls_opened", "bag.longest_frame_pins_opened"};
        const char* scrolled[] = {"", "bag.longest_frame_balls_scrolled", "bag.longest_frame_pins_scrolled"};
        for (std::size_t tab = 1; tab < tabs->toggles().size(); ++tab) {
            tabs->toggles()[tab]->pointerClicked(tap);
            player.run(1);
            player.tell(names[tab]);
            player.scroll(scrolled[tab]);
            // Looked for in each tab, and passed over where there is none to be seen.
            if (auto* sort = player.seen<BallInventorySortController>("ballInventorySortController")) {
                sort->onFilterDropdownValueChanged(2);
                player.run(0.5);
                player.tell("bag.longest_frame_balls_sorted");
            }
        }
    }
});

}
