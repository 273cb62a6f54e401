#pragma once
#include "account/UserServiceApi.h"
#include "app/GameStart.h"
#include "core/services/ServiceLocator.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/play/LuckyShotGameModeController.h"
#include "features/minigames/play/LuckyShotRingsController.h"
#include "features/minigames/play/MiniGolfGameModeController.h"
#include "features/minigames/screens/MiniGamesScreenController.h"
#include "play/Finger.h"
#include "play/input/AimMarks.h"
#include "play/modes/GameModeManager.h"
#include "play/states/GameState.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"

namespace Game {

// The local server with the hole of the first day's lucky shot. Mini golf comes with the game.
struct MiniGameServer {
    StartServer server;
    MiniGameServer() {
        server.addHole("heron", 7);
        server.restart();
    }
};

// One of the small games of the whole game on the local server, played by touches.
struct MiniGameVisit {
    StartServer& server;
    const MiniGames game;
    GameStart start;
    std::function<void()> inEachFrame;
    Finger finger{start.world, [this] { frame(); }};

    // With a screen and something to draw on, for tests that want to look.
    MiniGameVisit(StartServer& server, MiniGames game, int day = 0, std::shared_ptr<Device> device = plainDevice(),
                  std::shared_ptr<GraphicsDevice> graphics = nullptr)
        : server(server),
          game(game),
          start(server, server.disk.part<engine::DataFolder>().at("player"), std::move(device)) {
        if (graphics) start.world.part<Graphics>().use(std::move(graphics));
        dynamic_cast<ManualClock&>(*start.world.settings().clock).advance(day * 86400.0);
        start.begin();
    }
    void frame() {
        start.world.frame();
        if (inEachFrame) inEachFrame();
    }
    bool runUntil(const std::function<bool()>& isTrue, float atMost = 60) {
        for (double end = start.world.time.real + atMost; !isTrue() && start.world.time.real < end;) frame();
        return isTrue();
    }
    void run(float seconds) {
        runUntil([] { return false; }, seconds);
    }

    // --- from the menu, as players come
    bool isAt(std::string_view path) const {
        auto* screen = start.shown(LayerType::Screen);
        return screen && screen->path == path && start.isFree();
    }
    MiniGameListItem* card() const {
        if (isAt(miniGamesScreen))
            for (auto* each : start.shown(LayerType::Screen)->node().findAllBelow<MiniGameListItem>())
                if (each->miniGame == game) return each;
        return nullptr;
    }
    // From the second day on, news lies over it.
    bool reachesHome() {
        return runUntil([this] {
            if (start.isFree()) start.press(LayerType::Popups, "closeButton");
            return start.isInMenu();
        });
    }
    // By the mode selection, where their card always stands. At home it takes turns with banners.
    bool openList() {
        return reachesHome() && start.press(LayerType::Screen, "playButton") &&
               runUntil([this] { return isAt(modeSelectScreen); }) && start.press(LayerType::Screen, "MiniGamesCard") &&
               runUntil([this] { return card(); });
    }
    bool choose() {
        for (auto* button : card()->node().findAllBelow<Button>())
            if (button->node().name().starts_with("play")) return button->click(), true;
        return false;
    }
    bool enter() {
        return openList() && choose() && runUntil([this] { return isBetweenShots() || finger.canAim(); });
    }
    bool isBetweenShots() const {
        auto* screen = start.shown(LayerType::Screen);
        return screen && screen->path == miniGamePlayScreen && start.isPlaying() &&
               !UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    }

    // --- a shot
    // Into a ring.
    bool win() { return game == MiniGames::LUCKY_SHOT ? launch() : putt(); }
    // Through message and reward to the next turn.
    bool goesOn() {
        return runUntil([this] {
            if (start.shown(LayerType::Popups) && start.isFree()) start.press(LayerType::Popups, "next");
            return isBetweenShots();
        });
    }

    // Lucky shot: aimed as the game proposes it, or where the finger drags the rings to.
    bool launch(std::optional<Vec3> aim = {}) {
        if (!finger.canAim() && !start.press(LayerType::Screen, "playButton")) return false;
        if (!runUntil([this] { return finger.canAim(); })) return false;
        if (aim) dragAimTo(*aim);
        finger.shoot();
        if (!runUntil([this] { return finger.canSwing(); })) return false;
        finger.swing();
        return true;
    }
    void dragAimTo(const Vec3& place) {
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

    // Mini golf: into the cup.
    bool putt() {
        const auto& [angle, speed] = intoTheCup[lane()][golfState().assignedTee][golfState().assignedPin];
        return putt(speed / hardest, angle);
    }
    // Degrees to the right of straight ahead.
    bool putt(float power, float angle) {
        if (!start.press(LayerType::Screen, "playButton")) return false;
        if (!runUntil([this] { return finger.canPuttMiniGolf(); })) return false;
        run(0.5f);
        finger.puttMiniGolf(rotation(angle, up) * forward, power);
        return true;
    }
    // For each lane, tee and pin: degrees to the right, and feet a second.
    static constexpr float intoTheCup[4][2][3][2] = {
        {{{1.5f, 10.5f}, {-2, 10.25f}, {4.5f, 10.75f}}, {{-2.5f, 10.5f}, {-6.5f, 10.25f}, {1, 10.75f}}},
        {{{-2.5f, 12}, {-4.5f, 11.75f}, {-0.5f, 12}}, {{-5, 12}, {-7, 11.75f}, {-3, 12}}},
        {{{3, 11.5f}, {-15.5f, 11}, {4.5f, 10.25f}}, {{-3, 11.5f}, {-5, 10.25f}, {15.5f, 11}}},
        {{{-1.5f, 10.5f}, {-1.5f, 7.5f}, {3.5f, 10}}, {{-2, 7.5f}, {-6, 7.5f}, {1, 10}}}};
    static constexpr float hardest = 13.54f;

    // --- what there is
    template <class Mode = MiniGameModeDriver>
    Mode* mode() const {
        return dynamic_cast<Mode*>(GameModeManager::getCurrentGameMode());
    }
    Ball& ball() const { return *mode()->getGolfer()->ball; }
    int lane() const { return mode<MiniGolfGameModeController>()->getMiniGolfHoleIndex(); }
    User& user() const { return *getService<UserServiceApi>().getUser(); }
    LuckyShotUserData& luckyState() const { return *user().luckyShotUserData; }
    MiniGamesUserData::MiniGolfState& golfState() const { return *user().miniGamesUserData->miniGolf; }
    MiniGameShots& shots() const {
        return game == MiniGames::LUCKY_SHOT ? static_cast<MiniGameShots&>(luckyState()) : golfState();
    }
    // As the server remembers them; the player hears of a change with the next shot.
    MiniGameShots& shotsOnServer() const {
        User& known = server.server->player(user().id).change<User>();
        if (game == MiniGames::LUCKY_SHOT) return *known.luckyShotUserData;
        return *known.miniGamesUserData->miniGolf;
    }
    LuckyShotRingsController& rings() { return *start.world.find<LuckyShotRingsController>(); }
};

}
