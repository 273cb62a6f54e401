/*
 * Runs a client of the whole game against a local server and plays the lucky shot in it with a
 * simulated finger. LuckyShotServer first puts the hole's files into the server's content and
 * restarts it. A LuckyShotVisit then goes through enter, launch and goesOn for a turn, and its
 * accessors read the client's and the server's view of the same player. Frames run by runUntil or
 * by the finger pass through frame(), where inEachFrame can look on.
 */
#pragma once
#include "../../app/GameStart.h"
#include "../../play/Finger.h"
#include "account/UserServiceApi.h"
#include "app/FlowManager.h"
#include "core/services/ServiceLocator.h"
#include "features/minigames/LuckyShotServiceApi.h"
#include "features/minigames/LuckyShotUserData.h"
#include "modes/minigames/LuckyShotGameModeController.h"
#include "modes/minigames/LuckyShotRingsController.h"
#include "play/input/TargetAimer.h"
#include "play/modes/GameModeManager.h"
#include "play/states/GameStateManager.h"

namespace Game {

// The local server with the hole of the event.
struct LuckyShotServer {
    StartServer server;
    LuckyShotServer() {
        namespace fs = std::filesystem;
        // The path is relative to the working directory. If the folder is missing the iterator
        // throws, and the fixture fails before a test body runs.
        for (auto& file : fs::recursive_directory_iterator("build/content")) {
            const std::string path = fs::relative(file, "build/content").string();
            const bool isOfHole = path.find("hole-07") != path.npos || path.find("Hole07") != path.npos;
            if (file.is_regular_file() && isOfHole && path.find("heron") != path.npos)
                server.made.write(path, *engine::Folder("build/content").read(path));
        }
        server.restart();
    }
};

// The lucky shot of the whole game on the local server, played by touches.
struct LuckyShotVisit {
    StartServer& server;
    // The client's data lies on the server's disk under "player", so a second visit on the same
    // server finds what the first one stored.
    GameStart start;
    std::function<void()> inEachFrame;
    // Needs start.world, so start has to be declared before it. The callback holds this, so a
    // visit must stay where it was built.
    Finger finger{start.world, [this] { frame(); }};

    // With a screen and something to draw on, for whoever wants to look.
    explicit LuckyShotVisit(StartServer& server, std::shared_ptr<Device> device = plainDevice(),
                            std::shared_ptr<GraphicsDevice> graphics = nullptr)
        : server(server), start(server, server.disk.part<engine::DataFolder>().at("player"), std::move(device)) {
        if (graphics) start.world.part<Graphics>().use(std::move(graphics));
        start.begin();
    }
    void frame() {
        start.world.frame();
        if (inEachFrame) inEachFrame();
    }
    bool runUntil(const std::function<bool()>& isTrue) {
        // Gives up after 60 seconds of the world's time. The condition is asked before a frame is
        // run and once more at the end, so one with side effects, as in goesOn, must bear being
        // asked again.
        for (double end = start.world.time.real + 60; !isTrue() && start.world.time.real < end;) frame();
        return isTrue();
    }

    // From the menu, as players come.
    bool enter() {
        auto hasList = [this] { return start.button(LayerType::Screen, "playFlag") && start.isFree(); };
        return start.reachesTheMenu() && start.press(LayerType::Screen, "miniGames") && runUntil(hasList) &&
               start.press(LayerType::Screen, "playFlag") &&
               runUntil([this] { return isBetweenShots() || finger.canAim(); });
    }
    bool isBetweenShots() const {
        auto* screen = start.shown(LayerType::Screen);
        return screen && screen->path == BlueprintPaths::MiniGamePlayScreen && start.isPlaying() &&
               !UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    }
    // Aimed as the game proposes it, or where the finger drags the rings to.
    bool launch(std::optional<Vec3> aim = {}) {
        // enter may end on the play screen or already at aiming, so the button is pressed only
        // when aiming has not begun.
        if (!finger.canAim() && !start.press(LayerType::Screen, "playButton")) return false;
        if (!runUntil([this] { return finger.canAim(); })) return false;
        if (aim) dragAimTo(*aim);
        finger.shoot();
        if (!runUntil([this] { return finger.canSwing(); })) return false;
        finger.swing();
        return true;
    }
    void dragAimTo(const Vec3& place) {
        // Both pixels are worked out anew for each drag, because the same place lies elsewhere on
        // the screen once the view has moved. The later drags take up what the first left over.
        for (int drag = 0; drag < 3; ++drag) {  // the view goes along
            const Vec2 from = finger.pixelsOf(TargetAimer::current()->Position()), to = finger.pixelsOf(place);
            finger.touch(InputKind::PointerDown, from);
            for (int i = 1; i <= 10; ++i) {
                finger.wait(1);
                finger.touch(InputKind::PointerMove, glm::mix(from, to, float(i) / 10));
            }
            finger.wait(1);
            finger.touch(InputKind::PointerUp, to);
            finger.wait(30);
        }
    }
    // Through message and reward to the next turn.
    bool goesOn() {
        return runUntil([this] {
            // Message and reward may follow one another, so the button is pressed whenever a popup
            // is up and the game is free, until none is left.
            if (start.shown(LayerType::Popups) && start.isFree()) start.press(LayerType::Popups, "next");
            return isBetweenShots();
        });
    }

    User& user() { return *getService<UserServiceApi>().getUser(); }
    LuckyShotUserData& state() { return *user().luckyShotUserData; }
    ServerPlayer& onServer() { return server.server->player(user().id); }
    std::int64_t promised(int ring, MiniGameShotType type) {
        for (auto& row : getService<LuckyShotServiceApi>().getRewards())
            if (row.ringIndex == ring && row.shotType == type) return row.rewardDefn.coins;
        // No reward has this ring and shot type. A real gain cannot equal -1, so a comparison with
        // the wallet fails instead of passing as nothing won.
        return -1;
    }
    LuckyShotGameModeController* mode() {
        return dynamic_cast<LuckyShotGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    // The controller must exist, so this is for the time the mode is loaded; after leaving, ask
    // the world with find instead.
    LuckyShotRingsController& rings() { return *start.world.find<LuckyShotRingsController>(); }
    int countNodes() {
        int count = 0;
        auto add = [&](auto& self, const Node& node) -> void {
            ++count;
            for (const Node* child : node.children()) self(self, *child);
        };
        for (const Node* root : start.world.roots()) add(add, *root);
        return count;
    }
};

}
