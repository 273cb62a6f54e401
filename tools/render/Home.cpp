#include <cstdio>

#include "../../tests/account/SkipTutorial.h"
#include "PicturedBag.h"
#include "PicturedStart.h"
#include "Screen.h"

using namespace engine;
using namespace Game;

// Home on a player's first, second and hundredth day, and what he opens from there.
int renderHome(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    given.insert(given.begin(), "home");
    const auto order = readOrder(given);
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    PicturedStart player(*order, StartServer::Players::AreNew);
    auto takeWindows = [&](const std::string& name) {
        for (int window = 1; player.canTap("closeButton"); ++window) {
            player.album->take(name + "-" + std::to_string(window));
            player.tap("closeButton", 2);
        }
    };
    const Instant first = player.server.now();
    player.comesIn = [&](ServerPlayer& who) {
        knowTheGame(who.change<User>());
        bagsOf(who) = {bag(0, BagType::bronze, true, first)};
    };
    player.start("-1");
    player.album->take("home");
    for (const char* step : {"tapBag", "flagButton", "tapBag", "priceButton"}) player.tap(step, 2);
    while (player.canTap("next")) player.tap("next", 2);

    player.comesIn = [&](ServerPlayer& who) { bagsOf(who) = {bag(0, BagType::silver, false, first)}; };
    player.start("-2", 30h);
    takeWindows("window");
    player.album->take("home");
    player.tap("playButton");
    player.album->take("modes");

    constexpr auto later = 99 * 24h;
    player.comesIn = [&](ServerPlayer& who) {
        letKnowTheGame(player.server, who.id);
        const Instant now = first + later;
        bagsOf(who) = {bag(0, BagType::diamond, true, now), bag(1, BagType::silver, false, now + 134min),
                       bag(2, BagType::gold, false, now - 1min), bag(3, BagType::bronze, true, now)};
        who.change<User>().globalProgress->virtualCoins = 1'284'500;
    };
    player.start("-3", later);
    takeWindows("window");
    player.album->take("home");
    player.tap("playButton");
    player.album->take("modes");
    player.tap("backButton");
    player.tap("newsButton", 2);
    player.album->take("news");
    player.tap("backButton");
    player.tap("settings");
    player.album->take("settings");
    return 0;
}
