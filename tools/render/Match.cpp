#include <cstdio>

#include "Order.h"
#include "PictureAlbum.h"
#include "Screen.h"

#include "../../tests/app/GameStart.h"
#include "../../tests/play/Finger.h"
#include "assets/BlueprintPaths.h"
#include "engine/interface/TapPlace.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/UIManager.h"

using namespace engine;
using namespace Game;

static H2HSimultaneousGameModeController* match() {
    return dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode());
}

// From the choice of a tour to the results of the match, against whoever the server finds.
int renderMatch(const std::vector<std::string>& words) {
    using State = H2HSimultaneousGameModeController::ModeState;
    std::vector<std::string> given = words;
    given.insert(given.begin(), "match");
    const auto order = readOrder(given);
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    World disk;
    StartServer server;
    GameStart game(server, disk.part<DataFolder>().at("player"), std::make_shared<PictureDevice>(*order));
    game.world.part<Graphics>().use(std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
        .width = order->width, .height = order->height, .window = GraphicsDevice::Settings::Window::Hidden}));
    PictureAlbum album(game.world, order->picture);
    game.begin();
    if (!game.reachesTheMenu()) throw std::runtime_error("the menu does not come");
    UIManager::instance()->loadViewIntoLayer(BlueprintPaths::TourSelectionScreen, LayerType::Screen);
    game.run(2);
    album.take("tours");
    Finger finger(game.world, [&] { game.world.frame(); });
    if (const auto flag = placeToTap(game.world, "playFlag"))
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) finger.touch(kind, *flag), finger.wait(2);
    game.run(1.5f);
    album.take("search");
    game.run(4.2f);
    album.take("found");
    bool isAimSeen = false, isSwingSeen = false, isPuttSeen = false;
    for (int frame = 0; frame < 60 * 400 && !(match() && match()->modeState() == State::MATCH_RESULTS); ++frame) {
        game.world.frame();
        if (!match()) continue;
        auto once = [&](bool& isSeen, const char* name) {
            if (!std::exchange(isSeen, true)) finger.wait(30), album.take(name);
        };
        if (finger.canPutt()) once(isPuttSeen, "putt"), finger.putt();
        else if (finger.canAim()) once(isAimSeen, "aim"), finger.shoot();
        else if (finger.canSwing()) once(isSwingSeen, "swing"), finger.swing();
    }
    game.run(4);
    album.take("results");
    return 0;
}
