#include <cstdio>

#include "../../tests/account/SkipTutorial.h"
#include "PicturedBag.h"
#include "PicturedStart.h"
#include "Screen.h"
#include "features/news/LetterPage.h"

using namespace engine;
using namespace Game;

// Home on a player's first, second and hundredth day, and what he opens from there.
int renderHome(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    given.insert(given.begin(), "home");
    const auto order = readOrder(given);
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    PicturedStart player(*order, StartServer::Players::AreNew);
    auto takeWindows = [&] {
        for (int window = 1; player.canTap("closeButton"); ++window) {
            player.take("window-" + std::to_string(window));
            player.tap("closeButton", 2);
        }
    };
    auto takeModes = [&] {
        player.tap("playButton");
        player.take("modes");
        player.tap("backButton");
    };
    const Instant first = player.server.now();
    player.comesIn = [&](ServerPlayer& who) {
        knowTheGame(who.change<User>());
        bagsOf(who) = {bag(0, BagType::bronze, true, first)};
    };
    player.start("-1");
    player.take("lesson");
    for (const char* step : {"tapBag", "flagButton", "tapBag", "priceButton"}) player.tap(step, 2);
    while (player.canTap("next")) player.tap("next", 2);
    player.take("home");

    player.comesIn = [&](ServerPlayer& who) { bagsOf(who) = {bag(0, BagType::silver, false, first)}; };
    player.start("-2", 30h);
    takeWindows();
    player.take("home");
    takeModes();

    constexpr auto later = 99 * 24h;
    player.comesIn = [&](ServerPlayer& who) {
        finishQSchool(player.server, who);
        const Instant now = first + later;
        bagsOf(who) = {bag(0, BagType::diamond, true, now), bag(1, BagType::silver, false, now + 134min),
                       bag(2, BagType::gold, false, now - 1min)};
        who.change<User>().globalProgress->virtualCoins = 1'284'500;
        player.server.attempt("a letter", [&] {
            writeLetter(player.server.callOf(who), {.header = "A round at Heron Lake?",
                                                    .description = "Marta K. plays there this evening.",
                                                    .isPlainText = true});
        });
    };
    player.start("-3", later);
    takeWindows();
    player.take("home");
    takeModes();
    player.tap("IconButton", 2);
    player.take("news");
    player.tap("NewsCard");
    player.take("message");
    return 0;
}
